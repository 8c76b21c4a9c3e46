// The special moves of a troop or combiner. While one runs, a navigation of its own kind takes the
// place of the unit's, and the unit casts nothing by itself.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "foundation/math/vector2.h"
#include "sim/combat/entity_sub_technique.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class TechniqueNavigation;

class EntityTechnique : public EntityComponent {
 public:
  EntityTechnique() { SetTicking(false); }
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  void OnRemoved() override;

  // ---- The current technique: the one that the next start uses ----
  bool SetCurrentTechnique(std::string_view techniqueId);  // false for one that it doesn't have
  bool HasTechnique() const { return current_ != nullptr; }
  const config::TechniqueTemplate* GetTechniqueTemplate() const;
  bool CanAutoCastAsDefensiveOutpost() const;
  int32_t NumTimesTechniqueDone() const;
  // Before the entity is in its world, this counts for all of a troop's techniques.
  void SetNumTimesTechniqueDone(int32_t uses);
  int32_t TechniqueLevel() const { return techniqueLevel_; }
  void SetTechniqueLevel(int32_t level) { techniqueLevel_ = level; }

  // ---- Any of its techniques. An unknown id gives false or 0 ----
  std::vector<std::string_view> GetSubtechniqueIds() const;
  // Here an unknown id stands for the current one.
  bool CanDoTechnique(int32_t manaAvailable, std::string_view techniqueId) const;
  bool HasUsesRemaining(std::string_view techniqueId) const;
  int32_t GetManaCost(std::string_view techniqueId) const;
  float GetCooldownPercent(std::string_view techniqueId) const;

  // ---- Using it ----
  // At that point of the ground. It asks for neither mana nor uses: that is up to the caller. The
  // move begins in the next tick, or after the ability that is cast ahead of it.
  void StartTechnique(float x, float y);
  void EndTechnique();  // nothing unless one is in progress
  void ChangeForm(bool toAlternate);

  bool CastInProgress() const { return castInProgress_; }  // from StartTechnique on
  bool TechniqueIsInProgress() const { return techniqueNavigation_ != nullptr; }  // the move itself
  TechniqueNavigation* GetNavigation() const { return techniqueNavigation_; }
  std::optional<Vector3> GetTechniqueTarget() const;
  const Vector3& StartingPosition() const { return startingPosition_; }  // of the last move
  Event<> onStartTechnique;
  Event<> onEndTechnique;

  // They reach the navigation of the move and the one that waits for its end.
  void ApplySpeedEffect(const config::SpeedEffect* effect);
  void RemoveSpeedEffect(const config::SpeedEffect* effect);

 private:
  void AddTroopTechniques(const config::TroopTemplate& troop);
  void AddCombinerTechniques(const config::CombinerLevelTemplate& combiner);
  void AddSubTechnique(const config::TechniqueTemplate& technique, int32_t timesDone);
  const EntitySubTechnique* FindSubTechnique(std::string_view techniqueId) const;
  void StartCombinerCooldowns();
  bool TryPreCast();
  void QueueTechnique();
  void DoStartTechnique();
  void RestoreNavigation();
  TileEntity* TargetToKeep() const;
  void TurnToFaceTarget();
  void FollowMovingTarget();
  bool HasAnythingToTick() const;

  std::vector<EntitySubTechnique> subTechniques_;  // fixed once the entity is in its world
  EntitySubTechnique* current_ = nullptr;
  int32_t initialTimesTechniqueDone_ = 0;
  int32_t techniqueLevel_ = 0;

  bool castInProgress_ = false;
  bool techniqueIsQueued_ = false;
  Vector2 chosenPoint_;
  Vector3 startingPosition_;
  std::optional<Vector3> previousTechniqueTarget_;
  TechniqueNavigation* techniqueNavigation_ = nullptr;
  // Put aside for as long as the move lasts.
  EntityNavigation* prevNavigation_ = nullptr;
  bool couldAutoCast_ = false;
};

}  // namespace vorn
