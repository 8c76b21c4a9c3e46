// What a battle has changed in the attacker's stock. Only its world knew to the last coin what was
// carried off, so his client tells.
#pragma once

#include <span>

#include "records/net/envelope.h"

namespace vorn {

class UserProfile;

// On top of what he owned here before: the client's own sum may hold what it couldn't send, or what
// was refused.
void TakeBattleGains(UserProfile& user, std::span<const config::Resource> ownedBefore,
                     const commands::VornServiceReq& save);

}  // namespace vorn
