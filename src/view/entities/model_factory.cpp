/*
 * Hands out model instances made from templates. AllocateModels starts a routine that fills a pool
 * over several frames and enters it in `pools_` once it is full. GetModel takes from that pool,
 * and without a free instance it makes a loose copy or returns null, as the policy says. On
 * release, Parking moves a pooled instance off the screen and disables its clip players; Unpark
 * undoes this at the next use.
 */
#include "view/entities/model_factory.h"

#include "engine/motion/clip_player.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

void SetAnimationsEnabled(const PooledObject& instance, bool enabled) {
  for (ClipPlayer* player : instance.Animations()) {
    if (player) player->SetEnabled(enabled);
  }
}

// Puts a pooled instance out of the way whenever it is given back.
class Parking : public Component {
  void OnCreated() override {
    Listen(Object().Get<PooledObject>()->released, [](PooledObject& instance) {
      instance.Object().SetPosition(Constants::OFFSCREEN_LOCATION);
      SetAnimationsEnabled(instance, false);
    });
  }
};

// Its last user may have hung it on something of his own, turned it and scaled it.
Model& Unpark(PooledObject& instance, Pool& pool, const SceneObject& original, Vector3 position) {
  SceneObject& object = instance.Object();
  // The parent comes first, since the world position set below must hold under the final parent.
  // Keeping the local pose is enough, as rotation and scale are then taken from the template.
  if (object.Parent() != &pool.Object()) object.SetParent(&pool.Object(), Keep::kLocalPose);
  object.SetLocalRotation(original.LocalRotation());
  object.SetLocalScale(original.LocalScale());
  object.SetPosition(position);
  SetAnimationsEnabled(instance, true);
  object.SetActive(true);
  return *object.Get<Model>();
}

}  // namespace

Model* ModelFactory::GetModel(const SceneObject& original, std::optional<Vector3> position) {
  if (Pool* pool = FindPool(original)) {
    // Get is called only while instances are left, so even a pool with the policy kGrow isn't
    // enlarged here; the overflow becomes loose copies.
    if (PooledObject* instance = pool->NumInstancesLeft() > 0 ? pool->Get() : nullptr) {
      return &Unpark(*instance, *pool, original, position.value_or(Constants::OFFSCREEN_LOCATION));
    }
    if (pool->emptyPoolPolicy != Pool::EmptyPolicy::kGrow) return nullptr;
  }
  return &MakeLooseCopy(original, position.value_or(Vector3()));
}

Model& ModelFactory::MakeLooseCopy(const SceneObject& original, Vector3 position) {
  // The copy becomes a child of the factory, so the world position has to be converted into the
  // factory's space.
  const Vector3 localPosition = Object().WorldToLocal().TransformPoint(position);
  SceneObject& copy = Instantiate(original, &Object(),
                                  [&](SceneObject& made) { made.SetLocalPosition(localPosition); });
  Model& model = copy.Add<Model>();
  copy.SetActive(true);
  return model;
}

RoutineHandle ModelFactory::AllocateModels(const SceneObject& original, int32_t count,
                                           Pool::EmptyPolicy policy, PrepareInstance prepare) {
  if (allocation_.IsRunning()) {
    Logger::Error(kModelFactoryError,
                  "You must wait for AllocateModels to finish before calling it again");
    return {};
  }
  if (count < 1) {
    Logger::Error(kModelFactoryError, "ModelFactory.AllocateModels: Count must be greater than 0");
    return {};
  }
  // A pool that is large enough stays, with its old policy and `prepare`. With 5 allocated, a
  // request for 3 ends here, while one for 8 destroys the pool and builds another.
  if (GetCountAllocatedForModel(original) >= count) return {};

  Clear(original);
  Pool& pool = Pool::Create(&original, &Object());
  pool.emptyPoolPolicy = policy;
  // `prepare` runs last, so it finds Model and Parking already in place.
  pool.constructor = [prepare = std::move(prepare)](PooledObject& instance) {
    instance.Object().Add<Model>();
    instance.Object().Add<Parking>();
    if (prepare) prepare(instance.Object());
  };
  return allocation_ = Start(Allocation(&original, &pool, count));
}

FrameRoutine ModelFactory::Allocation(Handle<const SceneObject> original, Pool* pool,
                                      int32_t count) {
  co_await pool->AllocateAsync(count);
  // Until this line GetModel doesn't see the new pool. If the template has gone in the meantime,
  // the pool is never entered.
  if (original) pools_[original] = {original, pool};
}

Pool* ModelFactory::FindPool(const SceneObject& original) const {
  const auto found = pools_.find(&original);
  // An entry whose template was destroyed counts as absent, even if its address matches.
  return found != pools_.end() && found->second.original ? found->second.pool.Get() : nullptr;
}

int32_t ModelFactory::GetCountAllocatedForModel(const SceneObject& original) const {
  const Pool* pool = FindPool(original);
  return pool ? pool->Count() : 0;
}

void ModelFactory::Clear(const SceneObject& original) {
  if (Pool* pool = FindPool(original)) pool->Object().Destroy();
  pools_.erase(&original);
}

}  // namespace vorn
