#include "content/pools/pool.h"

#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"

namespace vorn {

// The scene's service that lets the pools grow in turn, one in each frame.
class PoolTicker {
 public:
  void RegisterPool(Pool& pool) { pools_.emplace_back(&pool); }

 private:
  void Tick() {
    if (pools_.empty()) return;
    if (Pool* pool = pools_[currentPoolIndex_]) {
      pool->Tick();
    } else {
      pools_.erase(pools_.begin() + currentPoolIndex_);
    }
    currentPoolIndex_ = pools_.empty() ? 0 : (currentPoolIndex_ + 1) % pools_.size();
  }

  std::vector<Handle<Pool>> pools_;
  size_t currentPoolIndex_ = 0;
  Subscription onFrame_ = Scene::Current().phases.input.Subscribe([this] { Tick(); });
};

void PooledObject::Release() {
  if (!pool_ || !std::exchange(isHandedOut_, false)) return;
  ++releases_;
  Object().SetActive(false);
  if (pool_) pool_->availableObjects_.emplace_back(this);
  released.Raise(*this);
}

Pool& Pool::Create(const SceneObject* original, SceneObject* parent) {
  Pool& pool = SceneObject::Create("pool_" + (original ? original->name : ""), parent).Add<Pool>();
  if (original) pool.original_ = original;
  return pool;
}

void Pool::OnCreated() {
  Service<PoolTicker>().RegisterPool(*this);
}

void Pool::OnDestroyed() {
  for (PooledObject* copy : pooledObjects_) {
    if (copy) copy->Object().Destroy();
  }
}

// ---- Making copies ----

void Pool::Allocate(int32_t count) {
  for (FrameRoutine allocation = Allocation(count); !allocation.Step();) {
  }
}

RoutineHandle Pool::AllocateAsync(int32_t count) {
  return Start(Allocation(count));
}

FrameRoutine Pool::Allocation(int32_t count) {
  count_ += count;
  std::erase_if(pooledObjects_, [](const PooledObject* copy) { return !copy; });
  for (int32_t i = 0; i < count; ++i) {
    if (original_ && !*original_) {
      Logger::WarnCh(LogChannels::Pooling, "The template of", Object().name, "is gone");
      co_return;
    }
    MakeCopy();
    if (i % kAllocationsPerFrame == 0) co_await NextFrame();
  }
}

void Pool::MakeCopy() {
  SceneObject& object =
      original_ ? Instantiate(**original_, &Object()) : SceneObject::Create({}, &Object());
  object.SetActive(true);
  PooledObject& copy = object.Add<PooledObject>();
  copy.pool_ = this;
  const auto animations = object.GetAllInChildren<ClipPlayer>(Inactive::kInclude);
  copy.animations_.assign(animations.begin(), animations.end());
  pooledObjects_.emplace_back(&copy);
  if (constructor) constructor(copy);
  object.SetActive(false);
  availableObjects_.emplace_back(&copy);
}

void Pool::Grow() {
  if (smoothGrowth) pendingAllocations_ = growthAmount - 1;
  Allocate(smoothGrowth ? 1 : growthAmount);
}

void Pool::Tick() {
  if (pendingAllocations_ < 1) return;
  if (SceneClock().FrameNumber() % std::max(1, framesBetweenSmoothAllocations) != 0) return;
  --pendingAllocations_;
  Allocate(1);
}

// ---- Handing them out ----

PooledObject* Pool::Get() {
  constexpr int kAttempts = 11;  // others may have destroyed copies, even each new one
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    if (availableObjects_.empty() && emptyPoolPolicy == EmptyPolicy::kGrow) Grow();
    if (availableObjects_.empty()) break;
    PooledObject* copy = availableObjects_.front();
    availableObjects_.pop_front();
    if (!copy) continue;
    copy->isHandedOut_ = true;
    return copy;
  }
  return nullptr;
}

}  // namespace vorn
