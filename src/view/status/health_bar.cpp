/*
 * Shows health as two bars scaled along x: Set moves the main bar at once, and OnLateFrame lets
 * the damage bar follow after a pause. Both keep damagePercent_ from falling below percent_, and
 * the two being equal means that the damage bar is at rest.
 */
#include "view/status/health_bar.h"

#include <algorithm>
#include <string>

#include "config/access/config.h"
#include "content/loading/load_into.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "records/config/combat.h"

namespace vorn {
namespace {

constexpr float kDamagePauseSeconds = 0.25f;
constexpr float kDamageBarSpeed = 0.5f;  // [bars/s]

}  // namespace

REGISTER_COMPONENT(HealthBar);

HealthBar* HealthBar::Create(SceneObject& parent, float height) {
  return LoadInto<HealthBar>(&parent, Config::WorldConfig().healthBar(), {0, height, 0});
}

void HealthBar::Set(float percent) {
  // A hit while the damage bar is on its way doesn't hold it up.
  if (percent < percent_ && percent_ == damagePercent_) {
    damagePauseTime_ = SceneClock().Time() + kDamagePauseSeconds;
  }
  percent_ = percent;
  // Healing past the damage bar lifts it at once, so it trails losses only.
  damagePercent_ = std::max(damagePercent_, percent);
  bar_->Object().SetLocalScale({percent, 1, 1});
}

void HealthBar::SetBarsLeft(int32_t bars) {
  if (!textBarsLeft_) return;
  // Three bars read "x3"; for one or none the label is hidden.
  textBarsLeft_->SetText(bars > 1 ? "x" + std::to_string(bars) : "");
  textBarsLeft_->Object().SetActive(bars > 1);
}

void HealthBar::SetEnemy() {
  bar_->tint = enemyColor_;
}

void HealthBar::OnLateFrame() {
  // After a drop from 1 to 0.5 the damage bar waits 0.25 s and then takes 1 s to catch up.
  if (SceneClock().Time() > damagePauseTime_) {
    damagePercent_ =
        std::max(percent_, damagePercent_ - kDamageBarSpeed * SceneClock().DeltaTime());
  }
  damageBar_->Object().SetLocalScale({damagePercent_, 1, 1});
}

void HealthBar::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("bar", bar_);
  settings.Require("damageBar", damageBar_);
  settings.Add("textBarsLeft", textBarsLeft_);
  settings.Require("enemyColor", enemyColor_);
}

}  // namespace vorn
