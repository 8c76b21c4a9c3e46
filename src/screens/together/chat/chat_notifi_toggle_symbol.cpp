// The bell of the chat: off, no bubble shows beside the closed bar, and no badge counts.
#include "config/settings/device_settings.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/chat/chats_manager.h"
#include "screens/shared/toasts/alert_toast.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/visibility/boolean_switcher.h"

namespace vorn {

// Holds no state of its own: Toggle writes the setting, and the switch follows the setting's
// changed event, so a change made elsewhere shows here too.
class ChatNotifiToggleSymbol : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("state", state_);
  }

 private:
  void OnFirstFrame() override {
    if (!Session::Find()) return;
    auto& setting = Online().Settings().chatNotificationBubble;
    Listen(setting.changed, [this](bool on) { state_->SetSwitch(on); });
    // Sets the switch to the present value at the start, without waiting for a change.
    state_->SetSwitch(setting.Get());
    if (auto* button = Object().Get<ButtonSymbol>())
      button->AddOnClick(*this, [this] { Toggle(); });
  }

  void Toggle() {
    constexpr float kToastSeconds = 3;
    auto& setting = Online().Settings().chatNotificationBubble;
    setting.Set(!setting.Get());
    // The setting is read again after the change, so the toast speaks of the new state: switching
    // from on to off looks up "chat-bubble-off".
    const std::string said = Lang::Tran(setting.Get() ? "chat-bubble-on" : "chat-bubble-off", "");
    if (!said.empty()) AlertToast::AddToRootUI(said, kToastSeconds);
  }

  Handle<BooleanSwitcher> state_;
};

REGISTER_COMPONENT(ChatNotifiToggleSymbol);

}  // namespace vorn
