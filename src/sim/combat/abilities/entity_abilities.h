// What an entity can cast. It keeps a state for each ability, picks the one to use on the
// navigation's target, and knows what is in range and in sight. One state is in use at a time, and
// keeps the entity busy meanwhile.
#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "sim/combat/abilities/ability_state.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/target_filter.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

enum class RangeDetails : uint8_t { InRange, TooClose, TooFarAway };

class EntityAbilities : public EntityComponent {
 public:
  using Ability = config::AbilityTemplate;
  using States = std::span<AbilityState* const>;

  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void OnRemoved() override;

  bool canAutoCast = true;
  float castSpeedMultiplier = 1;
  float rangeMultiplier = 1;  // on every maximum range
  int32_t shotsFired = 0;     // projectiles

  // ---- Its abilities ----
  bool HasAbilities() const { return !ownStates_.empty(); }
  const Ability* PrimaryAbility() const { return primaryAbility_; }  // null for none
  // The primary one if it is ready, else the one that will be first. Null for none.
  const Ability* GetBestAbilityToUseRightNow() const;
  // It takes the place of all others, and goes on with the timers of the primary one.
  void OverridePrimaryAbility(const Ability& ability);

  // ---- Their states ----
  States AbilityStates() const { return ownStates_; }  // one-time casts included
  // What a troop uses against enemy units instead: its ranged one first, if it has one.
  States DefensiveTroopAbilityStates() const { return defensiveStates_; }
  bool IsStateRangedDefensiveAbility(const AbilityState* state) const {
    return state && state == rangedDefensiveState_;
  }
  AbilityState* FindAbilityState(const Ability* ability) const;  // null for none
  AbilityState* GetActiveState() const { return activeState_; }  // likewise
  bool Casting() const { return activeState_ && activeState_->Casting(); }
  float CastingLeft() const { return activeState_ ? activeState_->PreCastingLeft() : 0; }
  float PostCastingLeft() const { return activeState_ ? activeState_->PostCastingLeft() : 0; }
  bool CurrentAbilityIgnorePreference() const;

  // ---- Range [tiles], from outline to outline ----
  float GetMaxRange(const config::FloatRange* range) const;  // 0 for none
  float PrimaryRange() const;
  float GetPathfindingRange() const;
  // The default is the answer where there is no range to test. The override is the least that the
  // maximum range counts as. Only the forms with an entity test the line of sight.
  RangeDetails IsTargetInRangeForAbility(const TileEntity* target, const Ability* ability,
                                         RangeDetails byDefault, float overrideMaxRange = -1);
  RangeDetails IsTargetInRangeForAbility(Vector3 position, float radius, const Ability* ability,
                                         RangeDetails byDefault, float overrideMaxRange = -1) const;
  bool IsTargetInRangeForAbility(const TileEntity* target, const Ability* ability, bool byDefault,
                                 float overrideMaxRange = -1);
  bool IsTargetInRangeForAbility(Vector3 position, float radius, const Ability* ability,
                                 bool byDefault, float overrideMaxRange = -1) const;
  bool IsTargetTooClose(const TileEntity* target, const Ability* ability, bool byDefault,
                        float overrideMaxRange = -1);

  // ---- Targets ----
  bool RequiresLineOfSight() const;  // for the best ability
  // `offset` becomes the spot of a building that is in sight when its centre is not.
  bool HasLineOfSight(const TileEntity* target, Vector3& offset) const;
  // For one target; a search makes a TargetFilter instead.
  bool CanCastToTarget(const TileEntity* target, const Ability* ability) const {
    return target && TargetFilter(Entity(), ability).Accepts(*target);
  }
  // Has the navigation choose anew, if the ability asks for that after a cast; gives whether it
  // did.
  bool ReevaluateTarget(const Ability* ability);

  // ---- Casting on command ----
  // One use with all its phases, which cancels the one under way. `onComplete` comes after its
  // recovery; either may be called before this returns.
  void CastCustomAbility(const Ability& ability, CastData& castData,
                         std::function<void()> onComplete = {},
                         std::function<void()> onCancelled = {});
  // The same through the entity's own state for the ability, if it has one: then nothing happens
  // while that is in use or cools down.
  void TryCastAbility(const Ability& ability, CastData& castData);
  // Without a state: it takes no time and interrupts nothing.
  void CastCustomAbilityImmediately(const Ability& ability, CastData& castData);
  void CastProjectileWithinProximityAbility(const Ability& ability, CastData& castData);
  // Cast at the end of the next tick, at the best target or else at the entity itself.
  const Ability* queuedInstantAbility = nullptr;

  void CancelCurrent();  // not during its moves
  void ResetState();     // whatever it is doing

  // ---- Events; a removed entity's casts go untold ----
  Event<const Ability&, CastData&> onStartCast;
  Event<const Ability&, CastData&> casted;
  Event<const Ability&> onCancelCast;
  Event<AbilityState&> abilityStateAdded;
  Event<AbilityState&> abilityStateRemoved;
  void OnCastedAbility(const Ability& ability, CastData& castData);  // called by the caster

 private:
  friend AbilityState;
  using StateList = SmallVector<AbilityState*, 3>;

  void AddDefensiveStates(const config::TroopTemplate& troop);
  void RefreshAbilities();
  AbilityState& AddAbilityState(const Ability& ability);
  void RemoveAbilityState(AbilityState& state);
  void ClearAbilityStates();
  void UpdateTicking();

  void DropActiveStateIfPointless(bool busy);
  void TickStates(const StateList& states, float deltaTime);
  void TickDismissedState(float deltaTime);
  void CastQueuedAbility();
  void TryAutoCastAbility(const AbilityState* previous);
  bool FightsAsDefender(const TileEntity& target) const;
  bool Qualifies(const AbilityState& state, const TileEntity& target, bool usedLast);
  void StartUseState(AbilityState& state);
  void StartAbilityMoveState(AbilityState& state, CastData& castData);
  void Release(AbilityState& state);

  // What the states report.
  void OnStartCastAbility(const Ability& ability, CastData& castData);
  void OnCastFinished(AbilityState& state, CastData& castData);
  void OnPostCastFinished(AbilityState& state);
  void OpposingTurnFinished(const TileEntity& attacker);

  StateList ownStates_;
  StateList defensiveStates_;
  AbilityState* rangedDefensiveState_ = nullptr;
  AbilityState* activeState_ = nullptr;
  AbilityState* dismissedState_ = nullptr;  // was in use when the abilities were exchanged
  const Ability* primaryAbility_ = nullptr;
  Vector3 targetOffset_;  // what the last test for a line of sight found
  int32_t autoCastsThisTick_ = 0;
  bool removed_ = false;
  Subscription onVariantChanged_;
  Subscription onPowerCoreChanged_;
};

}  // namespace vorn
