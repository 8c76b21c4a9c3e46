#include "view/status/speech_bubble.h"

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "records/config/ui.h"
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
  bubble->Object().Destroy(line.duration > 0 ? line.duration
                                             : Config::UIConfig().speechBubbleDuration);
  return bubble;
}

void SpeechBubble::OnFrame() {
  if (display_ && tracking_) display_->SetActive(tracking_->IsInViewablePosition());
}

void SpeechBubble::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("bodyLabel", bodyLabel_);
  settings.Add("display", display_);
}

}  // namespace vorn
