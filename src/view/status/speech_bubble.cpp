/*
 * Puts a unit's line into the shown world's overlay and decides on each frame whether it is seen.
 * Show fills the bubble and starts its count; OnFrame counts down, starts afresh once the line can
 * be read, and destroys the bubble at the end. The two flags hasBegun_ and isCutShort_ are never
 * set back, so a bubble speaks at most once.
 */
#include "view/status/speech_bubble.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "records/config/ui.h"
#include "ui/curtain/transition.h"
#include "view/anchors/transform_tracking_ui.h"
#include "view/world/world_view.h"

namespace vorn {

REGISTER_COMPONENT(SpeechBubble);

SpeechBubble* SpeechBubble::Show(const config::SpeechBubbleTemplate& line, SceneObject& trackee) {
  WorldView* worldView = WorldView::Current();
  if (!worldView) return nullptr;
  auto* bubble = worldView->AddOverlayUiPrefab<SpeechBubble>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().speechBubblePrefab(); }));
  if (!bubble) return nullptr;

  bubble->tracking_ = &bubble->Object().GetOrAdd<TransformTrackingUI>();
  bubble->tracking_->Track(trackee);
  bubble->bodyLabel_->SetKey(line.text);
  bubble->duration_ = line.duration > 0 ? line.duration : Config::UIConfig().speechBubbleDuration;
  bubble->secondsLeft_ = bubble->duration_;
  return bubble;
}

void SpeechBubble::OnFrame() {
  secondsLeft_ -= SceneClock().DeltaTime();
  if (secondsLeft_ <= 0) return Object().Destroy();
  if (!display_ || !tracking_) return;
  const bool isReadable = IsReadable();
  // The wait uses the same count as the speech, which then restarts once. With a duration of 3 s,
  // a line first readable after 2 s ends about 5 s after Show, and one that never is ends after 3
  // s.
  if (isReadable && !std::exchange(hasBegun_, true)) secondsLeft_ = duration_;
  // This latches: a line that was lost from sight stays hidden until its time is up.
  isCutShort_ = isCutShort_ || (hasBegun_ && !isReadable);
  display_->SetActive(hasBegun_ && !isCutShort_ && tracking_->IsInViewablePosition());
}

bool SpeechBubble::IsReadable() const {
  const UiRoot* root = UiRoot::Of(Object());
  if (!root || Transition::Transitioning()) return false;
  const Rect rect = WidgetBounds(*display_, root->Object());
  const Rect screen = root->LocalRect();
  if (!screen.Contains(rect.Min()) || !screen.Contains(rect.Max())) return false;
  // Left end, middle and right end at half height stand for the whole bubble; one covered point
  // makes it unreadable.
  return std::ranges::none_of(std::array{rect.x, rect.Center().x, rect.Max().x}, [&](float x) {
    const Vector2 pixel = root->ToScreen({x, rect.Center().y}, root->Object());
    const SceneObject* hit = Service<TouchRouter>().Raycast(pixel);
    return hit && !hit->IsWithin(*Object().Parent());  // what floats beside it is no HUD
  });
}

void SpeechBubble::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("bodyLabel", bodyLabel_);
  settings.Add("display", display_);
}

}  // namespace vorn
