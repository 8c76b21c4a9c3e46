// The entry that is inspected, with its call stack, in a drawer over the log; or whatever else a
// plug-in shows there.

#include "devtools/console/log_entry_texts.h"
#include "devtools/console_view/kz_console_ui.h"
#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"

namespace vorn {

class KzConsoleUILogInspector : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("drawer", drawer_);
    settings.Require("plate", plate_);
    settings.Require("window", window_);
    settings.Require("scrollingContent", scrollingContent_);
    settings.Require("messageTextField", messageTextField_);
    settings.Require("callstackTextField", callstackTextField_);
    settings.Action("BackButtonPressed", this, &KzConsoleUILogInspector::BackButtonPressed);
    settings.Action("CopyButtonPressed", this, &KzConsoleUILogInspector::CopyButtonPressed);
  }

 private:
  void OnCreated() override {
    console_ = Object().GetInParents<KzConsole>();
    Listen(console_->focusChanged, [this] { Refresh(); });
  }

  void Refresh() {
    constexpr size_t kLongest = 16382, kMaxLines = 1000;  // of a text on the screen
    const auto& focus = console_->Focus();
    drawer_->SetActive(focus.has_value());
    ClipLog();
    if (!focus) return;
    messageTextField_->SetText(std::string(StartOf(focus->title, kLongest, kMaxLines)));
    messageTextField_->SetColor(Object().GetInParents<KzConsoleUI>()->ColorFor(focus->level));
    callstackTextField_->SetText(focus->body);
    scrollingContent_->SetOffset({});
  }

  // The log keeps its width, and ends softly under the drawer's edge.
  void ClipLog() {
    window_->clipping = drawer_->IsActive() ? Clipping::kSoft : Clipping::kNone;
    if (!window_->Clips()) return window_->SetClipRect({});
    Rect rect = window_->Object().Get<Widget>()->LocalRect();
    rect.width = WidgetBounds(plate_->Object(), window_->Object()).x - rect.x;
    window_->SetClipRect(Inset(rect, {-window_->softness.left, 0, 0, 0}));
  }

  void BackButtonPressed() { console_->SetFocus({}); }
  void CopyButtonPressed() {
    if (const auto& focus = console_->Focus()) Service<Input>().clipboard.write(focus->toCopy);
  }

  Handle<KzConsole> console_;
  Handle<SceneObject> drawer_;
  Handle<Widget> plate_;  // of the drawer
  Handle<Panel> window_;  // through which the log is seen
  Handle<ScrollView> scrollingContent_;
  Handle<Label> messageTextField_, callstackTextField_;
};
REGISTER_COMPONENT(KzConsoleUILogInspector);

}  // namespace vorn
