/*
 * Shows a core's level and experience, and counts up or down to what a fusion would make of them.
 * Level and share are joined in one number, so 3.25 is level 3 with a quarter of the way to 4
 * done, and one tween can run across several levels. Show must come before Preview, because it
 * sets the core that all the sums rest on.
 */
#include "screens/army/power_cores/selector/power_core_level_bar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"
#include "ui/bars/bar_symbol.h"
#include "ui/symbols/max_level_label.h"

namespace vorn {
namespace {

constexpr float kSecondsPerLevel = 0.5f;

}  // namespace

void PowerCoreLevelBar::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("bar", bar_);
  settings.Require("levelLabel", levelLabel_);
  settings.Require("nextLevel", nextLevel_);
  settings.Require("maximum", maximum_);
}

void PowerCoreLevelBar::Show(std::shared_ptr<const PowerCore> core) {
  core_ = std::move(core);
  // A count still running from a preview would overwrite the values set here.
  counting_.Kill();
  nextLevel_->SetMax(core_->MaxLevel());
  const model::PowerCoreLevelTO& record = core_->LevelTO();
  // A core at its maximum has no next level to measure against, so its bar is simply full.
  const float share = core_->IsMaxed() ? 1 : ShareOf(record.powerCoreLevel, record.currentXp);
  SetLevel(static_cast<float>(record.powerCoreLevel) + share);
  // SetLevel shows a maxed core as one level lower with a full bar. With a maximum of 10 it writes
  // 9, and this puts the 10 back.
  levelLabel_->SetLevel(record.powerCoreLevel);
  // SetLevel has just filled the secondary bar, which is meant for previews only.
  bar_->SetSecondaryValue(0);
  bar_->AnimateValue(share, kSecondsPerLevel);
  ShowMaximum(core_->IsMaxed());
}

void PowerCoreLevelBar::Preview(const PowerCore::XPGain& gain) {
  const model::PowerCoreLevelTO& record = core_->LevelTO();
  const bool crossesLevel = gain.newLevel != record.powerCoreLevel;
  // Once a level is crossed, the experience the core has now says nothing about the new level's
  // bar, so the main bar empties.
  bar_->AnimateValue(crossesLevel ? 0 : ShareOf(record.powerCoreLevel, record.currentXp),
                     kSecondsPerLevel);
  const float target = static_cast<float>(gain.newLevel) + ShareOf(gain.newLevel, gain.newXP);
  // From 3.25 to 5.2 the difference is 1.95, which gives 1 + 1 = 2 levels and thus 1 s. The way
  // back gives -1.95, rounded down to -2, so 3 levels and 1.5 s.
  const float levels = std::abs(std::floor(target - level_)) + 1;
  counting_.Kill();
  // The count starts from the level now on show, so a changed pick carries on from there without a
  // jump.
  counting_ = TweenTo(*this, &PowerCoreLevelBar::Level, &PowerCoreLevelBar::SetLevel, target,
                      levels * kSecondsPerLevel);
  counting_.InRealTime();
  ShowMaximum(gain.newLevel == core_->MaxLevel());
}

float PowerCoreLevelBar::ShareOf(int32_t level, int32_t xp) const {
  // The experience needed stands in the record of the level to be reached: 50 at level 3 is
  // measured against level 4, and 50 of 200 gives 0.25. At the maximum the last level's own record
  // is used.
  const int32_t next = std::min(level + 1, core_->MaxLevel());
  const auto* record = Find(core_->Template()->upgradeLevels,
                            [next](const auto& candidate) { return candidate.level == next; });
  if (!record || record->xpRequired <= 0) return 0;
  return static_cast<float>(xp) / static_cast<float>(record->xpRequired);
}

void PowerCoreLevelBar::SetLevel(float level) {
  level_ = level;
  int32_t whole = static_cast<int32_t>(level);
  float share = level - static_cast<float>(whole);
  // At the maximum there is no next level to fill towards. With a maximum of 10, a value of 10 or
  // more is drawn as a full bar from 9 to 10.
  if (whole >= core_->MaxLevel()) {
    whole = core_->MaxLevel() - 1;
    share = 1;
  }
  bar_->SetSecondaryValue(share, 1);
  levelLabel_->SetLevel(whole);
  nextLevel_->SetLevel(whole + 1);
}

void PowerCoreLevelBar::ShowMaximum(bool isReached) {
  maximum_->SetActive(isReached);
  nextLevel_->Object().SetActive(!isReached);
}

REGISTER_COMPONENT(PowerCoreLevelBar);

}  // namespace vorn
