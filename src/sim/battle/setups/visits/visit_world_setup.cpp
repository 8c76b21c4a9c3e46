#include "sim/battle/setups/visits/visit_world_setup.h"

#include <utility>

#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/setups/visits/visit_world_session.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr float kCameraRaisedOverRaidBase = 30;

std::string VisitLoadingString() {
  return Lang::Tran("loading-world-visit", "Preparing for observation");
}

}  // namespace

// ---- To a player ----

VisitWorldSetup::VisitWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                                 std::unique_ptr<PlayerProfile> visited, int64_t snapshotTimestamp)
    : WorldSetup(host, std::move(ofLayout)), snapshotTimestamp_(snapshotTimestamp) {
  if (visited) players[DEFENDER_IDX].SetProfile(Keep(std::move(visited)));
}

EntityFactory& VisitWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<VisitEntityFactory>();
}

WorldSession& VisitWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<VisitWorldSession>(exitOverride, 0.0f);
}

void VisitWorldSetup::AttachWorldComponents(TileWorld& world) {
  Host().Presenter().AttachVisitTroopController(world);
}

std::string VisitWorldSetup::GetLoadingString() const {
  return VisitLoadingString();
}

bool VisitWorldSetup::IsWarVisit() const {
  return Host().Battle().WarRivalName() == Defender()->name;
}

// ---- To a raid base ----

EntityFactory& VisitRaidWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<VisitRaidEntityFactory>();
}

WorldSession& VisitRaidWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<VisitWorldSession>(exitOverride, kCameraRaisedOverRaidBase);
}

void VisitRaidWorldSetup::AttachWorldComponents(TileWorld& world) {
  BattleWorldSetup::AttachWorldComponents(world);
}

void VisitRaidWorldSetup::OnWorldBuilt(TileWorld& world) {
  UpdateBuildingHealthFromTos(buildingHealth, world);
}

const config::FactionConfig* VisitRaidWorldSetup::GetWorldFaction() const {
  return GetOppositeFaction(Host().Context());
}

std::string VisitRaidWorldSetup::GetLoadingString() const {
  return VisitLoadingString();
}

}  // namespace vorn
