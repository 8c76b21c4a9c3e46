// Pins an object to another without making it a child: it takes the other's position and rotation
// late in each frame. That ends when either is destroyed or goes back to its pool.
#pragma once

#include "content/pools/pooled_handle.h"

namespace vorn {

class Attachment : public Component {
 public:
  // It is there at once. Without a target it stays where it is from now on.
  static void AttachTo(SceneObject& attachment, SceneObject* target);
  static void AttachTo(SceneObject& attachment, SceneObject& target) {
    AttachTo(attachment, &target);
  }

 private:
  void OnLateFrame() override { Follow(); }
  void Follow();

  PooledHandle follower_;  // its own object, for this use
  PooledHandle trackee_;
};

}  // namespace vorn
