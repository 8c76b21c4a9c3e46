/*
 * Keeps the list of troops that walk about the home base and turns events of the owner, the
 * shuttles and the user's profile into calls on them. InitialEntitiesPopulated spawns the first
 * set and then subscribes; from then on the handlers react, and Tick advances what takes time, the
 * arrivals and the conga. A newcomer passes through StartArrival, Arrive and WalkIn, which can
 * take several ticks because it is loaded first. The list holds plain pointers, so an entity is
 * removed together with its entry, and loops that may shrink the list run over a copy.
 */
#include "sim/home/life/canvas_troop_controller.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/home/life/strollers.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/movement/shuttles/shuttle_traffic.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using config::TroopTemplate;

constexpr int kAdmirers = 6;  // of a finished building
constexpr float kCongaSeconds = 100;
constexpr Vector3 kMiddleOfBase{20, 20, 0};

const TroopTemplate& TroopOf(const CanvasTroopNav* stroller) {
  return *stroller->Entity().TemplateAsTroop();
}

// These go by ids: a troop that has come since may be of a newer config.
bool AreOfOneLine(const TroopTemplate& a, const TroopTemplate& b) {
  // A troop without an upgrade path matches nothing, not even itself.
  return a.troopUpgradePath() && a.troopUpgradePath_id == b.troopUpgradePath_id;
}

// A missing identity on either side means no match, so such a troop neither keeps another out in
// MayJoin nor is replaced in HandleCoreAssignment.
bool AreOfOneIdentity(const TroopTemplate& a, const TroopTemplate& b) {
  return GetTroopIdentity(&a) && GetTroopIdentity(&b) &&
         GetTroopIdentity(&a)->id == GetTroopIdentity(&b)->id;
}

std::string_view IdOf(const config::FactionConfig* faction) {
  return faction ? faction->id : std::string_view();
}

// The space bridge; without one, the edge of the base under the spaceship.
Vector2 FindArrivalPoint(const TileWorld& world) {
  const TileEntity* bridge = world.Entities().FindBuildingOfType(config::BuildingType::SpaceBridge);
  if (bridge) return bridge->Position().Tile().ToVector2();
  const auto& hud = world.Data().UIConfig().canvasHudConfig;
  return {0, hud && hud->spaceshipButton ? hud->spaceshipButton->y : 0};
}

}  // namespace

void CanvasTroopController::InitialEntitiesPopulated() {
  Populate();
  Listen();
}

void CanvasTroopController::Populate() {
  const PlayerTroops& troops = user_.Troops();
  // Only troops of the current faction are offered, which is why a change of sides has to come
  // through here again.
  strollers_ =
      SpawnStrollers(World(), troops, troops.GetTroopsUnlocked(IdOf(user_.Faction().Faction())));
  UpdateOutposts();
}

// The player has changed sides.
void CanvasTroopController::Repopulate() {
  // The conga has pointers of its own to the strollers, so it ends while they still exist.
  // Dropping the arrivals keeps a troop of the old side from walking in after its loading, since
  // Arrive checks the faction only before it waits.
  if (conga_) conga_->End();
  conga_.reset();
  arrivals_.clear();
  for (CanvasTroopNav* stroller : strollers_) stroller->Entity().Remove();
  Populate();
}

// Repopulate leaves this out, because a second round would make each handler run twice. The world
// must have its defensive owner and a ShuttleTraffic by now, as both are dereferenced.
void CanvasTroopController::Listen() {
  const auto on = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  EntityOwner& owner = *World().DefensiveOwner();
  on(owner.ownedBuildingFinished, [this](auto& building) { HandleBuildingFinished(building); });
  on(owner.outpostUpdated, [this](auto&) { UpdateOutposts(); });

  ShuttleTraffic& traffic = *World().FindComponent<ShuttleTraffic>();
  on(traffic.launched, [this](ShuttleNavigation& shuttle) {
    for (CanvasTroopNav* stroller : strollers_) stroller->WatchShuttleLaunch(shuttle);
  });
  on(traffic.arriving, [this](auto& shuttle) { HandleShuttleArriveStart(shuttle); });
  on(traffic.landed, [this](auto& shuttle) { HandleShuttleArriveLand(shuttle); });

  on(user_.Troops().upgradeFinished, [this](int32_t, const OwnedTroop& troop) {
    StartArrival(user_.Context().Data().GetTroopById(troop->troopId));
  });
  on(user_.PowerCores().assignedToTroop, [this](auto* line) { HandleCoreAssignment(line); });
  on(user_.Info().levelChanged, [this] { StartConga(); });
  on(user_.Faction().chosen, [this] { Repopulate(); });
}

