#include "screens/shared/toasts/alert_toast.h"

#include <chrono>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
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

// A dialog covers the HUD's buttons, and on a wide screen a short message fits between them.
void AlertToast::KeepOffHud() {
  const int32_t room = UiRoot::Of(Object())->Width() - 2 * besideHud_;
  heightOfHud_->SetActive(!RootUI::Instance().GetCurrentDialog() &&
                          Object().Get<Widget>()->Width() > room);
}

void AlertToast::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("message", message_);
  settings.Require("heightOfHud", heightOfHud_);
  settings.Require("besideHud", besideHud_);
}

void AlertToast::OnFrame() {
  KeepOffHud();  // the dialog that it was shown over may close
  if (DeviceClock::Now() > expireTime_) Object().Destroy();
}

REGISTER_COMPONENT(AlertToast);

}  // namespace vorn
