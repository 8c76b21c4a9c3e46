#include "look/interface.h"

#include <memory>

#include "engine/assets/assets.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/panels/model_slot.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_root.h"
#include "foundation/logging/logger.h"
#include "system/files/packaged_resources.h"
#include "texts.h"

namespace vorn {

bool IsInterface(const SceneObject& object) {
  const MeshRenderer* model = object.GetInChildren<MeshRenderer>();
  return object.GetInChildren<Widget>() && (!model || model->Object().GetInParents<ModelSlot>());
}

void ShowAsInterface(SceneObject& object) {
  const auto texts = std::make_shared<Texts>(
      veskel::FromBytes<langconfig::LangConfig>(PackagedResources().ReadRequired("langconfig")));
  Label::SetTranslator([texts](std::string_view key) { return texts->Find(key); });

  Assets& assets = Service<Assets>();
  assets.Load<ObjectTemplate>("scenes/sample_island").Instantiate();
  SceneObject& root = assets.Load<ObjectTemplate>("ui/root").Instantiate();
  object.SetParent(&root, Keep::kLocalPose);
  object.SetLayerOfSubtree(root.layer);
}

void ReportFlaws() {
  for (const UiRoot* root : Scene::Current().FindAll<UiRoot>()) {
    for (const std::string& flaw : FindFlaws(root->Object())) Logger::Error(0, flaw);
  }
}

}  // namespace vorn
