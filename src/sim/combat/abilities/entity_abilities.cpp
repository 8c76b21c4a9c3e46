// An entity's ability states and their use. Range and sight: entity_abilities_range.cpp.
#include "sim/combat/abilities/entity_abilities.h"

#include <limits>
#include <utility>

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// An ability that takes no time and has no cooldown follows itself at once, without end.
constexpr int32_t kMaxAutoCastsPerTick = 100;

}  // namespace

// The defensive states are built once, here, while the entity's own states are rebuilt whenever
// its variant or power core changes. Both subscriptions capture this component, and OnRemoved ends
// them.
void EntityAbilities::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  if (const config::TroopTemplate* troop = parent.TemplateAsTroop()) AddDefensiveStates(*troop);
  RefreshAbilities();
  // Projectiles come by the thousand, and have neither variants nor cores.
  if (parent.TemplateAsProjectile()) return;
  onVariantChanged_ = parent.onVariantChanged.Subscribe([this](auto) { RefreshAbilities(); });
  onPowerCoreChanged_ = parent.onPowerCoreChanged.Subscribe([this] { RefreshAbilities(); });
}

// A use under way isn't cancelled. With removed_ set, it can still go on to its effect, but
// onStartCast and casted are no longer raised.
void EntityAbilities::OnRemoved() {
  onVariantChanged_.Reset();
  onPowerCoreChanged_.Reset();
  removed_ = true;
}

// ---- Its abilities and their states ----

void EntityAbilities::AddDefensiveStates(const config::TroopTemplate& troop) {
  const auto add = [&](const Ability* ability) {
    if (ability) defensiveStates_.push_back(&World().New<AbilityState>(*this, *ability));
  };
  if (const config::TroopIdentityTemplate* identity = GetTroopIdentity(&troop)) {
    add(identity->defensiveRangedAbility());
  }
  // Either 0 or 1: whether the identity gave a ranged ability. If the count is still the same
  // after the loop, no ability against troops was found and the fallback is added, even beside a
  // ranged one.
  const size_t ranged = defensiveStates_.size();
  if (ranged > 0) rangedDefensiveState_ = defensiveStates_[0];
  for (const Ability* ability : GetAbilitiesVsEnemyTroops(&troop)) add(ability);
  if (defensiveStates_.size() == ranged) {
    add(World().Data().WorldConfig().fallbackDefensiveTroopAbility());
  }
}

void EntityAbilities::RefreshAbilities() {
  ClearAbilityStates();
  for (const Ability* ability : Entity().GetAbilities()) {
    if (!ability) continue;
    AddAbilityState(*ability);
    // The first ability is primary until a tagged one turns up, and a later tagged one replaces an
    // earlier one. Of A, B (tagged) and C (tagged), C ends up primary.
    if (!primaryAbility_ || Contains(ability->tags, config::AbilityTag::Primary)) {
      primaryAbility_ = ability;
    }
  }
}

void EntityAbilities::OverridePrimaryAbility(const Ability& ability) {
  // Looked up first, because ClearAbilityStates empties the list and forgets the primary ability.
  // The pointer is still good afterwards, since the list doesn't own the states.
  const AbilityState* former = FindAbilityState(primaryAbility_);
  CancelCurrent();
  ClearAbilityStates();
  AbilityState& state = AddAbilityState(ability);
  primaryAbility_ = &ability;
  if (former) state.TakeOverTimersOf(*former);
}

AbilityState& EntityAbilities::AddAbilityState(const Ability& ability) {
  AbilityState& state = World().New<AbilityState>(*this, ability);
  ownStates_.push_back(&state);
  UpdateTicking();
  abilityStateAdded.Raise(state);
  return state;
}

void EntityAbilities::RemoveAbilityState(AbilityState& state) {
  // States that have already left the list, or were never in it, are passed over, so
  // abilityStateRemoved isn't raised twice for one removal.
  if (!Contains(ownStates_, &state)) return;
  abilityStateRemoved.Raise(state);
  RemoveFirst(ownStates_, &state);
  UpdateTicking();
}

void EntityAbilities::ClearAbilityStates() {
  // A use under way outlives its place in the list. Tick goes on driving it through
  // dismissedState_ until it is no longer the active one.
  if (Contains(ownStates_, activeState_)) dismissedState_ = activeState_;
  for (AbilityState* state : ownStates_) abilityStateRemoved.Raise(*state);
  ownStates_.clear();
  primaryAbility_ = nullptr;
  UpdateTicking();
}

