// What the requests about a home base do to its player. The client makes the request and applies
// it; a server applies the same one, so ids, places and times are the request's, and prices the
// config's. None asks whether he can pay. One that doesn't fit the base throws
// std::invalid_argument, before anything has changed.
#pragma once

#include "records/forward.h"

namespace vorn {

class EntityBuilding;
class TileEntity;
class UserProfile;

namespace HomeEffects {

// ---- Work on buildings ----
TileEntity& Apply(UserProfile& user, const commands::ReqBuyBuilding& request);
void Apply(UserProfile& user, const commands::ReqUpgradeBuilding& request);  // or removes it
void Apply(UserProfile& user, const commands::ReqFinishBuilding& request);
void Apply(UserProfile& user, const commands::ReqPayToSkipBuilding& request);

// The last two without their last step, EntityBuilding::FinishWork, for which a client may have to
// load a model first. The rewards are given, and the work can't be settled again.
EntityBuilding& Settle(UserProfile& user, const commands::ReqFinishBuilding& request);
EntityBuilding& Settle(UserProfile& user, const commands::ReqPayToSkipBuilding& request);

// ---- Their places and settings ----
// Not for the client, whose editor has moved the buildings before it tells of it.
void Apply(UserProfile& user, const commands::ReqEditVillage& request);
void Apply(UserProfile& user, const commands::ReqSwitchBuildingVariant& request);
void Apply(UserProfile& user, const commands::ReqAssignTroopToBuilding& request);
void Apply(UserProfile& user, const commands::ReqChargeBuilding& request);

// ---- Harvests. To buy a resource is PlayerActions::BuyResource ----
void Apply(UserProfile& user, const commands::ReqHarvestResource& request);
void Apply(UserProfile& user, const commands::ReqHarvestStones& request);

}  // namespace HomeEffects
}  // namespace vorn
