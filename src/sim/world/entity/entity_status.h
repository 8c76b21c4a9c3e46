// An entity's health and whether it can act. All damage and healing passes through here, and here
// it dies.
#pragma once

#include <cstdint>

#include "sim/world/entity/entity_component.h"

namespace vorn {

struct AttackData;

class EntityStatus : public EntityComponent {
 public:
  explicit EntityStatus(const config::EntityTemplate& entityTemplate);
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override { leftWorld_ = true; }

  // ---- Health ----
  float Health() const { return health_; }
  float MaxHealth() const { return maxHealth_; }
  float HealthRatio() const { return maxHealth_ == 0 ? 0 : health_ / maxHealth_; }
  bool Alive() const { return health_ > 0; }
  bool Dead() const { return health_ <= 0; }

  // Each keeps the health within its bounds, tells of it, and removes the entity at 0.
  void SetHealth(float value);
  // Adds `value`, and tells the owner as if it were an attack like that one.
  void SetHealthAsReceivedAttack(float value, const AttackData& oldData);
  void AddMaxhealth(float amountToAdd);
  // Takes that share of the template's health, but leaves at least the share `minThreshold`.
  void DoRatioDamage(float ratio, float minThreshold);
  TickRoutine Repair();  // to be run as a task

  Event<EntityStatus&> healthChanged;
  Event<EntityStatus&, AttackData&> receivedAttack;  // the health is lowered, not yet bounded
  Event<EntityStatus&> killed;

  // ---- Attacks ----
  void ProduceAttack(AttackData& attack);   // on the attacker's status; it goes on to the target
  float ReceiveAttack(AttackData& attack);  // gives the damage after all modifiers
  void ModifyProduceAttack(AttackData& attack);
  void ModifyReceiveAttack(AttackData& attack);
  void ReactToAttackStart(const config::AbilityTemplate& ability);  // for views alone

  float threat = -1;       // how much it draws attackers; -1 for what is no building or unit
  bool blockMana = false;  // no mana for its fall: by a combiner, or in an earlier attack

  // ---- Whether it can be a target: each release is undone by one retain ----
  float TargetableHealth() const { return targetableRetain_ < 1 ? 0 : health_; }
  void RetainTargetable() { ++targetableRetain_; }
  void ReleaseTargetable() { --targetableRetain_; }

  // ---- Locks that keep it from acting. "For" a component: held by any other ----
  void AddBusyLocker(const EntityComponent& component) { busyLocks_.Add(component); }
  void RemoveBusyLocker(const EntityComponent& component) { busyLocks_.Remove(component); }
  bool Busy() const { return !busyLocks_.holders.empty(); }
  bool BusyFor(const EntityComponent* component) const { return busyLocks_.OtherThan(component); }
  EntityStatusBusyReason GetBusyReason(const EntityComponent* component) const;
  bool BusyBlocksTechniqueDeploy(const EntityComponent* component) const;

  // ---- Locks that keep the player from using its technique ----
  void AddUserAbilityBusyLocker(const EntityComponent& component) { userLocks_.Add(component); }
  void RemoveUserAbilityBusyLocker(const EntityComponent& component) {
    userLocks_.Remove(component);
  }
  bool UserAbilityBusy() const { return !userLocks_.holders.empty(); }
  EntityStatusBusyReason GetUserAbilityBusyReason(const EntityComponent* component) const;

  // ---- For views ----
  enum class HighlightMode : uint8_t { None, Targeted, Targetable };
  enum class HighlightTargeter : uint8_t { Unspecified, Spell, Troop };
  void SetTargetedFromUI(HighlightMode mode, HighlightTargeter targeter);
  Event<TileEntity&, HighlightMode, HighlightTargeter> targetedFromUIChanged;

 private:
  struct Locks {
    void Add(const EntityComponent& component);
    void Remove(const EntityComponent& component);
    const EntityComponent* OtherThan(const EntityComponent* component) const {
      for (const EntityComponent* holder : holders) {
        if (holder != component) return holder;
      }
      return nullptr;
    }

    SmallVector<const EntityComponent*, 2> holders;
  };

  void OnHealthChanged(const AttackData* attack, bool setHealth);
  void LetParentModify(AttackData& attack, void (EntityStatus::*modify)(AttackData&));

  float health_ = 0;
  float maxHealth_;
  int32_t targetableRetain_ = 1;
  bool killed_ = false;
  bool leftWorld_ = false;  // effects that end then may change the health: nobody is told
  HighlightMode targetedFromUI_ = HighlightMode::None;
  HighlightTargeter uiTargeter_ = HighlightTargeter::Unspecified;
  Locks busyLocks_;
  Locks userLocks_;
};

}  // namespace vorn
