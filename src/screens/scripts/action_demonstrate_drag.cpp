/*
 * Moves a hand from one point to another in an endless loop. Show finds or creates the
 * demonstration and hands it the action, and Demonstrate restarts the Drag routine only if that
 * action is a new one. Drag asks for the positions anew in every frame, so the hand follows a
 * control or a view that moves. Meanwhile the events of the session's context set two flags, from
 * which OnFrame tells whether the demonstration is still wanted.
 */
#include "screens/scripts/action_demonstrate_drag.h"

#include "config/game_data.h"
#include "content/images/auto_release.h"
#include "content/loading/load_into.h"
#include "engine/motion/clip_player.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "records/record.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/dialogs/root_ui.h"
#include "ui/highlights/action_highlight_ui.h"
#include "ui/highlights/highlights_manager.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

struct CurrentDemonstration {
  Handle<ActionDemonstrateDrag> demonstration;
};

ActionHighlightUi* FindElement(const config::UIHighlightDragPoint& point) {
  const HighlightsManager* highlights = HighlightsManager::Find();
  return highlights ? highlights->GetHighlightNamed(point.highlightKey) : nullptr;
}

}  // namespace

ActionDemonstrateDrag* ActionDemonstrateDrag::Show(const config::DemonstrateDragAction& action) {
  Handle<ActionDemonstrateDrag>& current = Service<CurrentDemonstration>().demonstration;
  if (!current) {
    current = RootUI::AddPrefab<ActionDemonstrateDrag>(
        Service<ResourceLoader>().Load<ObjectTemplate>(Data().UIConfig().demonstrateDragPrefab()));
  }
  if (current) current->Demonstrate(action);
  return current;
}

void ActionDemonstrateDrag::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("overlayRoot", overlayRoot_);
  settings.Require("overlaySprite", overlaySprite_);
  settings.Require("clips", clips_);
}

// ---- For how long ----

void ActionDemonstrateDrag::OnFirstFrame() {
  SessionClientContext& context = Session::Instance().Context();
  Listen(context.preEvaluate, [this] {
    // Each evaluation starts by forgetting the last answer. Unless a script with a drag or a call
    // to Demonstrate follows before the next OnFrame, the demonstration ends.
    invalidated_ = true;
    hadDragSinceInvalidate_ = false;
  });
  Listen(context.evaluated, [this](const StoredActions* script) {
    // One script with a drag is enough; a later one without does not undo it.
    hadDragSinceInvalidate_ |= HasAction<config::DemonstrateDragAction>(script);
  });
}

void ActionDemonstrateDrag::OnFrame() {
  if (invalidated_ && !hadDragSinceInvalidate_) Object().Destroy();
}

void ActionDemonstrateDrag::OnDestroyed() {
  // The marker is an object of its own and would otherwise stay behind in the world.
  if (deployTarget_) deployTarget_->Object().Destroy();
}

// ---- The drag ----

void ActionDemonstrateDrag::Demonstrate(const config::DemonstrateDragAction& action) {
  // Must come before the early return: the same action asked for again also keeps the
  // demonstration alive.
  hadDragSinceInvalidate_ |= invalidated_;
  // An equal action lets the hand go on from where it is. A missing start means that no action has
  // been taken yet, so the default one is not compared.
  if (action_.start && veskel::Equal(action_, action)) return;
  StopRoutines();
  action_ = action;
  overlayRoot_->SetActive(action.sprite() != nullptr);
  LoadInto(overlaySprite_.Get(), action.sprite());
  // Only a finish in the world gets a marker. It stays where the finish is found now, while the
  // hand looks it up again in each frame.
  if (action.finish && !veskel::As<config::UIHighlightDragPoint>(action.finish.get())) {
    if (deployTarget_) deployTarget_->Object().Destroy();
    const Vector3 target = GetWorldPosition(action.finish.get());
    deployTarget_ = DeployTroopTargetView::Create(target.x, target.y);
  }
  Start(Drag());
}

