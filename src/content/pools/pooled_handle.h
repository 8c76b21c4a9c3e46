// A handle to an object that may be a pool's copy, or a part of one. It also reads as empty once
// that copy has been given back, so that nobody moves or ends what has gone on to its next user.
#pragma once

#include <cstdint>

#include "content/pools/pool.h"

namespace vorn {

class PooledHandle {
 public:
  PooledHandle() = default;
  PooledHandle(SceneObject* object)
      : object_(object),
        copy_(object ? object->GetInParents<PooledObject>() : nullptr),
        releases_(copy_ ? copy_->Releases() : 0) {}

  SceneObject* Get() const {
    return copy_ && copy_->Releases() != releases_ ? nullptr : object_.Get();
  }
  operator SceneObject*() const { return Get(); }
  // An empty one throws, as any handle does.
  SceneObject* operator->() const { return Get() ? Get() : Handle<SceneObject>().operator->(); }

 private:
  Handle<SceneObject> object_;
  Handle<const PooledObject> copy_;
  uint32_t releases_ = 0;
};

}  // namespace vorn
