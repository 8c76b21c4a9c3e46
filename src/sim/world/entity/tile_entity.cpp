// An entity's make-up and life. The questions that others ask of it: tile_entity_queries.cpp.
#include "sim/world/entity/tile_entity.h"

#include <algorithm>
#include <stdexcept>

#include "config/entities/buildings.h"
#include "config/entities/techniques.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "sim/battle/setups/world_session.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/tile_task.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_player_info.h"

namespace vorn {

TileEntity::TileEntity(TileWorld& world, const config::EntityTemplate& entityTemplate,
                       EntityOwner& owner, int32_t id)
    : isWall_(vorn::IsWall(&entityTemplate)),
      owner_(owner),
      assumedOwner_(&owner),
      world_(world),
      id_(id),
      template_(entityTemplate),
      asBuilding_(veskel::As<config::BuildingTemplate>(&entityTemplate)),
      asTroop_(veskel::As<config::TroopTemplate>(&entityTemplate)),
      asCombiner_(veskel::As<config::CombinerLevelTemplate>(&entityTemplate)),
      asProjectile_(veskel::As<config::ProjectileTemplate>(&entityTemplate)) {
  // Here the components are only listed: inWorld_ is still false, so Attach leaves them without
  // their entity until SetParent. The order of these lines is the order of the list, and so the
  // order in which those that tick get their turn.
  UpdateEffectiveTags();
  if (IsUnit()) formChange_ = &Add<EntityFormChange>();
  if (asCombiner_ || !GetTechniques(asTroop_).empty()) technique_ = &Add<EntityTechnique>();
  position_ = &Add<EntityPosition>(*this);
  status_ = &Add<EntityStatus>(entityTemplate);
  effects_ = &Add<EntityEffects>();
  abilities_ = &Add<EntityAbilities>();
}

void TileEntity::SetVariantName(std::string_view name) {
  const config::EntityVariantTemplate* variant =
      name.empty() ? nullptr : GetVariant(&template_, name);
  // An unknown name leaves the former variant in place and raises nothing. An empty name is valid:
  // it clears the variant, and listeners get null.
  if (!name.empty() && !variant) {
    Logger::Warn(fmt::format("Variant '{}' cannot be found. Doing nothing.", name));
    return;
  }
  variantName_ = name;
  onVariantChanged.Raise(variant);
}

// ---- Components ----

void TileEntity::Insert(EntityComponent& component, const EntityComponent* before) {
  // A component that is listed already, here or in another entity, leaves that list first. Adding
  // it again therefore moves it, and tickingComponents_ counts it once.
  if (component.listedIn_) component.listedIn_->Detach(component);
  // The list holds no nulls, so a null `before` is not found and the component goes to the end.
  components_.insert(std::ranges::find(components_, before), &component);
  component.listedIn_ = this;
  tickingComponents_ += component.ticking_;
}

void TileEntity::Attach(EntityComponent& component) {
  if (inWorld_) component.SetParent(*this);
}

void TileEntity::Detach(EntityComponent& component) {
  // Returning here for a component that isn't listed keeps the count of ticking ones from being
  // lowered twice.
  if (!RemoveFirst(components_, &component)) return;
  component.listedIn_ = nullptr;
  tickingComponents_ -= component.ticking_;
  // During a tick the slot in the running copy is blanked, not erased, so the loop in
  // TickComponents neither calls this component nor skips its neighbour.
  if (stillToTick_) {
    std::ranges::replace(*stillToTick_, &component, static_cast<EntityComponent*>(nullptr));
  }
}

// Ends a component whose role `successor` takes; that may be the same one, added anew.
void TileEntity::Retire(EntityComponent& component, const EntityComponent& successor) {
  if (component.HasEntity()) component.OnRemoved();
  // When the same component is added anew, Insert has already listed it again; detaching it here
  // would lose that new entry.
  if (&component != &successor) Detach(component);
  for (TileTask* task : tasks_) {
    // The task is only told to stop and stays in tasks_. TickTasks erases it once its Tick returns
    // true, so a running loop over the tasks keeps its indexes.
    if (task->Parent() == &component) task->Stop();
  }
}

void TileEntity::NoteRole(EntityNavigation& navigation) {
  // This runs between Insert and Attach, so the former navigation has had its OnRemoved before the
  // new one gets its entity.
  if (navigation_) {
    world_.Trace(*this, "Replaced previous navigation", *navigation_, "with", navigation);
    Retire(*navigation_, navigation);
  }
  navigation_ = &navigation;
}

void TileEntity::NoteRole(EntityPowerCore& powerCore) {
  if (powerCore_) {
    // Unsubscribed before Retire, so that nothing the old core raises while it ends reaches
    // OnCoreChanged.
    onCoreUpdated_.Reset();
    world_.Trace(*this, "Replaced previous power core", *powerCore_, "with", powerCore);
    Retire(*powerCore_, powerCore);
  }
  powerCore_ = &powerCore;
  onCoreUpdated_ = powerCore.coreUpdated.Subscribe([this] { OnCoreChanged(); });
  OnCoreChanged();
}

void TileEntity::OnCoreChanged() {
  onPowerCoreChanged.Raise();
  // The next CastingModifier() builds one from the present core. The field also holds what
  // SetCastingModifier stored, so a change of the core drops that too.
  castingModifier_ = nullptr;
}

void TileEntity::RemoveComponent(EntityComponent& component) {
  if (component.listedIn_ != this) return;
  world_.Trace(*this, "Removed component", component);
  component.OnRemoved();
  Detach(component);
  if (&component == navigation_) navigation_ = nullptr;
  if (&component == powerCore_) {
    onCoreUpdated_.Reset();
    // Null before OnCoreChanged, so that listeners who ask for abilities already get those of the
    // variant or template.
    powerCore_ = nullptr;
    OnCoreChanged();
  }
}

// ---- Its life ----

void TileEntity::SetParent() {
  if (inWorld_) throw std::logic_error("TileEntity already has parent.");
  // Set before the loop: a component that another one adds from its SetParent then gets its entity
  // through Attach. The loop runs over a copy, so it doesn't meet that one a second time.
  inWorld_ = true;
  for (EntityComponent* component : ComponentList(components_)) component->SetParent(*this);
  // Only now does every listed component have its entity, which the effects may need.
  effects_->AddPassiveEffects();
  owner_.OnOwnedEntityAdded(*this);
}

void TileEntity::Tick(float deltaTime) {
  // With a tickRate of 0.5, a step of 0.1 reaches the components and the cooldown as 0.05. The
  // cooldown runs on even while the entity is paused.
  const float scaled = tickRate * deltaTime;
  if (knockbackCooldown_ > 0) knockbackCooldown_ -= scaled;
  // While paused, the other components and all tasks stand still.
  if (!pausedForComponents_.empty()) {
    pausedForComponents_.back()->Tick(scaled);
    position_->Tick(scaled);
    return;
  }
  if (tickingComponents_ > 0) TickComponents(scaled);
  if (!tasks_.empty()) TickTasks();
}

// Over a copy, since a component may swap the navigation: the one that goes must tick no more, the
// one that comes not yet, and no other may be skipped.
void TileEntity::TickComponents(float deltaTime) {
  ComponentList list = components_;
  // Detach reaches the copy through this pointer. The copy is local, so the pointer must be
  // cleared before returning.
  stillToTick_ = &list;
  for (EntityComponent* component : list) {
    if (component && component->ticking_) component->Tick(deltaTime);
  }
  stillToTick_ = nullptr;
}

void TileEntity::TickTasks() {
  // Backwards, so that erasing moves only tasks that have had their turn: of three, erasing number
  // 1 shifts the former number 2, which ran first. A task started meanwhile lands behind the loop
  // and waits for the next tick.
  for (size_t i = tasks_.size(); i-- > 0;) {
    if (tasks_[i]->Tick()) tasks_.erase(tasks_.begin() + i);
  }
}

void TileEntity::PauseForComponent(EntityComponent& component) {
  // Keeps one entry per component; pausing again moves it to the back, which is the one that
  // ticks.
  UnpauseForComponent(component);
  pausedForComponents_.push_back(&component);
}

void TileEntity::UnpauseForComponent(const EntityComponent& component) {
  RemoveFirst(pausedForComponents_, &component);
}

TileTask& TileEntity::StartTask(TickRoutine routine, const EntityComponent& source) {
  TileTask& task = world_.New<TileTask>(*this, std::move(routine), &source);
  tasks_.push_back(&task);
  return task;
}

void TileEntity::Remove() {
  if (isRemoved_) return;
  // Set before the abilities are cast, so that a cast which leads back here returns at once and
  // nothing is cast or counted twice.
  isRemoved_ = true;
  if (building_) world_.Entities().HandleBuildingRemoved(*this);
  // A troop that a screen only tried out must leave nothing in the battle.
  if (!world_.Determinism().Paused()) CastAbilitiesOnDestroy();
  if (world_.AttackerState() && IsDefence()) world_.DoDamageToStrongholdForDestroyedBuilding();
}

void TileEntity::CastAbilitiesOnDestroy() {
  // One cast is shared by all the abilities, and is made only if there are any. A null entry is
  // reported and the rest still go off.
  const AbilityList abilities = GetAbilitiesOnDestroy();
  if (abilities.empty()) return;
  CastData& cast = CastData::CreateSelfCast(*this);
  for (const config::AbilityTemplate* ability : abilities) {
    if (ability) {
      abilities_->CastCustomAbilityImmediately(*ability, cast);
    } else {
      WarnOfNullAbility();
    }
  }
}

void TileEntity::ProjectileWithinProximity(CastData& castData) {
  for (const config::AbilityTemplate* ability : GetAbilitiesProjectileWithinProximity()) {
    if (ability) {
      abilities_->CastProjectileWithinProximityAbility(*ability, castData);
    } else {
      WarnOfNullAbility();
    }
  }
}

void TileEntity::WarnOfNullAbility() const {
  Logger::WarnCh(LogChannels::Config, GetId(&template_), "contains a null ability");
}

void TileEntity::RemoveImmediately() {
  if (isRemoved_) return;
  // Comes before the check, so a call from within a tick still marks the entity as removed and
  // casts its abilities; only the dropping is left to the registry.
  Remove();
  if (world_.WithinEngine()) {
    Logger::ErrorCh(LogChannels::TileWorld, 20,
                    "You can not use entity.RemoveImmediately from within Tick().");
    return;
  }
  RemoveFirst(world_.Entities().entities_, this);
  OnRemoved();
  // The log refuses it with an error, which is the warning that this battle won't replay.
  if (id_ >= 0 && world_.WorldSession().RecordDeterminismLogs()) {
    world_.WorldSession().RecordLog("REMOVE IMMEDIATE {}", DeterministicString());
  }
}

void TileEntity::OnRemoved() {
  // By index: a technique that ends now brings the former navigation back.
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->OnRemoved();
  owner_.OnOwnedEntityRemoved(*this);
  removed.Raise(*this);
}

// ---- In a layout ----

bool TileEntity::CanPopulateLayoutTO() const {
  return !isRemoved_ && building_ && !building_->placementParent;
}

void TileEntity::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  // The id changes first, so components that read it while loading see the layout's.
  id_ = static_cast<int32_t>(to.id);
  for (EntityComponent* component : ComponentList(components_)) component->PopulateFromLayoutTO(to);
}

