// In mocked play nobody but the device keeps the battle in which the player is.
#pragma once

#include <memory>

#include "records/forward.h"

namespace vorn {

class OnlineState;
class PVPWorldSetup;
class TileWorld;
class UserProfile;

// The opponent that matchmaking would find.
std::unique_ptr<PVPWorldSetup> MakeOfflineBattle(OnlineState& online);

// Takes from a request what UserProfile::offlineAttack is to know.
void FollowOfflineAttack(UserProfile& user, const commands::VornServiceReq& request);

// The battle that the last session didn't finish, where it was; null for none.
std::unique_ptr<TileWorld> RestoreOfflineAttack(OnlineState& online);

}  // namespace vorn
