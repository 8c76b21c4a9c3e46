// What the player should know before he pays for anything, ui/shop/offers/disclaimer. A script
// opens it when he first comes to what costs money.

#include <string>

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "ui/dialogs/base_dialog.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {

class IAPDisclaimerDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override {
    BaseDialog::Declare(settings);
    settings.Require("messageId", messageId_);  // a text may speak of the store of its platform
    settings.Action("ConfirmClicked", this, &IAPDisclaimerDialog::Close);
  }

  void DialogShown() override {
    BaseDialog::DialogShown();
    if (DialogSymbol* frame = Frame()) frame->SetDesc(Lang::Tran(messageId_));
  }

 private:
  std::string messageId_;
};

REGISTER_COMPONENT(IAPDisclaimerDialog);

}  // namespace vorn
