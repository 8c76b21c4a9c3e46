/*
 * Stands several troops on one stage and picks the camera for their number. SetUp switches on as
 * many places as there are slots and leaves only the chosen camera active; ShowTroops does this
 * first and then fills the active places. PutBelow and HandleTap look through the same camera, to
 * line widgets up beneath the places and to find the troop that was touched.
 */
#include "screens/shared/showcase/troop_select_view.h"

#include <algorithm>
#include <limits>

#include "engine/colliders/box_collider.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/touch/touch_router.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void GenericTroopSelectView::Declare(Settings& settings) {
  DialogBackgroundScene::Declare(settings);
  settings.Require("zarniteContainers", zarniteContainers_);
  settings.Require("sceneCameras", sceneCameras_);
  settings.Add("fallbackCamera", fallbackCamera_);
}

std::vector<Handle<Camera>> GenericTroopSelectView::GetCameras() const {
  std::vector<Handle<Camera>> all = sceneCameras_;
  if (fallbackCamera_) all.push_back(fallbackCamera_);
  return all;
}

void GenericTroopSelectView::SetUp(int32_t numSlots) {
  numTroops_ = numSlots;
  for (int32_t i = 0; i < std::ssize(zarniteContainers_); ++i) {
    if (zarniteContainers_[i]) zarniteContainers_[i]->Object().SetActive(i < numSlots);
  }
  const Camera* chosen = GetCamera();
  for (Camera* camera : GetCameras()) {
    if (camera) camera->Object().SetActive(camera == chosen);
  }
}

void GenericTroopSelectView::ShowTroops(const std::vector<const config::TroopTemplate*>& troops) {
  SetUp(static_cast<int32_t>(troops.size()));
  const std::vector<Troop3DContainer*> places = GetActiveTroopContainers();
  // Troops go by the places' order on the stage, not in the list: the first stands at the greatest
  // z. Any beyond the places aren't shown.
  for (size_t i = 0; i < places.size() && i < troops.size(); ++i) {
    places[i]->SetupTroop(troops[i], {.lowDetail = true});
  }
}

Camera* GenericTroopSelectView::GetCamera() {
  if (!selectedCamera_ && !sceneCameras_.empty()) {
    // The choice is kept, so numTroops_ must be set before the first call. Three slots take camera
    // 2; none, or more than there are cameras, take the fallback, or without one the last scene
    // camera.
    const bool hasOwn = numTroops_ >= 1 && numTroops_ <= std::ssize(sceneCameras_);
    selectedCamera_ = hasOwn ? sceneCameras_[numTroops_ - 1] : GetCameras().back();
  }
  return selectedCamera_;
}

void GenericTroopSelectView::PutBelow(
    const std::vector<std::pair<SceneObject*, const Troop3DContainer*>>& widgets) {
  const Camera* camera = GetCamera();
  if (!camera) return;
  std::vector<Vector3> points;
  float lowest = std::numeric_limits<float>::max();
  for (const auto& [widget, place] : widgets) {
    const Vector3 pad = place->Object().Position();
    points.push_back(TileViewUtils::UIPositionFromView(camera, pad, *widget));
    lowest = std::min(lowest, points.back().y);
  }
  // A second pass, since the lowest point is known only after all are measured: heights of 40, 35
  // and 38 put every widget at 35.
  for (size_t i = 0; i < widgets.size(); ++i) {
    widgets[i].first->SetPosition({points[i].x, lowest, points[i].z});
  }
}

// The places stand along the world's z, the first where it is greatest.
std::vector<Troop3DContainer*> GenericTroopSelectView::GetActiveTroopContainers() const {
  std::vector<Troop3DContainer*> active;
  for (Troop3DContainer* container : zarniteContainers_) {
    if (container && container->Object().IsActive()) active.push_back(container);
  }
  std::ranges::stable_sort(active, std::ranges::greater(), [](const Troop3DContainer* container) {
    return container->Object().Position().z;
  });
  return active;
}

void GenericTroopSelectView::HandleTap() {
  const RoutedTouch* touch = Service<TouchRouter>().Current();
  const Camera* camera = GetCamera();
  if (!touch || !camera) return;
  const std::optional<RayHit> hit = CastRay(camera->RayThrough(touch->position), camera->layers);
  // The collider may sit deep in the model, so its place is sought among the parents.
  auto* container = hit ? hit->collider->Object().GetInParents<Troop3DContainer>() : nullptr;
  if (container) container->HandleTap();
}

REGISTER_COMPONENT(BattleSetupTroopSelectView);
REGISTER_COMPONENT(TroopSelectView);

}  // namespace vorn
