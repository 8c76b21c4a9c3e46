// Copies of one template, made ahead and used again and again, so that a battle needn't make any.
// They all end with their pool, handed out or not.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/collections/event.h"

namespace vorn {

class ClipPlayer;
class Pool;

// On each copy.
class PooledObject : public Component {
 public:
  // Gives it back, inactive but under the parent that it has. A second call does nothing.
  void Release();
  Event<PooledObject&> released;
  uint32_t Releases() const { return releases_; }  // so far; see pooled_handle.h

  const std::vector<Handle<ClipPlayer>>& Animations() const { return animations_; }  // as made

 private:
  friend Pool;

  Handle<Pool> pool_;
  bool isHandedOut_ = false;
  uint32_t releases_ = 0;
  std::vector<Handle<ClipPlayer>> animations_;
};

class Pool : public Component {
 public:
  enum class EmptyPolicy { kReturnNothing, kGrow };
  static constexpr int32_t kAllocationsPerFrame = 20;

  // `original` is a template's Root() or a live object. Without one the copies are empty objects.
  static Pool& Create(const SceneObject* original, SceneObject* parent);

  // ---- Set before the first allocation ----
  std::function<void(PooledObject&)> constructor;  // equips each new copy, which is active then
  EmptyPolicy emptyPoolPolicy = EmptyPolicy::kReturnNothing;
  int32_t growthAmount = 3;
  bool smoothGrowth = false;  // one copy at once, the others in later frames
  int32_t framesBetweenSmoothAllocations = 5;

  void Allocate(int32_t count);
  RoutineHandle AllocateAsync(int32_t count);  // one at once, then a batch in each frame

  // The copy that has waited longest, inactive; the caller places and activates it. May be null.
  PooledObject* Get();

  bool IsContained(const PooledObject& copy) const { return copy.pool_ == this; }
  int32_t Count() const { return count_; }  // that were asked for
  size_t NumInstancesLeft() const { return availableObjects_.size(); }

 private:
  friend PooledObject;
  friend class PoolTicker;

  void OnCreated() override;
  void OnDestroyed() override;

  FrameRoutine Allocation(int32_t count);
  void MakeCopy();
  void Grow();
  void Tick();

  std::optional<Handle<const SceneObject>> original_;
  std::vector<Handle<PooledObject>> pooledObjects_;
  std::deque<Handle<PooledObject>> availableObjects_;
  int32_t pendingAllocations_ = 0;
  int32_t count_ = 0;
};

}  // namespace vorn
