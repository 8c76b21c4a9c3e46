/*
 * Holds the unit and technique being aimed, and keeps the slowed battle, the HUD and the marks in
 * the scene in step with them. SetSelectedUnit is the one place where the pair changes: it clears
 * the old marks, makes the new ones, and switches tempo and HUD. OnLateFrame then moves the marks
 * along with the unit, or ends the aiming when the unit is gone or dead or techniques may no
 * longer be deployed. The questions about taps and targets ask for the valid targets afresh, so
 * they follow the battle as it moves.
 */
#include "screens/battle/hud/techniques/technique_tap_controller.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "session/client.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/effects/material_tinter.h"
#include "view/troops/technique_hud.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

// View positions have their height in y, unlike the battle's, where it is z.
Vector3 GroundBelow(const TileEntity& entity) {
  const Vector3 position = entity.ProjectedViewPosition();
  return {position.x, 0, position.z};
}

}  // namespace

void TechniqueTapController::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("readyMark", readyMark_);
  settings.Add("troopOverlay", troopOverlay_);
  settings.Add("troopRadiusOverlay", troopRadiusOverlay_);
  settings.Add("buildingOverlay", buildingOverlay_);
  settings.Add("availableTint", availableTint_);
  settings.Add("notAvailableTint", notAvailableTint_);
  settings.Add("hideWhileActive", hideWhileActive_);
  settings.Add("showWhileActive", showWhileActive_);
}

void TechniqueTapController::OnCreated() {
  Listen(Service<WorldViewEvents>().leavingWorld,
         [this](WorldView&) { SetSelectedUnit(nullptr, nullptr); });
}

void TechniqueTapController::OnFirstFrame() {
  Service<TechniqueHud>().readyMark = readyMark_;
}

// Tempo, HUD objects and TechniqueHud lie outside this component, so an aim still going on has to
// be undone before it goes.
void TechniqueTapController::OnDestroyed() {
  SetSelectedUnit(nullptr, nullptr);
  Service<TechniqueHud>().readyMark = nullptr;
}

// unit_ and technique_ are either both set or both null, and other methods dereference technique_
// after testing only unit_. Choosing the same pair again ends the aiming; the same unit with
// another technique switches over. With nothing aimed and nothing to aim, it returns early and
// leaves tempo and HUD untouched.
TileEntity* TechniqueTapController::SetSelectedUnit(TileEntity* unit,
                                                    const config::TechniqueTemplate* technique) {
  const bool aims = unit && technique && !IsAiming(unit, technique);
  if (!aims && !unit_) return nullptr;
  // Old marks go even when one aim follows another: ring and range are created only if missing,
  // and the range gets its scale just once, so a kept one would show the former technique's reach.
  RemoveOverlaysFromSelected();
  unit_ = aims ? unit : nullptr;
  technique_ = aims ? technique : nullptr;
  if (aims) RefreshSelectedOverlays();

  Service<TechniqueHud>().hasSelectedUnit = aims;
  SlowTime(aims);
  if (Tunables().TechniqueTap_HideHud) {
    SceneObjectUtils::SetAllActive(!aims, hideWhileActive_);
    SceneObjectUtils::SetAllActive(aims, showWhileActive_);
  }
  return unit_;
}

void TechniqueTapController::SlowTime(bool slow) const {
  WorldView* view = WorldView::Current();
  const float rate = Tunables().TechniqueTap_TickRate;
  // A rate of 1 or more means no slowing, so no multiplier is added or removed.
  if (!view || rate >= 1) return;
  if (slow) {
    view->AddTickRateMultiplier(TickRateModifier::TechniqueTap, rate);
  } else {
    view->RemoveTickRateMultiplier(TickRateModifier::TechniqueTap);
  }
}

void TechniqueTapController::OnLateFrame() {
  if (!unit_) return;
  if (unit_->IsRemoved() || !unit_->Status().Alive() || !unit_->World().MayDeployTechnique()) {
    SetSelectedUnit(nullptr, nullptr);
  } else {
    RefreshSelectedOverlays();
  }
}

