/*
 * Replays earned experience over a troop's levels without touching the user's records. The
 * constructor settles the starting level, then Advance counts a portion per call or JumpToEnd
 * counts the rest, both through Count, which stops at each level's end. At the top nothing is left
 * to count.
 */
#include "screens/battle/experience/experience_count.h"

#include <algorithm>
#include <cmath>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "session/client.h"

namespace vorn {

ExperienceCount::ExperienceCount(const GameData& data, const model::TroopLevelTO& before,
                                 int32_t earned)
    : data_(&data), level_(GetTemplate(data, &before)), next_(GetNextLevel(data, level_)) {
  if (!level_ || IsAtTop()) return;
  // Experience can wait for a level that the player had yet to pay.
  current_ = std::max(before.xp, 0);
  while (!IsAtTop() && current_ >= Required()) StepUp();
  if (IsAtTop()) {
    current_ = 0;
    return;
  }
  left_ = std::max(earned, 0);
  ResetSpeed();
}

bool ExperienceCount::IsAtTop() const {
  return !next_ || next_->troopStage || IsTroopAtMaxLevelCap(*data_, *level_);
}

int32_t ExperienceCount::Required() const {
  return next_ ? next_->xpRequired : 0;
}

void ExperienceCount::StepUp() {
  // Required() reads next_, so the price is taken off before the levels move on.
  current_ -= Required();
  level_ = next_;
  next_ = GetNextLevel(*data_, level_);
}

void ExperienceCount::ResetSpeed() {
  const float fillSeconds = std::max(Tunables().XPBar_TimeToFillBar, 0.01f);
  // From rest, a bar with constant acceleration covers a·t²/2 in t seconds. To fill 200 XP in 2 s
  // it takes 2 · 200 / 4 = 100 XP/s². The lower bound on the time keeps the division from zero.
  acceleration_ = 2 * static_cast<float>(Required()) / (fillSeconds * fillSeconds);
  const auto behind = static_cast<float>(current_);
  speed_ = behind > 0 && acceleration_ > 0 ? behind / std::sqrt(2 * behind / acceleration_) : 0;
}

bool ExperienceCount::Advance(float seconds, float speedMultiplier) {
  if (!IsCounting()) return false;
  speed_ = (speed_ + acceleration_ * seconds) * speedMultiplier;
  // At least one point is counted per call, or a short frame at low speed would round to zero and
  // the bar would stand still.
  const bool levelledUp = Count(std::max(RoundToEvenInt(speed_ * seconds), 1));
  if (levelledUp) ResetSpeed();
  return levelledUp;
}

bool ExperienceCount::JumpToEnd() {
  bool levelledUp = false;
  while (IsCounting()) levelledUp |= Count(left_);
  return levelledUp;
}

// What goes beyond this level is left for the next.
bool ExperienceCount::Count(int32_t amount) {
  // At 80 of 100 XP with 50 left, an amount of 50 counts just 20. The level is reached, and 30
  // stay in left_ for the next one.
  const int32_t counted = std::min({amount, left_, Required() - current_});
  current_ += counted;
  left_ -= counted;
  if (current_ < Required()) return false;
  StepUp();
  if (!IsAtTop()) return true;
  // Experience beyond the top is dropped, and reaching it gives false, so callers who care about
  // that step must compare Level().
  current_ = left_ = 0;
  return false;
}

}  // namespace vorn
