// One thing in a world: a building, a troop, a combiner, a projectile, a shuttle. It decides little
// itself; its behaviour is its components, which tick in the order of its list. A removed entity
// stays allocated until its world ends, and every question may still be asked of it.
#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "config/entities/entity_common.h"
#include "foundation/collections/event.h"
#include "foundation/collections/small_vector.h"
#include "foundation/math/vector3.h"
#include "sim/world/tile_world.h"

namespace vorn {

class EntityAbilities;
class EntityBuilding;
class EntityComponent;
class EntityEffects;
class EntityEntrance;
class EntityFormChange;
class EntityNavigation;
class EntityPosition;
class EntityPowerCore;
class EntitySelectable;
class EntityStatus;
class EntityTechnique;
class TickRoutine;
class TileTask;
struct CastData;
struct Quaternion;

class TileEntity {
 public:
  // With the components that all of its kind have. The factory is who makes entities.
  TileEntity(TileWorld& world, const config::EntityTemplate& entityTemplate, EntityOwner& owner,
             int32_t id);
  TileEntity(const TileEntity&) = delete;
  TileEntity& operator=(const TileEntity&) = delete;

  // ---- Who it is ----
  // Lasting ids are positive; passing entities have negative ones.
  int32_t Id() const { return id_; }
  uint32_t Uid() const { return id_ < 0 ? 0 : static_cast<uint32_t>(id_); }
  TileWorld& World() const { return world_; }

  const config::EntityTemplate& Template() const { return template_; }
  // Null when it is of another kind.
  const config::BuildingTemplate* TemplateAsBuilding() const { return asBuilding_; }
  const config::TroopTemplate* TemplateAsTroop() const { return asTroop_; }
  const config::CombinerLevelTemplate* TemplateAsCombiner() const { return asCombiner_; }
  const config::ProjectileTemplate* TemplateAsProjectile() const { return asProjectile_; }
  bool IsUnit() const { return asTroop_ || asCombiner_; }
  bool IsWall() const { return isWall_; }
  bool IsWallSlave() const;  // a hidden part of a large wall
  bool IsDefence() const;    // a building, no wall, whose fall hurts the castle

  EntityOwner& Owner() const { return owner_; }
  // For whom it fights at the moment; a hack changes that.
  EntityOwner& AssumedOwner() const { return *assumedOwner_; }
  void SetAssumedOwner(EntityOwner& owner) { assumedOwner_ = &owner; }

  // Whose multiplier and effects reach its attacks: at first its owner's entity, which has none.
  TileEntity* parentEntity = nullptr;
  const config::ShuttleTemplate* shuttleTemplate = nullptr;  // of a shuttle
  bool navCollide = true;         // false: a ground troop walks through everything
  bool viewRepresentable = true;  // false: it has no view of its own
  bool restsUntilAttack = false;  // true: it doesn't tick while its world awaits one

  // The look of a building that the player chose, which has abilities of its own. An unknown name
  // is refused with a warning.
  const std::string& VariantName() const { return variantName_; }
  void SetVariantName(std::string_view name);
  const config::EntityVariantTemplate* Variant() const;

  // ---- Components ----
  // Makes one that is not yet in the list. It lasts as long as the world.
  template <class T, class... Args>
  T& MakeComponent(Args&&... args) {
    T& component = world_.New<T>(std::forward<Args>(args)...);
    if constexpr (kInheritsTick<T>) component.SetTicking(false);
    return component;
  }
  // Puts it at the end of the list, or ahead of `before`. A navigation or a power core replaces the
  // one that was there, which may be added again later. It first ticks in the entity's next tick.
  template <class T>
  T& AddComponent(T& component, const EntityComponent* before = nullptr) {
    Insert(component, before);
    NoteRole(component);
    Attach(component);
    return component;
  }
  // Both in one.
  template <class T, class... Args>
  T& Add(Args&&... args) {
    return AddComponent(MakeComponent<T>(std::forward<Args>(args)...));
  }
  void RemoveComponent(EntityComponent& component);
  std::span<EntityComponent* const> Components() const { return components_; }

