// The player gives a role to a member of his alliance or takes it away: whether he may, who it is
// to be, and whether he means it.
#pragma once

#include "records/forward.h"

namespace vorn {

class AllianceMember;

// Who has the role now gives way; null for a free seat.
void ChooseRoleHolder(const config::AllianceRole& role, AllianceMember* current);
void AskToTakeRole(AllianceMember& holder);

}  // namespace vorn
