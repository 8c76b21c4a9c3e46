/*
 * Ends an instance's use in the way that fits its making; a destroyed one is skipped.
 */
#include "view/entities/model.h"

#include "content/pools/pool.h"

namespace vorn {

void ReleaseOrDestroy(SceneObject& object) {
  if (object.IsDestroyed()) return;
  if (PooledObject* pooled = object.Get<PooledObject>()) return pooled->Release();
  object.SetActive(false);
  object.Destroy();
}

}  // namespace vorn