void CanvasTroopController::Tick(float deltaTime) {
  // A routine that reports its end is taken off the list, which frees its line for another
  // arrival.
  arrivals_.remove_if([deltaTime](Arrival& arrival) { return arrival.routine.Step(deltaTime); });
  if (conga_ && conga_->Update(deltaTime)) {
    conga_->End();
    conga_.reset();
  }
}

void CanvasTroopController::RemoveTroop(CanvasTroopNav& stroller) {
  RemoveFirst(strollers_, &stroller);
  stroller.Entity().Remove();
}

// ---- What they react to ----

void CanvasTroopController::UpdateOutposts() {
  const PlayerTroops& troops = user_.Troops();
  for (CanvasTroopNav* stroller : strollers_) {
    // It keeps the level with which it came, which the player may have left behind since.
    const config::TroopUpgradePath* line = TroopOf(stroller).troopUpgradePath();
    const OwnedTroop owned = troops.GetTroopLevelByUpgradePathId(line ? line->id : "");
    const bool mayGuard =
        owned && troops.IsAvailableForOutpost(troops.GetTemplateByUpgradePath(line));
    // A troop that isn't owned or can't guard gets 0 in place of a building id, which also
    // replaces an outpost it was given earlier.
    stroller->SetOutpost(mayGuard ? owned->assignedBuildingId : 0);
  }
}

void CanvasTroopController::HandleBuildingFinished(const EntityBuilding& building) {
  if (building.Entity().IsWall()) return;
  int admirers = 0;
  for (CanvasTroopNav* stroller : strollers_) {
    // Only strollers that agree are counted. With nine of them, of whom the second declines, the
    // first and the third to seventh celebrate, and the last two aren't asked.
    if (stroller->CelebrateNewBuilding(building) && ++admirers == kAdmirers) return;
  }
}

// The squad is on board, so it can't be seen on the base.
void CanvasTroopController::HandleShuttleArriveStart(const ShuttleNavigation& shuttle) {
  const TroopShuttle* squad = user_.Squads().GetActiveShuttle();
  const config::ShuttleTemplate* craft = shuttle.Entity().shuttleTemplate;
  // A shuttle other than that of the active squad hides nobody. Passengers are matched by line,
  // not by template, since a stroller may be of an older level than the troop on board.
  if (!squad || !craft || std::cmp_not_equal(squad->GetIndex(), craft->index)) return;
  for (const ShuttleTroop& passenger : squad->Troops()) {
    for (CanvasTroopNav* stroller : strollers_) {
      if (AreOfOneLine(TroopOf(stroller), *passenger.troop)) {
        stroller->DisappearForShuttleEntrance(shuttle);
      }
    }
  }
}

void CanvasTroopController::HandleShuttleArriveLand(const ShuttleNavigation& shuttle) {
  // The copy keeps the loop valid even if the list changes on the way.
  for (CanvasTroopNav* stroller : std::vector(strollers_)) {
    stroller->ReappearForShuttleEntrance(shuttle);
  }
  if (!shuttle.isFromBattle) return;
  World().Triggers().TriggerBackFromBattleEvent(user_.Records().lastBattleWonInCurrentSession);
}

// The troop walks in anew, with its core.
void CanvasTroopController::HandleCoreAssignment(const config::TroopUpgradePath* line) {
  const OwnedTroop owned = line ? user_.Troops().GetTroopLevelByUpgradePathId(line->id) : nullptr;
  const TroopTemplate* troop =
      owned ? user_.Context().Data().GetTroopById(owned->troopId) : nullptr;
  // A troop still on its way is left alone. Otherwise its old stroller has to go first, or Arrive
  // would find it present and merely let it celebrate.
  if (!troop || IsArriving(*troop)) return;
  for (CanvasTroopNav* stroller : std::vector(strollers_)) {
    if (AreOfOneIdentity(TroopOf(stroller), *troop)) RemoveTroop(*stroller);
  }
  StartArrival(troop);
}

