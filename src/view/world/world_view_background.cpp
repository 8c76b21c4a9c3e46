// How the WorldView takes over the scenery, which came with the scene.

#include <fmt/format.h>

#include "config/entities/factions.h"
#include "content/device/graphics_fidelity_controller.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/drawing/renderers/static_batch.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"

#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "system/profiling/load_time_profiler.h"
#include "view/cameras/iso_camera.h"
#include "view/surroundings/canvas_background_settings.h"
#include "view/surroundings/canvas_hole_poker.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Searches depth first, an object before its children, and returns the first match or null. An
// inactive object is skipped with all that is below it, which is how scenery switched off by
// DestroyBackground is passed over.
SceneObject* FindCanvasTop(const SceneObject::List& objects) {
  for (const auto& object : objects) {
    if (!object->IsActive()) continue;
    if (object->tag == "CanvasTop") return object.get();
    if (SceneObject* below = FindCanvasTop(object->Children())) return below;
  }
  return nullptr;
}

// That faction's ground would hide what lies flat on it.
float GroundOffsetOf(const EntityOwner* defender) {
  return defender && ResolveFaction(defender->Faction()) == Factions::Vorthane ? -0.07f : 0;
}

// A model with "S" if it is part of a static batch, and the number of its vertices.
std::string DescribeComponent(const Component& component) {
  // A batched model whose mesh has 1200 positions gives its class name and \"S 1200\"; one that is
  // neither batched nor has a mesh gives \"- -\". Other components give the class name alone.
  const auto* model = dynamic_cast<const MeshRenderer*>(&component);
  if (!model) return component.ClassName();
  return fmt::format("{} {} {}", component.ClassName(), model->isBatched ? "S" : "-",
                     model->mesh ? std::to_string(model->mesh->positions.size()) : "-");
}

void LogSceneryObject(std::string_view lead, const SceneObject& object) {
  std::vector<std::string> components;
  for (const auto& component : object.Components()) {
    components.push_back(DescribeComponent(*component));
  }
  Logger::LogCh(LogChannels::Asset, lead, object.Path(), object.Position(),
                "r=", EulerAngles(object.Rotation()), "s=", object.LocalScale(),
                fmt::format("{}", fmt::join(components, ",")));
}

// The object itself isn't logged here; ShowWorldViewInfo has done that on its way up.
void LogSceneryBelow(const SceneObject& object) {
  for (const auto& child : object.Children()) {
    LogSceneryObject("Canvas children:", *child);
    LogSceneryBelow(*child);
  }
}

}  // namespace

void WorldView::SetupBackground() {
  const LoadTimeRecord timing("canvas-bg");
  // LeaveWorld keeps the scenery, so an old one can still be held here unless DestroyBackground
  // was called. It is merely reported, and the search below sets the handle anew.
  if (background_) {
    Logger::WarnCh(LogChannels::Asset, "Used to destroy canvasBackgroundObject in this situation",
                   background_->name);
  }
  background_ = FindCanvasTop(Scene::Current().Roots());
  if (!background_) {
    Logger::WarnCh(LogChannels::Asset, "Failed to find CanvasTop object for background");
    // The population goes on without scenery, so later users of background_ have to check it.
    return;
  }
  const GameFeatures& tunables = world_->Tunables();
  if (tunables.Canvas_SetupHolePoker) holePoker = background_->GetInChildren<CanvasHolePoker>();
  if (tunables.Canvas_ReStaticBatchCanvas) BatchStaticModels(*background_);
  PlaceBackground();
  if (auto* fidelity = background_->GetInChildren<GraphicsFidelityController>()) {
    fidelity->UpdateMoodVisuals(*world_);
  }
  if (tunables.Canvas_AddBackgroundSettings) ApplyBackgroundSettings();
}

void WorldView::PlaceBackground() {
  const GameFeatures& tunables = world_->Tunables();
  if (tunables.Canvas_ReparentToBackgroundTransform) {
    // Without a transform from the template the view's own object becomes the parent. Only with
    // one is the local position set to zero, so that the scenery sits exactly on it.
    background_->SetParent(backgroundTransform_ ? backgroundTransform_.Get() : &Object());
    if (backgroundTransform_) background_->SetLocalPosition({});
  }
  if (tunables.Canvas_AddYOffset) {
    // Comes after the change of parent, which may reset the local position. The height is
    // replaced, not added to: (3, 0.5, 4) becomes (3, -0.07, 4) for the faction above and (3, 0,
    // 4) otherwise.
    const Vector3 at = background_->LocalPosition();
    background_->SetLocalPosition({at.x, GroundOffsetOf(world_->DefensiveOwner()), at.z});
  }
}

void WorldView::ApplyBackgroundSettings() {
  backgroundSettings = &background_->GetOrAdd<CanvasBackgroundSettings>();
  // Without a config the component keeps the values it has.
  if (const auto* canvas = world_->Setup().GetCanvasConfig(world_->Settings().env)) {
    backgroundSettings->Setup(*canvas);
  }
  const BoundingBox bounds = backgroundSettings->CameraBounds();
  // Bounds that are empty in either direction, such as 40 by 0, are not passed on to the camera.
  if (bounds.Size().x > 0 && bounds.Size().y > 0) camera->SetHardBounds(bounds);
}

void WorldView::DestroyBackground() {
  // The handle is emptied at once, so a second call does nothing; DestroyCurrent and OnDestroyed
  // both come here.
  if (SceneObject* background = std::exchange(background_, nullptr)) {
    background->SetActive(false);  // or the next world might take it for its own
    background->Destroy();
  }
}

void WorldView::ShowWorldViewInfo() const {
  // Goes up from the background to the root, then down through all its descendants.
  for (const SceneObject* object = background_; object; object = object->Parent()) {
    LogSceneryObject("CanvasBackground object and tree", *object);
  }
  if (background_) LogSceneryBelow(*background_);
}

}  // namespace vorn
