/*
 * Gives all renderers below a slot the one draw order that the slot has among its panel's batches.
 */
#include "engine/widgets/panels/model_slot.h"

#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/settings.h"
#include "engine/widgets/panels/panel.h"

namespace vorn {
namespace {

void PutRenderersInOrder(const SceneObject& object, int32_t order) {
  for (const auto& component : object.Components()) {
    if (auto* renderer = dynamic_cast<Renderer*>(component.get())) {
      renderer->queue = kTransparentQueue;
      renderer->order = order;
    }
  }
  for (const auto& child : object.Children()) {
    // A nested panel or slot is left out with all below it. The slot that starts the walk isn't
    // tested, or nothing would be reached.
    if (!child->Get<Panel>() && !child->Get<ModelSlot>()) PutRenderersInOrder(*child, order);
  }
}

}  // namespace

void ModelSlot::SetDrawOrder(int32_t order) {
  PutRenderersInOrder(Object(), order);
}

REGISTER_ELEMENT(ModelSlot, "models");

}  // namespace vorn
