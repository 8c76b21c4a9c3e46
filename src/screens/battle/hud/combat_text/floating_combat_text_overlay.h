// One number that rises over a unit or a building that was hit or healed. For a while further hits
// add up in it. It hides itself when it has faded, and can then rise again.
#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"
#include "foundation/math/color.h"
#include "foundation/math/rect.h"

namespace vorn {

class Label;

enum class CombatTextType : uint8_t { Lumarch, Vorthane, Building, EntityHeal };

class FloatingCombatTextOverlay : public Component {
 public:
  static FloatingCombatTextOverlay* Create();  // idle; null without a world view or a template

  bool IsIdle() const { return !rising_; }
  void FloatUp(float damage, CombatTextType type, Vector3 viewPosition);
  bool AddDamage(float damage);  // false once it takes no more
  // Side by side the two would read as one number. False if it isn't in this one's way.
  bool StepOver(const FloatingCombatTextOverlay& other);

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  void ShowTotal();
  void Place();
  Rect RectInOverlay() const;
  Color CombatTextColour(CombatTextType type) const;

  Handle<Label> label_;
  Color lumarchTextColor_, vorthaneTextColor_, buildingTextColor_, entityHealTextColor_;
  float rise_ = 55;     // [units]
  float scaling_ = 40;  // the camera height at which it has its own size
  float healSize_ = 1;  // of a healing, beside a hit

  Vector3 viewPosition_;
  float lift_ = 0;  // [units] above its place
  float size_ = 1;
  bool rising_ = false;
  float totalAmount_ = 0;
  double addUntil_ = 0;  // [s] on the scene's clock
};

}  // namespace vorn
