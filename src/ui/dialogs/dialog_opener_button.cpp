// Opens a dialog that needs no setting up when its object's button, or another, is clicked:
//
//   <use template="ui/parts/icon_button" icon="info">
//     <DialogOpenerButton dialog="ui/player/support/help"/>
//   </use>
#include "engine/templates/settings.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

class DialogOpenerButton : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("dialog", dialog_);
    settings.Add("opener", button_);
  }

  void OnRead(Reading& /*reading*/) override {
    if (auto* own = Object().Get<ButtonSymbol>()) button_ = own;
    if (!button_) throw Mistake("a DialogOpenerButton needs a button");
  }

 private:
  void OnFirstFrame() override {
    button_->AddOnClick(*this, [this] { RootUI::Instance().AddDialog(*dialog_); });
  }

  Handle<const ObjectTemplate> dialog_;
  Handle<ButtonSymbol> button_;
};
REGISTER_COMPONENT(DialogOpenerButton);

}  // namespace vorn