  // Searches the list; what is asked for often has an accessor below.
  template <class T>
  T* FindComponent() const {
    for (EntityComponent* component : components_) {
      if (auto* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }

  EntityPosition& Position() const { return *position_; }
  EntityStatus& Status() const { return *status_; }
  EntityEffects& Effects() const { return *effects_; }
  EntityAbilities& Abilities() const { return *abilities_; }
  // Null for an entity that has none.
  EntityNavigation* Navigation() const { return navigation_; }
  EntityFormChange* FormChange() const { return formChange_; }
  EntityTechnique* Technique() const { return technique_; }
  EntityEntrance* Entrance() const { return entrance_; }
  EntityPowerCore* PowerCore() const { return powerCore_; }
  EntityBuilding* Building() const { return building_; }
  EntitySelectable* Selectable() const { return selectable_; }
  // The parts of a large wall share one health.
  void ReplaceStatus(EntityStatus& status) { status_ = &status; }

  // ---- Its life ----
  // It joins its world. Called once, by the registry.
  void SetParent();

  void Tick(float deltaTime);
  // Whether a tick would do nothing, as for most of a base.
  bool IsIdle() const {
    return tickingComponents_ == 0 && tasks_.empty() && pausedForComponents_.empty() &&
           !(knockbackCooldown_ > 0);
  }
  float tickRate = 1;  // the factor on every step that it gets

  // Only the component that paused last and the position tick, until all have unpaused.
  void PauseForComponent(EntityComponent& component);
  void UnpauseForComponent(const EntityComponent& component);

  // Tasks run after the components, the newest first.
  TileTask& StartTask(TickRoutine routine, const EntityComponent& source);

  // Casts what it casts when it is destroyed; the registry drops it when it next comes by.
  void Remove();
  void RemoveImmediately();  // only between ticks
  bool IsRemoved() const { return isRemoved_; }
  void OnRemoved();                                        // called by the registry
  void PrepareReturn() { isRemoved_ = inWorld_ = false; }  // likewise

  Event<TileEntity&> removed;
  Event<TileEntity&> onSpawnedEntity;
  Event<const config::EntityVariantTemplate*> onVariantChanged;
  Event<> onPowerCoreChanged;
  Event<std::string_view> onAnimationEvent;

  // ---- In a layout ----
  bool CanPopulateLayoutTO() const;
  void PopulateFromLayoutTO(const config::LayoutEntity& to);
  void PopulateToLayoutTO(config::LayoutEntity& to) const;

  // ---- Where it is and what it does ----
  const Vector3& CenterPosition() const { return center_; }
  bool Targetable() const;
  TileEntity* TargetEntity() const;
  bool IsEntering() const;
  // As it was when first asked; -1 without a castle.
  float GetDistanceFromCastle() const;

  bool Matches(const config::BuildingSelector* selector) const;  // null: any building
  bool Matches(const config::EntitySelector* selector) const;    // null: anything

  // ---- Tags: the template's, and those that effects added and no effect removed ----
  const TagSet& Tags() const { return tags_; }
  bool HasAnyTag(const TagSet& tags) const { return tags_.HasAnyOf(tags); }
  // A list of the config. Searches ask World().Tags().OfList once and use the set.
  bool HasAnyTag(std::span<const std::string> tags) const;
  // The same, but an empty list asks for nothing.
  bool HasAnyOptionalTag(std::span<const std::string> tags) const {
    return tags.empty() || HasAnyTag(tags);
  }
  bool HasTag(std::string_view tag) const { return HasAnyTag(world_.Tags().Of(tag)); }
  // Each counts: what was added twice must be removed twice. The text must outlive the entity.
  void AddEffectAddedTag(std::string_view tag);
  void RemoveEffectAddedTag(std::string_view tag);
  void AddEffectRemovedTag(std::string_view tag);
  void RemoveEffectRemovedTag(std::string_view tag);

  // ---- How it fights: as its power core says, else its variant, else its template ----
  AbilityList GetAbilities() const;
  AbilityList GetAbilitiesOnDestroy() const;
  AbilityList GetAbilitiesProjectileWithinProximity() const;
  // With those of its power core and of the war's league. May hold nulls.
  SmallVector<const config::EffectTemplate*, 8> GetPassiveEffects() const;
  EffectList GetPowerCorePassiveEffects() const;
  // What was set, else that of its power core; may be null. It lasts as long as the world.
  const config::CastModifier* CastingModifier() const;
  void SetCastingModifier(const config::CastModifier* modifier) { castingModifier_ = modifier; }
  // A projectile passes close by.
  void ProjectileWithinProximity(CastData& castData);

  float GetDodgeChance() const;
  bool CanDodge() const { return GetDodgeChance() > 0; }
  bool TryDodge() const;
  bool CanAvoidKnockback();  // a yes starts the cooldown

  // ---- For views ----
  float GetViewTimeSinceFrame() const;  // [s] of its own time since the last tick
  Vector3 ViewPosition() const { return SwapYZ(center_); }
  Vector3 ProjectedViewPosition() const;
  Quaternion ProjectedViewOrientation() const;
  bool CanCameraFollow() const;
  // In [0, 50000), the same for this entity of this player on every device.
  int32_t GetSingleDeterministicRandomNumberForView() const;

  std::string DeterministicString() const;

 private:
  friend EntityComponent;  // keeps the count of those that tick
  friend EntityPosition;   // moves the centre

  template <class T>
  static constexpr bool kInheritsTick = requires {
    { &T::Tick } -> std::same_as<void (EntityComponent::*)(float)>;
  };

  void Insert(EntityComponent& component, const EntityComponent* before);
  void Attach(EntityComponent& component);
  void Detach(EntityComponent& component);
  void Retire(EntityComponent& component, const EntityComponent& successor);
  void NoteRole(EntityComponent&) {}
  void NoteRole(EntityNavigation& navigation);
  void NoteRole(EntityPowerCore& powerCore);
  void NoteRole(EntityEntrance& entrance) { entrance_ = &entrance; }
  void NoteRole(EntityBuilding& building) { building_ = &building; }
  void NoteRole(EntitySelectable& selectable) { selectable_ = &selectable; }
  void OnCoreChanged();
  void TickComponents(float deltaTime);
  void TickTasks();
  void UpdateEffectiveTags();
  const config::EntityCombatAbilitiesTemplate* GetEntityCombatAbilitiesTemplateOverride() const;
  void CastAbilitiesOnDestroy();
  void WarnOfNullAbility() const;

  // What every tick and every search reads comes first. That is also why the centre is here and not
  // in the position component.
  bool isRemoved_ = false;
  bool inWorld_ = false;
  const bool isWall_;
  int32_t tickingComponents_ = 0;
  float knockbackCooldown_ = 0;  // [s]
  Vector3 center_;
  EntityStatus* status_ = nullptr;
  EntityNavigation* navigation_ = nullptr;
  EntityOwner& owner_;
  EntityOwner* assumedOwner_;
  SmallVector<TileTask*, 1> tasks_;
  SmallVector<EntityComponent*, 1> pausedForComponents_;
  TagSet tags_;

  TileWorld& world_;
  int32_t id_;
  const config::EntityTemplate& template_;
  const config::BuildingTemplate* const asBuilding_;
  const config::TroopTemplate* const asTroop_;
  const config::CombinerLevelTemplate* const asCombiner_;
  const config::ProjectileTemplate* const asProjectile_;

  using ComponentList = SmallVector<EntityComponent*, 12>;
  ComponentList components_;
  ComponentList* stillToTick_ = nullptr;  // during a tick: the list as it was at its start
  EntityPosition* position_ = nullptr;
  EntityEffects* effects_ = nullptr;
  EntityAbilities* abilities_ = nullptr;
  EntityFormChange* formChange_ = nullptr;
  EntityTechnique* technique_ = nullptr;
  EntityEntrance* entrance_ = nullptr;
  EntityPowerCore* powerCore_ = nullptr;
  EntityBuilding* building_ = nullptr;
  EntitySelectable* selectable_ = nullptr;
  Subscription onCoreUpdated_;

  std::string variantName_;
  SmallVector<std::string_view, 1> addedTags_;
  SmallVector<std::string_view, 1> removedTags_;
  mutable float distFromCastle_ = -1;
  mutable const config::CastModifier* castingModifier_ = nullptr;
};

void WriteText(CharArray& out, const TileEntity& entity);  // "[mortar-2:17 @ [3.5,4,0] ] "

}  // namespace vorn
