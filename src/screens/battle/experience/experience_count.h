// The experience that a troop has earned, counted bit by bit into the levels that it had before.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

class ExperienceCount {
 public:
  ExperienceCount() = default;  // of no troop
  ExperienceCount(const GameData& data, const model::TroopLevelTO& before, int32_t earned);

  bool IsCounting() const { return left_ > 0 && !IsAtTop() && Required() > 0; }
  // Without a next level, or one that takes more than experience.
  bool IsAtTop() const;

  const config::TroopTemplate* Level() const { return level_; }  // null for no troop
  const config::TroopTemplate* Next() const { return next_; }    // may be null
  int32_t Current() const { return current_; }                   // experience within the level
  int32_t Left() const { return left_; }
  int32_t Required() const;  // for the next level

  // Each gives whether it reached a new level below the top. The first grows faster towards each
  // level's end, and by a factor for a player in a hurry.
  bool Advance(float seconds, float speedMultiplier = 1);
  bool JumpToEnd();

 private:
  void StepUp();
  bool Count(int32_t amount);
  void ResetSpeed();

  const GameData* data_ = nullptr;
  const config::TroopTemplate* level_ = nullptr;
  const config::TroopTemplate* next_ = nullptr;
  int32_t current_ = 0, left_ = 0;
  float speed_ = 0, acceleration_ = 0;  // [XP/s], [XP/s²]
};

}  // namespace vorn