FrameRoutine ActionDemonstrateDrag::Drag() {
  constexpr float kSecondsOnTheWay = 2;
  co_await NextFrame();
  SetupDragPoint(action_.start.get());
  SetupDragPoint(action_.finish.get());
  while (true) {
    co_await HoldAt(action_.start, "fadeIn", "hold");
    const double start = SceneClock().Time();
    for (float share = 0; share < 1;) {
      // The share runs from 0 to 1 in two seconds and is eased at both ends: after 0.5 seconds it
      // is 0.25, and the hand has gone 0.0625 * 2.5, about 16% of the way. A last share above 1
      // counts as 1, so the hand ends exactly on the finish.
      share = static_cast<float>(SceneClock().Time() - start) / kSecondsOnTheWay;
      const Vector3 from = GetDragPointPosition(action_.start.get());
      const Vector3 to = GetDragPointPosition(action_.finish.get());
      const float eased = share < 1 ? share * share * (3 - 2 * share) : 1;
      Object().SetPosition(from + (to - from) * eased);
      co_await NextFrame();
    }
    co_await HoldAt(action_.finish, "release", "fadeOut");
  }
}

FrameRoutine ActionDemonstrateDrag::HoldAt(const veskel::Box<config::DragPoint>& point,
                                           std::string_view first, std::string_view then) {
  clips_->Play(first);
  clips_->PlayQueued(then);
  // Places the hand and waits a frame at least once, even if no clip plays.
  do {
    Object().SetPosition(GetDragPointPosition(point.get()));
    co_await NextFrame();
  } while (clips_->IsPlaying());
}

// The hand may carry the picture of the control that it starts from.
void ActionDemonstrateDrag::SetupDragPoint(const config::DragPoint* point) {
  const auto* ofUi = veskel::As<config::UIHighlightDragPoint>(point);
  if (!ofUi) return;
  const ActionHighlightUi* element = FindElement(*ofUi);
  if (!element) {
    Logger::WarnCh(LogChannels::Actions, "Couldn't find highlight with key", ofUi->highlightKey);
  }
  const UIScalingSprite* picture =
      element && ofUi->copyScalingSpriteToOverlay
          ? element->Object().GetInChildren<UIScalingSprite>(Inactive::kInclude)
          : nullptr;
  if (picture) {
    overlaySprite_->CopySpriteFrom(*picture);
    const auto* photograph = picture->Object().Get<AutoReleaseTextureSprite>();
    if (photograph) {
      overlaySprite_->Object().GetOrAdd<AutoReleaseTextureSprite>().Set(photograph->Share());
    }
  }
  // If the control is missing, the overlay stays with the sprite that the action gave it; if it is
  // there but has no sprite to copy, nothing is carried.
  overlayRoot_->SetActive(ofUi->copyScalingSpriteToOverlay && (picture || !element));
}

Vector3 ActionDemonstrateDrag::GetWorldPosition(const config::DragPoint* point) {
  if (const auto* tile = veskel::As<config::WorldAbsoluteDragPoint>(point)) {
    // A position names a tile's corner: tile (3, 5) gives the point (3.5, 5.5).
    constexpr float kToMiddle = 0.5f;
    if (!tile->position) return {};
    return {static_cast<float>(tile->position->x) + kToMiddle,
            static_cast<float>(tile->position->y) + kToMiddle, 0};
  }
  const auto* building = veskel::As<config::WorldBuildingDragPoint>(point);
  if (!building || !WorldView::Current() || !WorldView::Current()->World()) return {};
  for (const TileEntity* entity : WorldView::Current()->World()->Entities().All()) {
    // The first match that has not been removed wins, in the order of the world's entities.
    if (!entity->IsRemoved() && entity->Matches(building->selector.get())) {
      return entity->CenterPosition();
    }
  }
  return {};
}

Vector3 ActionDemonstrateDrag::GetDragPointPosition(const config::DragPoint* point) const {
  if (const auto* ofUi = veskel::As<config::UIHighlightDragPoint>(point)) {
    const ActionHighlightUi* element = FindElement(*ofUi);
    return element ? element->GetWorldPosition() : Vector3();
  }
  if (!point) return {};
  // The hand lives in the interface, so a point in the simulation is first taken to the view and
  // then to the space of this object.
  return TileViewUtils::UIPositionFromWorldView(TileViewUtils::ModelToView(GetWorldPosition(point)),
                                                Object());
}

REGISTER_COMPONENT(ActionDemonstrateDrag);

}  // namespace vorn
