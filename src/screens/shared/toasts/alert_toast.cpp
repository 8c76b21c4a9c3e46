#include "screens/shared/toasts/alert_toast.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "records/config/ui.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

AlertToast* AlertToast::AddToRootUI(std::string messageText, float seconds) {
  if (auto* last = RootUI::Instance().Object().GetInChildren<AlertToast>()) {
    last->Object().SetActive(false);
    last->Object().Destroy();
  }
  auto* toast =
      RootUI::AddPrefab<AlertToast>(Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().alertToast(); }));
  if (!toast) return nullptr;
  Logger::InfoCh(LogChannels::UI, "AlertToast:" + messageText);
  toast->message_->SetText(std::move(messageText));
  toast->KeepOffHud();  // in its first picture, too
  toast->expireTime_ =
      DeviceClock::Now() + std::chrono::round<TimeSpan>(std::chrono::duration<float>(seconds));
  return toast;
}

// It stands at the screen's bottom, unless that would cover a button or a list there; it stays
// above them then. All is covered by a dialog.
void AlertToast::KeepOffHud() {
  constexpr float kStep = 40;  // [units] narrower than any button
  if (heightOfHud_->IsActive() || RootUI::Instance().GetCurrentDialog()) return;
  const UiRoot& root = *UiRoot::Of(Object());
  const Rect rect = WidgetBounds(Object(), root.Object());
  for (float x = rect.x; x < rect.Max().x + kStep; x += kStep) {
    const Vector2 point{std::min(x, rect.Max().x), rect.Center().y};
    if (Service<TouchRouter>().Raycast(root.ToScreen(point, root.Object()))) {
      return heightOfHud_->SetActive(true);
    }
  }
}

void AlertToast::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("message", message_);
  settings.Require("heightOfHud", heightOfHud_);
}

void AlertToast::OnFrame() {
  KeepOffHud();  // the dialog that it was shown over may close
  if (DeviceClock::Now() > expireTime_) Object().Destroy();
}

REGISTER_COMPONENT(AlertToast);

}  // namespace vorn
