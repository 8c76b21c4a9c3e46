// One of a unit's techniques: how often it was used, what the next use costs, and its cooldown.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class EntitySubTechnique {
 public:
  explicit EntitySubTechnique(const config::TechniqueTemplate& technique)
      : technique_(&technique) {}

  const config::TechniqueTemplate& GetTechnique() const { return *technique_; }

  int32_t numTimesTechniqueDone = 0;
  void LogTechniqueUse() { ++numTimesTechniqueDone; }
  int32_t GetTechniqueCost() const;  // [mana] it grows with every use
  bool HasUsesRemaining() const;
  bool CanDoTechnique(int32_t manaAvailable) const;

  // A cooldown that has longer to run stays as it is.
  void TrySetCooldown(float seconds);
  void UpdateCooldown(float deltaTime);
  float CooldownLeft() const { return cooldownLeft_; }  // [s]
  float GetCooldownPercent() const;                     // the share that is left, from 1 to 0

 private:
  const config::TechniqueTemplate* technique_;
  float cooldownLeft_ = 0;
  float totalCooldown_ = 0;
};

}  // namespace vorn