void TileEntity::PopulateToLayoutTO(config::LayoutEntity& to) const {
  // A passing entity, with a negative id, is written as 0. The owner written below is the real
  // one, not the assumed one.
  to.id = Uid();
  to.owner = owner_.PlayerInfo().index;
  if (asTroop_ || asBuilding_) {
    to.type = asTroop_ ? config::LayoutEntityType::Troop : config::LayoutEntityType::Building;
    to.entityId = GetId(&template_);
  }
  // The components write last and may add to or replace what is set above. A combiner or
  // projectile has no type or entityId from here.
  for (const EntityComponent* component : components_) component->PopulateToLayoutTO(to);
}

// ---- As text ----

std::string TileEntity::DeterministicString() const {
  const TileEntity* target = TargetEntity();
  return fmt::format("[{}:{} @ {},{} targeting {}]", GetId(&template_), id_,
                     LogNumber(center_.x, 1), LogNumber(center_.y, 1),
                     target ? GetId(&target->template_) : "none");
}

void WriteText(CharArray& out, const TileEntity& entity) {
  out.Write('[').Write(GetId(&entity.Template())).Write(':').WriteRaw(entity.Id()).Write(" @ ");
  WriteText(out, entity.CenterPosition());
  out.Write("] ");
}

}  // namespace vorn
