/*
 * Takes one ability of an entity through a use: an optional move, the cast time, the cast itself,
 * the time after it, another optional move and the end. BeginUse starts it and Tick counts down
 * the phase at hand; a phase without duration calls the next directly, so one call may run through
 * several. The two cast indices outlast a use and carry a sequence across uses, with the cooldown
 * due at its end. Listeners and the owner are told at each step, and Cancel breaks off without
 * passing through EndUse.
 */
#include "sim/combat/abilities/ability_state.h"

#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// Steps through the list and wraps only at the next call: for {0.3, 0.5} it returns 0.3, 0.5, 0.3,
// and after the second the index rests at 2. An empty list leaves the index alone.
float TakeInTurn(const std::vector<float>& times, size_t& index, float otherwise) {
  if (times.empty()) return otherwise;
  if (index >= times.size()) index = 0;
  return times[index++];
}

}  // namespace

AbilityState::AbilityState(EntityAbilities& owner, const config::AbilityTemplate& ability)
    : owner_(owner),
      ability_(ability),
      canAutoCast_(!Contains(ability.tags, config::AbilityTag::ManualCast)),
      movement_(owner.Navigation()) {}

// ---- The phases of a use, in their order. Those that take no time follow at once. ----

void AbilityState::BeginUse(CastData& castData) {
  owner_.Status().AddBusyLocker(owner_);
  // Only the address is kept, so the cast data must live as long as the use.
  castData_ = &castData;
  owner_.Entity().navCollide = false;
  Move(MovementType::Before, ability_.beforeMovement && castIndex_ == 0);
}

void AbilityState::StartCast() {
  if (!UsableNow()) return;
  CastData& castData = *castData_;  // the next use may begin before this returns
  finishedPostCast_ = false;
  // Has to be read before TakeInTurn advances the index.
  const bool startsSequence = castIndex_ == 0 || SequenceIsComplete();
  if (castData.target && (startsSequence || !ability_.animatesOncePerSequence)) {
    castData.target->Status().ReactToAttackStart(ability_);
  }
  preCastingLeft_ = TakeInTurn(ability_.castTimes, castIndex_, ability_.castTime);
  // Without a cast time the cast finishes right here, so preCastFinish is raised before
  // castStarted.
  if (!IsPreCasting()) FinishPreCast();
  stateChanged.Raise(*this);
  castStarted.Raise(*this);
  owner_.OnStartCastAbility(ability_, castData);
}

void AbilityState::FinishPreCast() {
  postCastingLeft_ = TakeInTurn(ability_.postCastTimes, postCastIndex_, ability_.postCastTime);
  // The index has already moved on: with three cast times the first two uses leave no cooldown and
  // the third sets it.
  cooldownLeft_ = SequenceIsComplete() ? ability_.cooldown : 0;
  takeTurnsPostCast_ = ability_.takeTurnsTimer;
  owner_.OnCastFinished(*this, *castData_);
  CheckPostCastFinished();
  stateChanged.Raise(*this);
  preCastFinish.Raise(*this);
}

void AbilityState::CheckPostCastFinished() {
  // Called from each tick that isn't spent moving; the flag lets the closing move and EndUse begin
  // only once per cast.
  if (finishedPostCast_ || Casting() || Moving()) return;
  finishedPostCast_ = true;
  // With three times in both lists, only the third use has the closing move.
  Move(MovementType::After, ability_.afterMovement && postCastIndex_ == ability_.castTimes.size());
}

void AbilityState::EndUse() {
  owner_.Entity().navCollide = true;
  owner_.Status().RemoveBusyLocker(owner_);
  postCastFinished.Raise(*this);  // first: its owner drops a state that serves only once
  owner_.OnPostCastFinished(*this);
  if (onComplete_) onComplete_();
  stateChanged.Raise(*this);
}

void AbilityState::Move(MovementType type, bool wanted) {
  movementType_ = type;
  const bool before = type == MovementType::Before;
  const float speed = before ? ability_.beforeSpeedModifier : ability_.afterSpeedModifier;
  const float distance = before ? ability_.beforeMoveToDistance : ability_.afterMoveToDistance;
  // A move that isn't wanted or can't be made counts as finished at once, so the use never waits
  // for it.
  if (wanted && movement_.Start(speed, distance)) {
    movementStarted.Raise(
        *this, before ? ability_.beforeAnimatorParameter : ability_.afterAnimatorParameter);
  } else {
    MovementFinished();
  }
}

void AbilityState::MovementFinished() {
  if (movementType_ == MovementType::Before) {
    StartCast();
  } else {
    EndUse();
  }
}

void AbilityState::Tick(float deltaTime) {
  if (Moving()) {
    movement_.Tick(deltaTime);
    if (!Moving()) MovementFinished();
    // The cooldown stands still during a move.
    return;
  }
  if (IsPreCasting()) {
    preCastingLeft_ -= deltaTime;
    // Time left over isn't carried on: with 0.05 s to go and a tick of 0.1 s, the next phase still
    // gets its full length.
    if (!IsPreCasting()) FinishPreCast();
  } else if (IsPostCasting()) {
    postCastingLeft_ -= deltaTime;
    // Tells the target once, in the tick in which this time runs out; a use without it doesn't
    // come here.
    if (!IsPostCasting() && castData_ && castData_->target) {
      castData_->target->Abilities().OpposingTurnFinished(owner_.Entity());
    }
  } else if (IsTakingTurnsCasting()) {
    takeTurnsPostCast_ -= deltaTime;
  }
  CheckPostCastFinished();
  if (cooldownLeft_ > 0) cooldownLeft_ -= deltaTime;
}

void AbilityState::Cancel() {
  movement_.Stop();
  ResetCastIndices();
  // Keeps the next tick from starting the closing move and EndUse for a cancelled use.
  finishedPostCast_ = true;
  // Comes after ResetCastIndices, which may start the cooldown: a cancelled ability is left with
  // none.
  preCastingLeft_ = postCastingLeft_ = takeTurnsPostCast_ = cooldownLeft_ = -1;
  owner_.Entity().navCollide = true;
  stateChanged.Raise(*this);
  if (onCancelled_) onCancelled_();
  castCancelled.Raise(*this);
}

// The cast time, the place in the sequence and any move are not taken over.
void AbilityState::TakeOverTimersOf(const AbilityState& other) {
  cooldownLeft_ = other.cooldownLeft_;
  postCastingLeft_ = other.postCastingLeft_;
  takeTurnsPostCast_ = other.takeTurnsPostCast_;
}

bool AbilityState::TargetIsTargetable() const {
  const TileEntity* target = castData_->target;
  // A caster may aim at itself even while others can't target it.
  return target && (target == castData_->producer || target->Targetable());
}

// ---- Sequences: with several cast times it is used once for each before it cools down ----

void AbilityState::ResetCastIndices() {
  castIndex_ = postCastIndex_ = 0;
  if (ability_.StartAbilityCooldown) cooldownLeft_ = ability_.cooldown;
}

bool AbilityState::SequenceIsComplete() const {
  // Without a list of cast times this is 0 >= 0, so each use is a complete sequence.
  return castIndex_ >= ability_.castTimes.size();
}

}  // namespace vorn
