/*
 * Keeps a piece of the interface over an entity. Track binds it and places it at once; after that
 * late frames move and scale it, and ordinary frames fade it out when the home camera is too high.
 * It destroys its object when the entity is removed or the world ends. The subclass also hides
 * while the base is being edited.
 */
#include "view/anchors/world_tracking_ui.h"

#include "config/access/config.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "records/config/ui.h"
#include "sim/home/canvas_world_setup.h"
#include "sim/home/edit_mode.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

const IsoCamera* CameraOfWorldView() {
  const WorldView* view = WorldView::Current();
  return view ? view->camera.Get() : nullptr;
}

Tween FadeOverlay(Widget& widget, float alpha, float seconds) {
  return TweenTo(widget, &Widget::Alpha, &Widget::SetAlpha, alpha, seconds).With(Ease::kInQuad);
}

}  // namespace

void WorldTrackingUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("offset", offset);
  settings.Add("worldOffset", worldOffset);
  settings.Add("scaling", scaling);
  settings.Add("hideWhenZoomedOut", hideWhenZoomedOut_);
}

void WorldTrackingUI::Track(TileEntity& entity) {
  // The template's wish survives only in a world with the home base's setup; elsewhere CheckAlpha
  // then does nothing.
  hideWhenZoomedOut_ &= dynamic_cast<const CanvasWorldSetup*>(&entity.World().Setup()) != nullptr;
  entity_ = &entity;
  // Hidden at once, so that no subclass gets a frame without its entity.
  onWorldEnding_ = entity.World().ending.Subscribe([this] {
    SetActive(false);
    // This is a plain pointer into the world that is ending. Once it is null, UpdateTrack returns
    // before it reads anything.
    entity_ = nullptr;
    if (!IsDestroyed()) Object().Destroy();
  });
  UpdateTrack();
}

void WorldTrackingUI::SetActive(bool active) {
  if (!IsDestroyed()) Object().SetActive(active);
}

void WorldTrackingUI::UpdateTrack() {
  constexpr float kUsualHeight = 25;
  if (!entity_) return;
  SceneObject& object = Object();
  if (entity_->IsRemoved()) return object.Destroy();
  const IsoCamera* camera = CameraOfWorldView();
  // The height is a divisor below, so it has to be above zero.
  if (!camera || camera->CameraHeight() <= 0) return;

  const float height = camera->CameraHeight();
  // An offset of 2 tiles counts as 1 at a height of 50, which keeps its size on the screen about
  // the same; `worldOffset` is added unchanged.
  const Vector3 point = entity_->ViewPosition() + offset * (kUsualHeight / height) + worldOffset;
  object.SetPosition(TileViewUtils::UIPositionFromWorldView(point, object));
  // With a scaling of 30, a camera at 60 gives half size and one at 15 gives double.
  object.SetLocalScale(Vector3{1, 1, 1} * (scaling > 0 ? scaling / height : 1));
  if (Config::IsFeatureEnabled(ClientFeatureType::HideWorldOverlaysBehindCamera)) {
    SetInViewablePosition(TileViewUtils::ShouldShowPositionOnUI(point));
  }
}

void WorldTrackingUI::CheckAlpha() {
  const IsoCamera* camera = hideWhenZoomedOut_ ? CameraOfWorldView() : nullptr;
  // A running fade is left to finish. If the camera crosses the threshold meanwhile, the first
  // frame after the fade notices it, since `fadedOut_` holds what that fade aimed at.
  if (!camera || fade_.IsRunning()) return;
  const bool tooFar =
      camera->CameraHeight() > Config::UIConfig().buildingOverlayVisibilityThreshold;
  if (tooFar == fadedOut_) return;
  Widget* widget = Object().GetInChildren<Widget>();
  // Leaving before `fadedOut_` changes lets a later frame try again once there is a widget.
  if (!widget) return;
  fadedOut_ = tooFar;
  fade_ = FadeOverlay(*widget, tooFar ? 0 : 1, 0.75f);
}

void WorldTrackingUI::DoFloatUpAnimation(SceneObject& target) {
  // The move is relative, so it rises 80 from wherever it stands. The fade waits 0.75 s and takes
  // 1.25 s, and so ends together with the 2 s rise.
  TweenTo(target, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, {0, 80, 0}, 2)
      .Relative()
      .With(Ease::kOutQuart);
  if (Widget* widget = target.Get<Widget>()) FadeOverlay(*widget, 0, 1.25f).Delayed(0.75f);
}

void WorldCanvasOverlayUI::OnFirstFrame() {
  // The entity is looked up here only, so Track must come before the first frame; otherwise the
  // edit mode is never listened to.
  const TileEntity* entity = TrackingEntity();
  EditMode* editMode = entity ? entity->World().FindComponent<EditMode>() : nullptr;
  if (!editMode) return;
  Listen(editMode->changed, [this](bool editing) { SetActive(!editing); });
  // Editing may have begun before this piece existed, and `changed` would not tell of that.
  SetActive(!editMode->Active());
}

REGISTER_COMPONENT(WorldTrackingUI);
REGISTER_COMPONENT(WorldCanvasOverlayUI);

}  // namespace vorn