// The marks are roots of the scene: the troop's model is pooled, and has a scale of its own.
void TechniqueTapController::RefreshSelectedOverlays() {
  if (!ring_ && troopOverlay_ && Tunables().TechniqueTap_HighlightSelectedTroop) {
    ring_ = &troopOverlay_->Instantiate();
  }
  if (!range_ && troopRadiusOverlay_ && Tunables().TechniqueTap_HighlightSelectedTroopRadius) {
    range_ = &troopRadiusOverlay_->Instantiate();
    // The template has radius 1, so a range of 6 scales x and z to 6 and leaves the height alone.
    range_->SetLocalScale({technique_->techniqueRange, 1, technique_->techniqueRange});
    SetTechniqueDeployableState(GetTechniqueDeployability(unit_, *technique_));
  }
  if (ring_) ring_->SetPosition(GroundBelow(*unit_));
  if (range_) range_->SetPosition(GroundBelow(*unit_));
  if (buildingOverlay_ && Tunables().TechniqueTap_HighlightSelectedTroopTargets) MarkTargets();
}

void TechniqueTapController::MarkTargets() {
  const std::vector<TileEntity*> targets = GetValidTargetsForTroop(*unit_, *technique_);
  // Marks are reused and their number only grows during an aim. If five targets become three, the
  // last two marks are hidden until they are needed again.
  while (targetMarks_.size() < targets.size()) {
    targetMarks_.emplace_back(&buildingOverlay_->Instantiate());
  }
  for (size_t index = 0; index < targetMarks_.size(); ++index) {
    SceneObject& mark = *targetMarks_[index];
    mark.SetActive(index < targets.size());
    if (index < targets.size()) mark.SetPosition(targets[index]->ProjectedViewPosition());
  }
}

const TileEntity* TechniqueTapController::FindTargetByMark(Vector2 pixel) const {
  // [tiles] The arrowhead in world/aiming/target, and what little is between it and the roof.
  constexpr float kBottom = 2.5f, kTop = 4, kRadius = 0.6f;
  const Camera* camera = WorldView::Current() ? WorldView::Current()->EngineCamera() : nullptr;
  if (!unit_ || !camera || !buildingOverlay_) return nullptr;
  const auto onScreen = [camera](Vector3 point) {
    const Vector3 seen = camera->WorldToScreen(point);
    return Vector2{seen.x, seen.y};
  };
  const TileEntity* nearest = nullptr;
  float nearestShare = 1;  // of the radius
  for (const TileEntity* target : GetValidTargetsForTroop(*unit_, *technique_)) {
    const Vector3 foot = target->ProjectedViewPosition();
    const Vector2 bottom = onScreen(foot + kViewUp * kBottom),
                  top = onScreen(foot + kViewUp * kTop);
    // Measured on the screen at the target's foot, so the area that takes a tap grows and shrinks
    // with the camera's zoom.
    const float radius = Distance(onScreen(foot), onScreen(foot + Vector3{kRadius, 0, 0}));
    // The nearest point on the upright line from bottom to top. Taking min and max first keeps the
    // clamp's bounds in order, whichever way y runs on the screen.
    const Vector2 closest{
        bottom.x, std::clamp(pixel.y, std::min(bottom.y, top.y), std::max(bottom.y, top.y))};
    // With a radius of 20 pixels, a tap 15 away has a share of 0.75 and counts, while one 24 away
    // has 1.2 and doesn't. Among several, the smallest share wins.
    const float share = Distance(closest, pixel) / radius;
    if (share >= nearestShare) continue;
    nearestShare = share;
    nearest = target;
  }
  return nearest;
}

void TechniqueTapController::RemoveOverlaysFromSelected() {
  std::vector<Handle<SceneObject>> marks = std::exchange(targetMarks_, {});
  marks.push_back(std::exchange(ring_, {}));
  marks.push_back(std::exchange(range_, {}));
  for (SceneObject* mark : marks) {
    if (mark) mark->Destroy();
  }
}

void TechniqueTapController::SetTechniqueDeployableState(TechniqueDeployabilityState state) {
  if (auto* tinter = range_ ? range_->Get<MaterialTinter>() : nullptr) {
    const bool available = state == TechniqueDeployabilityState::CanDeploy;
    tinter->SetColor(available ? availableTint_ : notAvailableTint_);
  }
}

// With TapAnywhere on, any point is valid, even when no unit is aiming. Otherwise the point is put
// at the target's own height, so only the distance along the ground counts.
bool TechniqueTapController::IsValidTargetAt(Vector2 groundPoint) const {
  if (Tunables().TechniqueTap_TapAnywhere) return true;
  if (!unit_) return false;
  return std::ranges::any_of(GetValidTargetsForTroop(*unit_, *technique_), [&](TileEntity* target) {
    const Vector3& center = target->CenterPosition();
    return Distance(center, {groundPoint.x, groundPoint.y, center.z}) <
           Tunables().TechniqueTap_TargetSelectRadius;
  });
}

REGISTER_COMPONENT(TechniqueTapController);

}  // namespace vorn
