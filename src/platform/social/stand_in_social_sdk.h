// A stand-in for the social network. Reports become lines of stand_ins/social.jsonl, and each link
// that it was given is reported once. Its account is a name, which it asks for only once.
#pragma once

#include <vector>

#include "platform/social/social_sdk.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInSocialSdk : public SocialSdk, public StandIn {
 public:
  StandInSocialSdk() : StandIn("social.jsonl") {}

  bool IsInitialised() const override { return initialised_; }
  void LogIn(std::function<void()> done) override;
  std::optional<std::string> UserId() const override { return userId_; }
  void ActivateApp() override;
  void LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                   const AnalyticsParameters& parameters) override;
  void LogPurchase(float amount, const std::string& currency,
                   const AnalyticsParameters& parameters) override;
  void GetAppLink(OnLink onLink) override { ReportOnce(appLink, std::move(onLink)); }
  void FetchDeferredAppLink(OnLink onLink) override { ReportOnce(deferredLink, std::move(onLink)); }

  std::string appLink, deferredLink;

  // Its screen. As it stands the player declines, and sees nothing. The names are those to choose
  // from; he may give another one, or none.
  std::function<void(const std::vector<std::string>& names,
                     std::function<void(const std::string& name)> chosen)>
      chooseAccount = [](const auto&, const auto& chosen) { chosen({}); };

 private:
  void Init(std::function<void()> done) override;
  void ReportOnce(std::string& link, OnLink onLink);
  bool SignIn(const std::string& name);  // false for an empty one

  struct Account : StandIn {
    Account() : StandIn("social_account.json") {}
    using StandIn::Load, StandIn::Save, StandIn::TextOf;
  };

  Account account_;
  bool initialised_ = false;
  std::optional<std::string> userId_;
};

}  // namespace vorn
