/*
 * Ties two objects through one component on the follower, which AttachTo reuses, so a second call
 * replaces the target instead of adding another.
 */
#include "view/effects/attachment.h"

namespace vorn {

void Attachment::AttachTo(SceneObject& attachment, SceneObject* target) {
  Attachment& component = attachment.GetOrAdd<Attachment>();
  component.follower_ = &attachment;
  component.trackee_ = target;
  component.Follow();
}

void Attachment::Follow() {
  if (!follower_ || !trackee_) return;
  Object().SetPosition(trackee_->Position());
  Object().SetRotation(trackee_->Rotation());
}

}  // namespace vorn
