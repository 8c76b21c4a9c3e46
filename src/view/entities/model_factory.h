// One pool of instances for each template, filled before a world is shown. The pools never grow:
// beyond them there are loose copies, which end with their release, or nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <unordered_map>

#include "content/pools/pool.h"
#include "view/entities/model.h"

namespace vorn {

inline constexpr int32_t kModelFactoryError = 26;  // in the log

namespace Constants {
inline constexpr Vector3 OFFSCREEN_LOCATION{-9000, 9000, -9000};  // where unused views are parked
}  // namespace Constants

// Equips an instance that a pool has just made. It is active then.
using PrepareInstance = std::function<void(SceneObject&)>;

// `original` is always the root of a template.
class ModelFactory : public Component {
 public:
  // Active. Without a position a pooled one is off the screen and a loose one at the origin. Null
  // when a pool with the policy kReturnNothing has run dry.
  Model* GetModel(const SceneObject& original, std::optional<Vector3> position = {});

  // Over several frames, one template at a time. A smaller pool of that template is destroyed.
  RoutineHandle AllocateModels(const SceneObject& original, int32_t count, Pool::EmptyPolicy policy,
                               PrepareInstance prepare = {});
  bool IsModelAllocated(const SceneObject& original) const { return FindPool(original); }
  int32_t GetCountAllocatedForModel(const SceneObject& original) const;

  // Destroys its pool with every instance, in use or not.
  void Clear(const SceneObject& original);

 private:
  struct PoolOfTemplate {
    Handle<const SceneObject> original;  // another template may come to lie at the same address
    Handle<Pool> pool;
  };

  Pool* FindPool(const SceneObject& original) const;
  FrameRoutine Allocation(Handle<const SceneObject> original, Pool* pool, int32_t count);
  Model& MakeLooseCopy(const SceneObject& original, Vector3 position);

  std::unordered_map<const SceneObject*, PoolOfTemplate> pools_;  // those that are complete
  RoutineHandle allocation_;
};

}  // namespace vorn
