// How an entity moves and what it aims at. An entity has one navigation at a time: an entrance or a
// technique puts its own in place and brings the old one back afterwards. This base walks straight
// lines and chooses the nearest target; it has no Tick, so by itself it stands still.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "foundation/math/quaternion.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

struct AttackData;

// What narrows or shifts a search for a target.
struct TargetSearch {
  float lookAhead = 0;  // [tiles] it measures from so far ahead on its way
  bool deprioritiseSelf = false;
  std::optional<Vector3> focusPosition = {};  // it measures from here instead
  std::span<TileEntity* const> toExclude = {};
  float overrideRangeSq = -1;  // the worst score allowed, when above 0
  bool wallsAreAThreat = false;
};

struct FoundTarget {
  TileEntity* entity = nullptr;
  const config::AbilityTemplate* ability = nullptr;  // with which it was looked for
};

class EntityNavigation : public EntityComponent {
 public:
  void OnRemoved() override;

  // ---- The target ----
  TileEntity* TargetEntity() const { return targetEntity_; }
  bool HasTargetableTarget() const { return targetEntity_ && targetEntity_->Targetable(); }
  // A soft change gives way to a target of high priority that can still be attacked.
  virtual void SetTargetEntity(TileEntity* value, bool soft = false, bool highPriority = false);
  bool IsCurrentTargetHighPriority() const { return highPrioTarget_; }
  const config::AbilityTemplate* TargetingAbility() const { return targetingAbility_; }
  float GetRadiusOfEntityAndTarget() const;
  bool IsEngagedInTroopOnTroop() const;

  // Without an ability: with the best one at the moment.
  virtual FoundTarget FindTarget(const config::AbilityTemplate* preferAbility);
  virtual void FindAndSetTargetNav(const config::AbilityTemplate* preferAbility, bool force);
  virtual TileEntity* FindTargetForAbility(const config::AbilityTemplate* ability,
                                           const TargetSearch& search = {});
  virtual TileEntity* PredictTargetForUi();

  // The tags that it goes for first. An effect may replace those of its ability; null ends that.
  std::span<const std::string> PrimaryPreferences() const;
  const std::vector<std::string>* OverridePreferences() const { return overridePreferences_; }
  void SetOverridePreferences(const std::vector<std::string>* preferences);

  // ---- Travel ----
  virtual bool Travelling() const { return travelling_; }
  virtual void SetTravelling(bool travelling) { travelling_ = travelling; }
  virtual void SetTravelTarget(Vector3 position);
  void StopTravelling();
  virtual bool ReachedTargetPosition() const;
  virtual void ApplyNavigation(float deltaTime);  // one step
  void CheapenWalls() { wallsAreCheaper_ = true; }

  // Where it goes next. Only the navigation itself may write this, at any time; whoever else moves
  // the entity keeps a goal of his own.
  Vector3 targetPosition;
  Vector3 velocity;  // [tiles/tick] the entity's last step

  // ---- Speed [tiles/s] ----
  virtual float WalkSpeed() const;
  float WalkSpeedMultiplier() const { return walkSpeedMultiplier_; }
  void SetWalkSpeedMultiplier(float multiplier) { walkSpeedMultiplier_ = multiplier; }
  void AddToWalkSpeedMultiplier(float amount) { walkSpeedMultiplier_ += amount; }
  Vector3 VelocityAsUnitsPerSecond() const;
  float CalculateSpeedInUnitsPerSecond() const;
  // Each record counts once.
  void ApplySpeedEffect(const config::SpeedEffect* effect);
  void RemoveSpeedEffect(const config::SpeedEffect* effect);

  // ---- What its kinds react to ----
  virtual bool IsTargetable() const { return true; }
  virtual void ResetNavigation() {}
  virtual void NearbyObstacleDestroyed(TileEntity& /*entity*/, float /*distance*/) {}
  virtual void CelebrateEndOfBattle() {}
  virtual void HandleGravity(float /*deltaTime*/) {}  // each tick, even while the entity is paused

  // ---- For views: where it is by now, between two ticks, in the scene's coordinates ----
  Vector3 GetProjectedViewPosition() const;
  Quaternion GetProjectedViewOrientation() const;
  virtual bool ShouldHideOverlay() const { return false; }

 protected:
  virtual void OnPreferenceOverrideChanged() {}
  // From now on until it is removed, attacks on the entity go to OnReceivedAttack.
  void AnnounceWhenAttackedByTroop();
  virtual void OnReceivedAttack(AttackData& /*attack*/) {}
  virtual Vector3 GetProjectedViewPosInternal(float deltaTime) const;
  virtual Quaternion GetProjectedViewOrientationInternal(float deltaTime) const;
  void SetFoundTarget(FoundTarget found);
  Vector3 StepTowardsTargetPosition(float deltaTime) const;  // never beyond it
  bool HasOverridePreferences() const {
    return overridePreferences_ && !overridePreferences_->empty();
  }
  bool WallsAreCheaper() const { return wallsAreCheaper_; }
  void RestoreWallCost() { wallsAreCheaper_ = false; }

 private:
  TileEntity* targetEntity_ = nullptr;
  const config::AbilityTemplate* targetingAbility_ = nullptr;
  const std::vector<std::string>* overridePreferences_ = nullptr;
  bool highPrioTarget_ = false;
  bool travelling_ = false;
  bool wallsAreCheaper_ = false;
  float walkSpeedMultiplier_ = 1;
  SmallVector<const config::SpeedEffect*, 2> appliedSpeedEffects_;
  Subscription onReceivedAttack_;
};

bool AbilityWantsToTargetWalls(const config::AbilityTemplate* ability);
float GetThreatFromTileEntity(const TileEntity& potentialTarget, bool wallsAreAThreat);

}  // namespace vorn
