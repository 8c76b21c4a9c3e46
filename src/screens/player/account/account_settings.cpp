// The account's page of the settings: promo codes, the way into another account, and privacy.

#include "config/access/config.h"
#include "engine/templates/settings.h"
#include "screens/player/account/promo_code_entry_dialog.h"
#include "screens/player/account/recovery_code_dialog.h"
#include "ui/links/legal_pages.h"

namespace vorn {

class AccountSettings : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("recoveryCodeBtnHolder", recoveryCodeBtnHolder_);
    settings.Action("EnterPromoCode", this, &AccountSettings::EnterPromoCode);
    settings.Action("EnterRecoveryCode", this, &AccountSettings::EnterRecoveryCode);
    settings.Action("PrivacyClicked", this, &AccountSettings::PrivacyClicked);
  }

 private:
  void OnFirstFrame() override {
    const bool disabled = Config::IsFeatureEnabled(ClientFeatureType::DisableRecoveryCodes);
    recoveryCodeBtnHolder_->SetActive(!disabled);
  }

  void EnterPromoCode() { PromoCodeEntryDialog::Show(); }
  void EnterRecoveryCode() { RecoveryCodeDialog::Show(); }
  void PrivacyClicked() { PrivacyPolicy::Open(); }

  Handle<SceneObject> recoveryCodeBtnHolder_;
};
REGISTER_COMPONENT(AccountSettings);

}  // namespace vorn