void CanvasTroopController::StartConga() {
  if (conga_ || !user_.Context().IsFeatureEnabled(ClientFeatureType::Conga)) return;
  // Without troops or a free route this stays empty, and the next change of level tries again.
  conga_ = CongaSetPiece::StartConga(strollers_, kCongaSeconds, World());
}

// ---- Arrivals ----

bool CanvasTroopController::IsArriving(const TroopTemplate& troop) const {
  return Find(arrivals_, [&](const Arrival& arrival) {
    return SameRecord(arrival.line, troop.troopUpgradePath());
  });
}

void CanvasTroopController::StartArrival(const TroopTemplate* troop) {
  // A second rise in level during the loading starts nothing new, so the troop can't walk in
  // twice.
  if (troop && !IsArriving(*troop)) arrivals_.push_back({troop->troopUpgradePath(), Arrive(troop)});
}

// If one of its line is here already, that one celebrates and keeps its old template. If MayJoin
// refuses the troop, nobody celebrates, but the excess is still cleared.
TickRoutine CanvasTroopController::Arrive(const TroopTemplate* troop) {
  const auto present = std::ranges::find_if(
      strollers_, [troop](auto* stroller) { return AreOfOneLine(TroopOf(stroller), *troop); });
  CanvasTroopNav* stroller = present == strollers_.end() ? nullptr : *present;

  if (!stroller && MayJoin(*troop)) {
    // Shared with the callback, which may come after Repopulate has destroyed this routine and its
    // locals.
    const auto loaded = std::make_shared<bool>(false);
    const auto core = user_.PowerCores().FindPowerCoreAssignedTroop(troop->troopUpgradePath_id);
    World().Host().Presenter().LoadCanvasTroop(*troop, core ? core->Template() : nullptr,
                                               [loaded] { *loaded = true; });
    while (!*loaded) co_yield kNextTick;
    stroller = WalkIn(*troop);
  }
  if (stroller) stroller->CelebrateLevelUp();
  ConsiderDespawningExcessTroops(stroller);
}

bool CanvasTroopController::MayJoin(const TroopTemplate& troop) const {
  const auto isSame = [&](auto* stroller) { return AreOfOneIdentity(TroopOf(stroller), troop); };
  return std::ranges::none_of(strollers_, isSame) &&
         IdOf(GetTroopFaction(&troop)) == IdOf(user_.Faction().Faction());
}

CanvasTroopNav* CanvasTroopController::WalkIn(const TroopTemplate& troop) {
  CanvasTroopNav* stroller = SpawnStroller(World(), troop, FindArrivalPoint(World()));
  if (!stroller) return nullptr;
  stroller->Position().FacePosition(kMiddleOfBase);
  // At the end, so that the excess is taken from older ones first. It must be listed before
  // UpdateOutposts runs, which tells it its outpost.
  strollers_.push_back(stroller);
  UpdateOutposts();
  return stroller;
}

// Passes over the checks on identity, faction and number that an arrival goes through.
void CanvasTroopController::AddTroopDebug(TileEntity& troop) {
  if (auto* stroller = troop.FindComponent<CanvasTroopNav>()) strollers_.push_back(stroller);
}

// Guards stay, even beyond the limit.
void CanvasTroopController::ConsiderDespawningExcessTroops(const CanvasTroopNav* exception) {
  // Goes from the oldest on and stops as soon as the number fits. With a limit of 8 and ten
  // strollers, of whom the oldest is a guard and the newest the exception, the second and third
  // leave if they guard nothing.
  for (CanvasTroopNav* stroller : std::vector(strollers_)) {
    if (std::ssize(strollers_) <= World().Host().Presenter().MaxCanvasTroops()) return;
    if (stroller != exception && !user_.Troops().IsAssignedToOutpost(&TroopOf(stroller))) {
      RemoveTroop(*stroller);
    }
  }
}

}  // namespace vorn