void EntityAbilities::UpdateTicking() {
  // Defensive states alone don't keep the component ticking; only own states or a dismissed one
  // do.
  SetTicking(HasAbilities() || dismissedState_);
}

AbilityState* EntityAbilities::FindAbilityState(const Ability* ability) const {
  for (AbilityState* state : ownStates_) {
    // Templates are compared by address, so null finds nothing.
    if (&state->Ability() == ability) return state;
  }
  return nullptr;
}

const config::AbilityTemplate* EntityAbilities::GetBestAbilityToUseRightNow() const {
  const Ability* best = primaryAbility_;
  float soonest = std::numeric_limits<float>::max();
  for (const AbilityState* state : ownStates_) {
    // A primary ability with at most 0.01 s left wins at once, even over one listed earlier with 0
    // s left. Otherwise the shortest cooldown wins, and the earlier state on a tie: with the
    // primary at 3 s and others at 1 s and 0.5 s, the last is chosen.
    if (&state->Ability() == primaryAbility_ && state->CooldownLeft() <= 0.01f) {
      return primaryAbility_;
    }
    if (state->CooldownLeft() < soonest) {
      soonest = state->CooldownLeft();
      best = &state->Ability();
    }
  }
  return best;
}

bool EntityAbilities::CurrentAbilityIgnorePreference() const {
  return activeState_ && activeState_->Ability().ignorePreferenceOverride;
}

bool EntityAbilities::ReevaluateTarget(const Ability* ability) {
  using enum config::PostCastRetargetStrategy;
  if (!ability) return false;
  const Ability* next = ability;
  // There are three outcomes: search again for the best ability, search again for the same one (if
  // it prefers that or has a move before or after), or leave the target alone and return false.
  // DropActiveStateIfPointless cancels the use on false.
  if (ability->reevaluateTarget || ability->postCastRetarget == RetargetDefaultAbilities) {
    next = GetBestAbilityToUseRightNow();
  } else if (ability->postCastRetarget != RetargetPreferSameAbility && !ability->beforeMovement &&
             !ability->afterMovement) {
    return false;
  }
  if (Navigation()) Navigation()->FindAndSetTargetNav(next, next != ability);
  return true;
}

// ---- The tick ----

void EntityAbilities::Tick(float deltaTime) {
  // The budget is shared by all automatic casts of this tick, including those that
  // OnPostCastFinished starts while the states are ticking.
  autoCastsThisTick_ = 0;
  if (dismissedState_) TickDismissedState(deltaTime);
  if (!HasAbilities()) return;

  const bool busy = Status().BusyFor(this);
  if (activeState_) DropActiveStateIfPointless(busy);
  // Comes before the states tick, so a use that begins here already spends this tick's time.
  if (!busy) TryAutoCastAbility(nullptr);
  TickStates(ownStates_, deltaTime);
  TickStates(defensiveStates_, deltaTime);
  if (queuedInstantAbility) CastQueuedAbility();
}

// It is in no list, and would keep the entity busy for good.
void EntityAbilities::TickDismissedState(float deltaTime) {
  // Once the use has ended or another has replaced it, the pointer is dropped and ticking is
  // decided anew.
  if (dismissedState_ == activeState_) {
    dismissedState_->Tick(deltaTime * castSpeedMultiplier);
  } else {
    dismissedState_ = nullptr;
    UpdateTicking();
  }
}

// Nobody waits for the turn of an opponent who is gone.
void EntityAbilities::DropActiveStateIfPointless(bool busy) {
  AbilityState& state = *activeState_;
  // Moves, wind-up and recovery run to their end. The wait for a turn goes on only while nothing
  // else keeps the entity busy and the target can still be targeted. Failing that, a new target is
  // sought, and the use is cancelled only if its ability doesn't ask for one.
  if (state.IsPreCasting() || state.IsPostCasting() || state.Moving()) return;
  if (!busy && state.TargetIsTargetable()) return;
  if (!ReevaluateTarget(&state.Ability())) CancelCurrent();
}

