// The bar over a unit or a building. What a hit has taken stays visible for a moment behind it.
#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"
#include "foundation/math/color.h"

namespace vorn {

class Label;
class Renderer;

class HealthBar : public Component {
 public:
  // Of the battle config's template, so far above the parent. Null if that doesn't load.
  static HealthBar* Create(SceneObject& parent, float height);

  void Set(float percent);  // from 0 to 1
  float Percent() const { return percent_; }
  float DamagePercent() const { return damagePercent_; }

  void ToggleShow(bool isShown) { Object().SetActive(isShown); }
  void SetBarsLeft(int32_t bars);  // "x3"; nothing for the last
  void SetEnemy();

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  Handle<Renderer> bar_, damageBar_;  // their objects are scaled along x
  Handle<Label> textBarsLeft_;        // its object is shown while it has a text
  Color enemyColor_ = kWhite;

  float percent_ = 1;
  float damagePercent_ = 1;
  double damagePauseTime_ = 0;  // [s] of game time, until which the damage bar holds still
};

}  // namespace vorn
