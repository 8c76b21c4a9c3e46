/*
 * Sets where things are drawn, by a queue for renderers or a depth for a slot of models.
 */
#include "view/effects/render_queue.h"

#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/settings.h"

namespace vorn {

// ---- SetRenderQueue ----

REGISTER_COMPONENT(SetRenderQueue);

void SetRenderQueue::OnFirstFrame() {
  const Inactive inactive = includeInactive_ ? Inactive::kInclude : Inactive::kSkip;
  // Runs once, so renderers that are added later keep their own queue.
  for (Renderer* renderer : Object().GetAllInChildren<Renderer>(inactive)) {
    renderer->queue = renderQueue_;
  }
}

void SetRenderQueue::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("renderQueue", renderQueue_);
  settings.Add("includeInactive", includeInactive_);
}

// ---- RenderQueueModifier ----

REGISTER_COMPONENT(RenderQueueModifier);

void RenderQueueModifier::OnLateFrame() {
  // Done anew in each late frame, because the target's depth may change. At a depth of 5 the
  // models get 6 or 4.
  if (target) SetDepth(target->Depth() + (type == RenderType::kFront ? 1 : -1));
}

void RenderQueueModifier::Declare(Settings& settings) {
  ModelSlot::Declare(settings);
  settings.Add("target", target);
  settings.Add("type", type);
}

}  // namespace vorn