void EntityAbilities::TickStates(const StateList& states, float deltaTime) {
  // The list may shrink during a tick. Going backwards, removing the current state skips no other,
  // and the size check covers larger losses: if the list is emptied at index 2, indices 1 and 0
  // are passed over.
  for (size_t i = states.size(); i-- > 0;) {
    if (i < states.size())
      states[i]->Tick(deltaTime * castSpeedMultiplier);  // a cast may drop some
  }
}

void EntityAbilities::CastQueuedAbility() {
  const Ability& ability = *queuedInstantAbility;
  TileEntity* target = Navigation() ? Navigation()->FindTargetForAbility(&ability) : nullptr;
  if (target) {
    Position().FacePosition(target->CenterPosition());
  } else {
    target = &Entity();
  }
  // This releases whatever use is active, since the queued ability runs as a one-time state of its
  // own.
  CastCustomAbility(ability, CastData::Create(Entity(), target, target->CenterPosition()));
  queuedInstantAbility = nullptr;
}

// ---- Casting by itself ----

void EntityAbilities::TryAutoCastAbility(const AbilityState* previous) {
  if (!canAutoCast || activeState_) return;
  const TileEntity* target = Entity().TargetEntity();
  if (!target || !target->Targetable()) return;

  // The target decides which list is used; the two are never mixed in one choice.
  const StateList& candidates = FightsAsDefender(*target) ? defensiveStates_ : ownStates_;
  for (size_t i = 0; i < candidates.size() && !activeState_; ++i) {
    AbilityState& state = *candidates[i];
    if (!state.CanAutoCast() || !Qualifies(state, *target, &state == previous)) continue;
    // The last is taken whatever it draws, but it draws.
    TileRandom& random = World().Random("EntityAbilities::UseStateIfTargetInRange");
    // An ability that isn't usable draws no random number. With two usable ones at chances 0.3 and
    // 0.5, the first is taken in 30% of cases and the second in the other 70%.
    const bool drawn = state.UsableNow() && random.Chance(state.Ability().chanceToChoose);
    // The last means the last in the list, not the last that qualifies. If that one is out of
    // range and the earlier ones fail their draw, nothing begins until the next attempt.
    if (!drawn && i + 1 < candidates.size()) continue;
    // Reached by the last candidate even while it cools down, so the entity keeps turning to its
    // target; StartUseState then refuses the use.
    Position().FaceToTarget();
    StartUseState(state);
  }
}

bool EntityAbilities::FightsAsDefender(const TileEntity& target) const {
  return Entity().TemplateAsTroop() && target.IsUnit() && &target.Owner() != &Owner() &&
         World().Tunables().Battle_DefendersMelee;
}

bool EntityAbilities::Qualifies(const AbilityState& state, const TileEntity& target,
                                bool usedLast) {
  const Ability& ability = state.Ability();
  // The ability just used may reach further when it follows itself, so a target that has stepped
  // back a little isn't lost. An outer range of 6 with a multiplier of 1.5 gives 9; -1 means no
  // override.
  const float outerRange = usedLast && ability.range ? ability.outerMaxRange * rangeMultiplier : -1;
  return IsTargetInRangeForAbility(&target, &ability, false, outerRange) &&
         CanCastToTarget(&target, &ability) && !Entity().IsEntering();
}

void EntityAbilities::StartUseState(AbilityState& state) {
  TileEntity* target = Entity().TargetEntity();  // an earlier cast may have changed it
  // Checked again because the last candidate arrives here without having passed UsableNow. After
  // 100 starts, further ones are refused until the next tick resets the count.
  if (!state.UsableNow() || !target || autoCastsThisTick_ == kMaxAutoCastsPerTick) return;
  ++autoCastsThisTick_;
  // Only the aimed position moves to halfway, for instance x = 5 between 2 and 8; the cast still
  // names the real target.
  const Vector3 aim = World().IsFeatureEnabled(ClientFeatureType::EnableHalfwayLerp)
                          ? Lerp(CenterPosition(), target->CenterPosition(), 0.5f)
                          : target->CenterPosition();
  StartAbilityMoveState(state, CastData::Create(Entity(), target, aim, targetOffset_));
}

void EntityAbilities::StartAbilityMoveState(AbilityState& state, CastData& castData) {
  if (activeState_) Release(*activeState_);
  // Set before BeginUse, because a use without any duration can finish inside that call, and
  // OnCastFinished and OnPostCastFinished turn away a state that isn't active.
  activeState_ = &state;
  state.BeginUse(castData);
}

