// A line of the account's settings for signing in to one service and out of it. It is hidden where
// the config switches the service off.

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "engine/templates/settings.h"
#include "records/config/game.h"
#include "screens/player/sign_in/vorn_social.h"

namespace vorn {

class AccountSettingsLogin : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("socialNetwork", socialNetwork_);
    settings.Require("loginButton", loginButton_);
    settings.Require("logoutButton", logoutButton_);
    settings.Action("OnLogin", this, &AccountSettingsLogin::OnLogin);
    settings.Action("OnLogout", this, &AccountSettingsLogin::OnLogout);
    settings.Action("OnAchievements", this, &AccountSettingsLogin::OnAchievements);
  }

 private:
  SocialService LoginType() const {
    return socialNetwork_ ? SocialService::Facebook : SocialService::GooglePlay;
  }

  void OnFirstFrame() override {
    const auto& features = Config::Features();
    const auto& allowed =
        socialNetwork_ ? features.socialNetworkLoginAndroid : features.gameServicesLoginAndroid;
    Object().SetActive(Resolve(allowed, false));
    SetupLogin();
  }

  void SetupLogin() {
    const bool signedIn = !VornSocial::GetId(LoginType()).empty();
    loginButton_->SetActive(!signedIn);
    logoutButton_->SetActive(signedIn);
  }

  void OnLogin() {
    Service<VornSocial>().InGameLogin(LoginType(), [row = Handle<AccountSettingsLogin>(this)] {
      if (row) row->SetupLogin();
    });
  }

  void OnLogout() {
    VornSocial::InGameLogout(LoginType());
    SetupLogin();
  }

  void OnAchievements() { Service<VornSocial>().ShowAchievementsUI(); }

  bool socialNetwork_ = false;  // and not the platform's service for games
  Handle<SceneObject> loginButton_, logoutButton_;
};
REGISTER_COMPONENT(AccountSettingsLogin);

}  // namespace vorn
