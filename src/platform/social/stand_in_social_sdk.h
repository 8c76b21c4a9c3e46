// A stand-in for the social network. Reports become lines of stand_ins/social.jsonl, and each link
// that it was given is reported once.
#pragma once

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
  std::optional<std::string> account;  // that a sign-in leads to; without one it is declined

 private:
  void Init(std::function<void()> done) override;
  void ReportOnce(std::string& link, OnLink onLink);

  bool initialised_ = false;
  std::optional<std::string> userId_;
};

}  // namespace vorn
