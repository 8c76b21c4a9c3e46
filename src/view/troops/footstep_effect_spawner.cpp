#include "view/troops/footstep_effect_spawner.h"

#include <algorithm>

namespace vorn {
namespace {

// Heights in the world. They lie apart so that a foot that hovers makes one step, not many.
constexpr float kFloorThreshold = 0.01f;
constexpr float kAirThreshold = 0.05f;

}  // namespace

void FootstepEffectSpawner::AddFoot(SceneObject& foot) {
  const auto isThat = [&](const Foot& known) { return known.node == &foot; };
  if (std::ranges::none_of(feet_, isThat)) feet_.push_back({&foot});
}

void FootstepEffectSpawner::OnLateFrame() {
  for (size_t i = 0; i < feet_.size(); ++i) {
    Foot& foot = feet_[i];
    if (!foot.node) continue;
    const float height = foot.node->Position().y;
    if (height > kAirThreshold) foot.isDown = false;
    if (height < kFloorThreshold && !std::exchange(foot.isDown, true)) stepped.Raise(*foot.node);
  }
}

}  // namespace vorn
