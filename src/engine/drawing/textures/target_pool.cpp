/*
 * Lends targets and keeps them for the next borrower, with the shared pointer's count as the only
 * record: above one means lent, one means that only the pool still holds it.
 */
#include "engine/drawing/textures/target_pool.h"

#include "engine/scene/scene.h"

namespace vorn {

TargetPool::TargetPool()
    : onFrame_(Scene::Current().phases.drawing.Subscribe([this] { DropIdle(); })) {}

std::shared_ptr<Texture> TargetPool::Borrow(const TargetFormat& format) {
  for (Kept& kept : kept_) {
    if (kept.target.use_count() > 1 || kept.format != format) continue;
    kept.idleFrames = 0;
    kept.target->filter = TextureFilter::kLinear;
    kept.target->wrap = TextureWrap::kClamp;
    return kept.target;
  }
  kept_.push_back({format, std::make_shared<Texture>(format)});
  return kept_.back().target;
}

void TargetPool::DropIdle() {
  // A target goes in its 31st idle frame in a row; a loan starts the count anew.
  constexpr int kMaxIdleFrames = 30;
  for (Kept& kept : kept_) kept.idleFrames = kept.target.use_count() > 1 ? 0 : kept.idleFrames + 1;
  std::erase_if(kept_, [](const Kept& kept) { return kept.idleFrames > kMaxIdleFrames; });
}

}  // namespace vorn
