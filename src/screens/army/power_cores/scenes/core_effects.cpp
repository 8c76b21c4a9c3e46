/*
 * Paints the material tinters below an object in a core's colour, and makes copies of effects that
 * are painted so before the caller gets them.
 */
#include "screens/army/power_cores/scenes/core_effects.h"

#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "foundation/text/color_text.h"
#include "records/config/entity.h"
#include "view/effects/material_tinter.h"

namespace vorn {

void TintForCore(const SceneObject& root, const config::PowerCoreTemplate& core) {
  const config::PowerCoreColourTemplate* colours = core.colourTemplate();
  if (!colours) return;
  // Inactive children are included, so that parts switched on later have the colour already.
  for (auto* tinter : root.GetAllInChildren<MaterialTinter>(Inactive::kInclude)) {
    tinter->SetColor(GetColorFromHexString(colours->materialOverallColor));
  }
}

SceneObject* SpawnCoreEffect(const config::MavelAsset* effect,
                             const config::PowerCoreTemplate& core, SceneObject* parent) {
  const auto* original = Service<ResourceLoader>().Load<ObjectTemplate>(effect);
  if (!original) return nullptr;
  SceneObject& copy = original->Instantiate(parent);
  // A copy without a parent keeps the layers of its template.
  if (parent) copy.SetLayerOfSubtree(parent->layer);
  TintForCore(copy, core);
  return &copy;
}

}  // namespace vorn
