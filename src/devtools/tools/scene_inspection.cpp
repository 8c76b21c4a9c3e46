/*
 * Logs what the running scene holds and switches parts of it on or off. The functions for the
 * scenery start from the background of the given world view and allow for a world that has none.
 * The changes are made to the live objects themselves; only the hiding of the interface needs a
 * state of its own, which a component on the interface's root keeps between calls.
 */
#include "devtools/tools/scene_inspection.h"

#include <fmt/format.h>

#include <set>
#include <vector>

#include "engine/assets/assets.h"
#include "engine/drawing/materials/material.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/drawing/renderers/static_batch.h"
#include "engine/drawing/textures/texture.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/logging/logger.h"
#include "ui/dialogs/root_ui.h"
#include "view/entities/entity_view.h"

namespace vorn {
namespace {

// Goes depth first and lengthens the pad at each level: a root A is written as "-A" and its child
// B as "- - B". Inactive children are listed too; LogHierarchy() leaves out only inactive roots.
void RecursivePrint(const SceneObject& object, std::string& text, const std::string& leftPad) {
  text += leftPad + object.name + "\n";
  for (const auto& child : object.Children()) RecursivePrint(*child, text, leftPad + " - ");
}

// Gives an empty list if the world has no scenery, so that callers can loop without a test.
// Inactive objects are left out unless asked for.
template <class T>
std::vector<T*> InScenery(const WorldView& view, Inactive inactive = Inactive::kSkip) {
  const SceneObject* scenery = view.Background();
  return scenery ? scenery->GetAllInChildren<T>(inactive) : std::vector<T*>();
}

// Also what is still to come, such as the overlay of the next world.
class HiddenInterface : public Component {
 public:
  void Toggle() {
    isHidden_ = !isHidden_;
    SetAlpha(isHidden_ ? 0 : 1);
  }

 private:
  void OnLateFrame() override {
    // Repeated in each late frame, because a part added after the toggle would otherwise be
    // visible.
    if (isHidden_) SetAlpha(0);
  }

  void SetAlpha(float alpha) {
    // This child holds the developers' tools and keeps its alpha, or there would be no way to
    // bring the interface back from them.
    const SceneObject* tools = Service<TouchRouter>().neverDeaf;
    for (const auto& part : Object().Children()) {
      if (part.get() != tools) part->GetOrAdd<Panel>().SetAlpha(alpha);
    }
  }

  bool isHidden_ = false;
};

}  // namespace

void LogHierarchy() {
  std::string text;
  for (const auto& root : Scene::Current().Roots()) {
    if (root->IsActive()) RecursivePrint(*root, text, "-");
  }
  Logger::Info(text);
}

void LogTextures(const WorldView& view) {
  std::set<const Texture*> seen;
  for (const EntityView* entity : view.EntityViews()) {
    for (const auto* renderer : entity->Object().GetAllInChildren<Renderer>(Inactive::kInclude)) {
      for (size_t slot = 0; slot < renderer->MaterialCount(); ++slot) {
        const Material* material = renderer->SharedMaterial(slot);
        const Texture* texture = material ? material->GetTexture(kMainTexture) : nullptr;
        // Textures are told apart by address, not by name, so two different ones with the same
        // name are both logged. The insertion fails for one already seen.
        if (!texture || !seen.insert(texture).second) continue;
        Logger::Log(fmt::format("{} {}x{}", texture->Name(), texture->Width(), texture->Height()));
      }
    }
  }
  Logger::Log("Textures of entities:", seen.size());
}

void DestroyShadows() {
  for (Renderer* renderer : Scene::Current().FindAll<Renderer>()) renderer->castsShadows = false;
}

void ToggleRocks(const WorldView& view) {
  int32_t count = 0;
  // Inactive objects have to be included, or rocks that were switched off couldn't be found to
  // switch them on again.
  for (const Renderer* renderer : InScenery<Renderer>(view, Inactive::kInclude)) {
    SceneObject& object = renderer->Object();
    // The word may stand anywhere in the name but in lower case: "big_rocks_2" counts, "Rocks"
    // doesn't.
    if (object.name.find("rocks") == std::string::npos) continue;
    object.SetActive(!object.IsActive());
    ++count;
  }
  Logger::Info("Rocks switched:", count);
}

void CheckBatching(const WorldView& view) {
  int32_t batched = 0;
  for (const MeshRenderer* model : InScenery<MeshRenderer>(view)) {
    if (model->isBatched) ++batched;
    // A model without a mesh has nothing to batch and isn't reported.
    if (model->isStatic && model->mesh && !model->isBatched) {
      Logger::Log(model->Object().name + " is marked as static but is not batched!");
    }
  }
  Logger::Info("Models of the scenery that are batched:", batched);
}

void ForceBatching(const WorldView& view) {
  // Without scenery nothing is batched, and the check below then reports 0.
  if (view.Background()) BatchStaticModels(*view.Background());
  CheckBatching(view);
}

void StartCanvasEffect(const WorldView& view, std::string_view effect) {
  SceneObject* scenery = view.Background();
  if (!scenery) return Logger::Warn("The world has no scenery.");
  SceneObject* effects = scenery->FindChild("canvas effects");
  if (!effects) {
    effects =
        &Service<Assets>().Load<ObjectTemplate>("effects/canvas_effects").Instantiate(scenery);
  }
  SceneObject* one = effects->FindChild(effect);
  if (!one) return Logger::Warn("There is no effect", effect);
  one->SetActive(false);  // one that has ended begins again
  one->SetActive(true);
}

void ToggleInterface() {
  // The component is added by the first call and found by the later ones, so it remembers whether
  // the interface is hidden.
  RootUI::Instance().Object().GetOrAdd<HiddenInterface>().Toggle();
}

}  // namespace vorn
