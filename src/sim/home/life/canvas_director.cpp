/*
 * Keeps three things on the home canvas in step with its player: the context that scripts test,
 * the resources shown in the stores, and the shuttle at the hangar. Changes to stores and shuttle
 * raise a flag that the next Tick works off, so many in one frame cost one run. Editor events
 * update the context at once, but only from promotion to primary world until demotion. A return
 * from the battle map is remembered until a shuttle can fly it.
 */
#include "sim/home/life/canvas_director.h"

#include <utility>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "model/army/squads/player_squads.h"
#include "model/profile/player_profile.h"
#include "records/record.h"
#include "sim/battle/resource_distribution.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/movement/shuttles/shuttle_navigation.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_player_info.h"

namespace vorn {
namespace {

PlayerProfile& Resident(const TileWorld& world) {
  // Relies on the defender carrying a profile, as MakeSetup in home_base.cpp gives him.
  return *world.DefensiveOwner()->PlayerInfo().profile;
}

config::BooleanOrDontCare ToAnswer(bool holds) {
  return holds ? config::BooleanOrDontCare::True : config::BooleanOrDontCare::False;
}

config::BuildingSelector DescribeForScripts(const EntityBuilding& building) {
  config::BuildingSelector selector;
  // Both ends are the same, so a building of level 7 is described as 7 to 7.
  selector.levelRange = config::IntRange{building.EffectiveLevel(), building.EffectiveLevel()};
  selector.underConstruction = ToAnswer(building.WorkInProgress());
  veskel::SetReference(selector.upgradePath_id, selector.upgradePath_,
                       building.Template().buildingUpgradePath());
  return selector;
}

const TileEntity* FindHangar(const TileWorld& world) {
  // Find points at the place in the list, not at the entity, hence the second step below. The
  // first match wins.
  TileEntity* const* found = Find(world.Entities().All(), [](const TileEntity* entity) {
    const config::BuildingTemplate* building = entity->TemplateAsBuilding();
    return building && !building->providesShuttles_id.empty();
  });
  return found ? *found : nullptr;
}

}  // namespace

void CanvasDirector::InitialEntitiesPopulated() {
  EntityOwner& owner = *World().DefensiveOwner();
  onOwner_.push_back(owner.storageCapChanged.Subscribe([this] { resourceInvalidated_ = true; }));
  onOwner_.push_back(owner.resourceGained.Subscribe([this](config::ResourceType type, int32_t) {
    const config::ResourceTemplate* resource = GetResourceTemplateByType(World().Data(), type);
    // DistributeResources skips resources without a cap, so a gain of one needs no new run.
    if (resource && resource->capped) resourceInvalidated_ = true;
  }));
}

void CanvasDirector::Tick(float) {
  if (needsToUpdateContext_) UpdateClientContext();
  // The flags here are lowered before the work starts, so one raised during the work isn't lost
  // but waits for the next tick.
  if (std::exchange(resourceInvalidated_, false)) DistributeResources();
  if (std::exchange(needsShuttle_, false)) SetupShuttle();
}

// ---- What the player is doing ----

void CanvasDirector::OnPromotedToPrimaryWorld() {
  const auto update = [this](auto...) { UpdateClientContext(); };
  // Drops earlier subscriptions, so that a second promotion doesn't update twice for one event.
  onEditor_.clear();
  onEditor_.push_back(editor_.Mode().changed.Subscribe(update));
  onEditor_.push_back(editor_.Selection().changed.Subscribe(update));
  needsToUpdateContext_ = true;
  RemoveShuttle();
}

void CanvasDirector::OnDemotedFromPrimaryWorld() {
  // Goes first, so that no editor event can create the context anew after it has been removed.
  onEditor_.clear();
  needsToUpdateContext_ = false;
  if (context_) World().Host().Battle().RemoveContext(*context_);
  context_.reset();
}

void CanvasDirector::UpdateClientContext() {
  needsToUpdateContext_ = false;
  if (!context_) context_.emplace();
  // What he buys stays his business while a tap beside it has cleared the selection.
  const TileEntity* placing = editor_.PlacingEntity();
  const TileEntity* selected = placing ? placing : editor_.Selection().Only();
  context_->editMode = editor_.Mode().Active();
  context_->selected = ToAnswer(selected != nullptr);
  // Emptied first, or the last building would still be described when nothing is selected.
  context_->buildingSelectedTest = {};
  if (selected) context_->buildingSelectedTest = DescribeForScripts(*selected->Building());
  World().Host().Battle().PushContext(*context_);
}

// ---- The stores ----

void CanvasDirector::DistributeResources() {
  for (const config::ResourceTemplate& resource : World().Data().resourceTemplates) {
    if (!resource.capped) continue;
    DistributeResource(World(), resource.type, Resident(World()).resources.Get(resource.type));
  }
}

// ---- The shuttle ----

void CanvasDirector::HandleVisibilityChange(bool visible) {
  // Goes on only when hidden turns into visible. The new state is stored in any case.
  if (std::exchange(visible_, visible) || !visible) return;
  returnedFromBattleMap_ = World().Host().Battle().CollectReturnFromBattleMap();
  // A shuttle that already stands at home makes way for one that flies in.
  if (returnedFromBattleMap_) RemoveShuttle();
}

// The next tick brings another.
void CanvasDirector::RemoveShuttle() {
  // The member is cleared before Remove runs, so nothing that this sets off can reach the old
  // shuttle through it.
  if (shuttle_) std::exchange(shuttle_, nullptr)->Remove();
  needsShuttle_ = true;
}

void CanvasDirector::SetupShuttle() {
  const TileEntity* hangar = FindHangar(World());
  const TroopShuttle* squad = hangar ? Resident(World()).Squads().GetActiveShuttle() : nullptr;
  // Giving up here leaves returnedFromBattleMap_ as it is, so a later shuttle still flies the
  // return. needsShuttle_ is already lowered, so another try waits for RemoveShuttle.
  if (!squad || !squad->ShuttleTemplate()) return;
  shuttle_ = World().Entities().CreateShuttle(squad->ShuttleTemplate(), *World().DefensiveOwner());
  auto* navigation = shuttle_ ? shuttle_->FindComponent<ShuttleNavigation>() : nullptr;
  if (!navigation) return;

  // Set before either state, as both end at the hangar.
  navigation->SetLandingPosition(hangar->CenterPosition());
  if (std::exchange(returnedFromBattleMap_, false)) {  // once, however often the squad changes
    navigation->isFromBattle = true;
    navigation->SetState(ShuttleNavigation::State::ReturningFromBattle);
  } else {
    navigation->SetState(ShuttleNavigation::State::LandedAtHome);
    // A landed shuttle is put on the hangar directly, while a returning one is left to its
    // navigation.
    shuttle_->Position().SetCenterPosition(hangar->CenterPosition());
  }
}

}  // namespace vorn
