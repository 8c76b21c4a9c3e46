// The mark on what the player may aim a technique or a boost at, or is aiming it at. It follows its
// target and ends with it.
#pragma once

#include <cstdint>
#include <string>

#include "content/pools/pooled_handle.h"

namespace vorn {

class TargetedOverlay : public Component {
 public:
  enum class Mode : uint8_t { Targeted, Targetable };

  // `isTroop`: who aims. Null if the battle config has no mark for so many tiles a side.
  static TargetedOverlay* Create(SceneObject& target, Vector3 offset, int32_t tileSize,
                                 bool isTroop, Mode mode);

  void Hide();  // it goes with its out clip, or at once

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;

  // Names of the clips of the ClipPlayer on its object, which may begin with another.
  std::string loopClip_, outClip_;

  PooledHandle target_;
  Vector3 offset_;
  bool hiding_ = false;
};

}  // namespace vorn
