// The mana that an aimed technique will take: it leaves the bar and circles the point under the
// mouse. There it goes into the technique, or else back to the bar.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/object_template.h"
#include "foundation/math/vector2.h"

namespace vorn {

class BattleManaBar;
class TileEntity;

class DeployManaOverlay : public Component {
 public:
  // It begins at whoever aims. Null for no mana, or if the config names no template.
  static DeployManaOverlay* Create(int32_t mana, const TileEntity& unit, BattleManaBar& manaBar);

  // ---- Each ends it ----
  void Deployed(Vector2 point);  // [tiles]
  void Cancelled() { goal_ = Goal::kBar; }

  void Declare(Settings& settings) override;

 private:
  enum class Goal { kCircle, kTechnique, kBar };

  void OnLateFrame() override;
  void FollowMouse();

  Handle<const ObjectTemplate> particle_;
  float spawnPeriod_ = 0.3f;     // [s] until the last one has left the bar
  float flightSeconds_ = 0.35f;  // of each
  float loopTime_ = 2;           // [s] for a circle
  float radius_ = 56;            // [units]

  Handle<BattleManaBar> manaBar_;
  std::vector<Handle<SceneObject>> particles_;
  Vector3 center_;  // [tiles]
  Goal goal_ = Goal::kCircle;
  float seconds_ = 0;  // in real time, for the aiming slows the battle
  float away_ = 0;     // [s] of the way from the bar
  float width_ = 1;    // of the circle
};

}  // namespace vorn
