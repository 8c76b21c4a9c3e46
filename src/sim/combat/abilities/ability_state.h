// Where one ability of one entity stands. A use runs through a move, the wind-up, the moment of
// effect, the recovery, the wait for the opponent's turn and another move; any of them may be
// missing. The cooldown starts with the effect. EntityAbilities starts, ticks and cancels it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string_view>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "sim/combat/abilities/ability_movement.h"

namespace vorn {

class EntityAbilities;
struct CastData;

class AbilityState {
 public:
  // Its moves go through the navigation that the entity has at this moment.
  AbilityState(EntityAbilities& owner, const config::AbilityTemplate& ability);

  const config::AbilityTemplate& Ability() const { return ability_; }
  bool CanAutoCast() const { return canAutoCast_; }
  bool OneTimeCast() const { return oneTimeCast_; }

  bool Moving() const { return movement_.Moving(); }
  bool IsPreCasting() const { return preCastingLeft_ > 0; }
  bool IsPostCasting() const { return postCastingLeft_ > 0; }
  bool IsTakingTurnsCasting() const { return takeTurnsPostCast_ > 0; }
  bool Casting() const { return IsPreCasting() || IsPostCasting() || IsTakingTurnsCasting(); }
  bool UsableNow() const { return !Casting() && cooldownLeft_ <= 0 && !Moving(); }

  // [s]; 0 or less when it isn't running.
  float PreCastingLeft() const { return preCastingLeft_; }
  float PostCastingLeft() const { return postCastingLeft_; }
  float CooldownLeft() const { return cooldownLeft_; }

  // ---- For views ----
  Event<AbilityState&, std::string_view> movementStarted;  // with the name of the animation
  Event<AbilityState&> stateChanged;
  Event<AbilityState&> castStarted;
  Event<AbilityState&> castCancelled;
  Event<AbilityState&> preCastFinish;
  Event<AbilityState&> postCastFinished;  // after the last move

 private:
  friend EntityAbilities;
  enum class MovementType : uint8_t { Before, After };

  void BeginUse(CastData& castData);
  void Tick(float deltaTime);
  void Cancel();  // it is ready again at once
  void ResetCastIndices();
  void TakeOverTimersOf(const AbilityState& other);
  void StopWaitingForTurn() { takeTurnsPostCast_ = 0; }
  bool TargetIsTargetable() const;

  void StartCast();
  void FinishPreCast();
  void CheckPostCastFinished();
  void EndUse();
  void Move(MovementType type, bool wanted);
  void MovementFinished();
  bool SequenceIsComplete() const;

  EntityAbilities& owner_;
  const config::AbilityTemplate& ability_;
  float preCastingLeft_ = -1;
  float postCastingLeft_ = -1;
  float takeTurnsPostCast_ = -1;
  float cooldownLeft_ = 0;
  const bool canAutoCast_;
  bool oneTimeCast_ = false;
  bool finishedPostCast_ = true;
  MovementType movementType_ = MovementType::Before;
  AbilityMovement movement_;
  CastData* castData_ = nullptr;  // of the last use
  size_t castIndex_ = 0;          // into the ability's castTimes
  size_t postCastIndex_ = 0;      // into its postCastTimes
  std::function<void()> onComplete_;
  std::function<void()> onCancelled_;
};

}  // namespace vorn