// ---- Casting on command ----

void EntityAbilities::CastCustomAbility(const Ability& ability, CastData& castData,
                                        std::function<void()> onComplete,
                                        std::function<void()> onCancelled) {
  AbilityState& state = AddAbilityState(ability);
  // Marks the state for removal from the list when its use ends, be it in OnPostCastFinished or in
  // Release. The callbacks are also in place before the use begins, as it may end at once.
  state.oneTimeCast_ = true;
  state.onComplete_ = std::move(onComplete);
  state.onCancelled_ = std::move(onCancelled);
  StartAbilityMoveState(state, castData);
}

void EntityAbilities::TryCastAbility(const Ability& ability, CastData& castData) {
  AbilityState* state = FindAbilityState(&ability);
  if (!state) return CastCustomAbility(ability, castData);
  // A usable state still cancels a different use that is under way.
  if (state->UsableNow()) StartAbilityMoveState(*state, castData);
}

void EntityAbilities::CastCustomAbilityImmediately(const Ability& ability, CastData& castData) {
  // No state exists to report the start, so it is announced from here; activeState_ and its timers
  // stay untouched.
  OnStartCastAbility(ability, castData);
  World().AbilitiesCaster().Cast(ability, castData);
}

void EntityAbilities::CastProjectileWithinProximityAbility(const Ability& ability,
                                                           CastData& castData) {
  OnStartCastAbility(ability, castData);
  World().AbilitiesCaster().Cast(ability, castData, true);
}

// ---- Cancelling ----

void EntityAbilities::CancelCurrent() {
  if (Casting()) Release(*activeState_);
}

void EntityAbilities::ResetState() {
  if (activeState_) Release(*activeState_);
}

// Every use that ends before its time ends here. Whoever is told may begin the next one.
void EntityAbilities::Release(AbilityState& state) {
  state.Cancel();
  // Whoever hears of the cancellation may already have begun another use. In that case its place
  // as the active state and the busy lock are left alone.
  if (activeState_ == &state) {
    activeState_ = nullptr;
    Status().RemoveBusyLocker(*this);
  }
  if (state.OneTimeCast()) RemoveAbilityState(state);
  onCancelCast.Raise(state.Ability());
}

// ---- What the states and the caster report ----

void EntityAbilities::OnStartCastAbility(const Ability& ability, CastData& castData) {
  if (!removed_) onStartCast.Raise(ability, castData);
}

void EntityAbilities::OnCastedAbility(const Ability& ability, CastData& castData) {
  if (!removed_) casted.Raise(ability, castData);
}

void EntityAbilities::OnCastFinished(AbilityState& state, CastData& castData) {
  // A report from a state that has been replaced is logged and dropped, so its effect doesn't
  // happen.
  if (&state != activeState_) {
    return Logger::Warn("Ability state finished casting where it is not active.");
  }
  World().AbilitiesCaster().Cast(state.Ability(), castData);
}

void EntityAbilities::OnPostCastFinished(AbilityState& state) {
  if (&state != activeState_) {
    return Logger::Warn("Ability state", state.Ability().id,
                        "finished post casting where it is not active.");
  }
  // Cleared first, because TryAutoCastAbility does nothing while a state is active.
  activeState_ = nullptr;
  if (state.OneTimeCast()) RemoveAbilityState(state);
  if (!Status().BusyFor(this)) {
    ReevaluateTarget(&state.Ability());
    // Runs after the new choice of target, so the next use is aimed at that one. Passing the state
    // lets its ability use the outer range.
    TryAutoCastAbility(&state);
  }
  // The place in the sequence of cast times is kept only if the same state is in use again by now;
  // otherwise it starts over.
  if (activeState_ != &state) state.ResetCastIndices();
}

void EntityAbilities::OpposingTurnFinished(const TileEntity& attacker) {
  if (Entity().TargetEntity() != &attacker) return;
  for (AbilityState* state : ownStates_) state->StopWaitingForTurn();
  for (AbilityState* state : defensiveStates_) {
    // The ranged defensive state keeps its wait, whatever the opponent has finished.
    if (state != rangedDefensiveState_) state->StopWaitingForTurn();
  }
}

}  // namespace vorn
