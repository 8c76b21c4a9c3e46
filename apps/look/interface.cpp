#include "look/interface.h"

#include "config/language/translator.h"
#include "content/language/label_texts.h"
#include "engine/assets/assets.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/panels/model_slot.h"
#include "engine/widgets/ui_root.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

struct DemoTexts {
  Translator translator{
      veskel::FromBytes<langconfig::LangConfig>(PackagedResources().ReadRequired("langconfig"))};
};

}  // namespace

bool IsInterface(const SceneObject& object) {
  const MeshRenderer* model = object.GetInChildren<MeshRenderer>();
  return object.GetInChildren<Widget>() && (!model || model->Object().GetInParents<ModelSlot>());
}

void ShowAsInterface(SceneObject& object) {
  Service<LabelTexts>().Connect(Service<DemoTexts>().translator);

  Assets& assets = Service<Assets>();
  assets.Load<ObjectTemplate>("samples/island").Instantiate();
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
