// A stand-in for an analytics service. An upload adds its records to stand_ins/analytics.jsonl, one
// on a line. What isn't uploaded at a pause or at the end waits in a file for the next run.
#pragma once

#include "platform/analytics/analytics_sdk.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInAnalyticsSdk : public AnalyticsSdk, public StandIn {
 public:
  StandInAnalyticsSdk() : StandIn("analytics.jsonl") {}

  void Init(const Setup& setup) override;
  bool IsInitialised() const override { return !userId_.empty(); }

  void NamedEvent(const std::string& name, const AnalyticsParameters& parameters) override;
  void Purchase(const std::string& item, const std::string& currencyType, int32_t currencyQuant,
                int32_t itemQuant) override;
  void Iap(int32_t quantity, const std::string& productId, double productPrice,
           const std::string& currency) override;
  void UserUpdate(const AnalyticsParameters& userParams) override;
  void RegistrationIdReceived(const std::string& deviceToken) override;

  void SendQueuedEvents() override;
  void ApplicationPaused() override;
  void ApplicationResumed() override;
  void ApplicationQuit() override;

 private:
  struct Spool : StandIn {
    Spool() : StandIn("analytics_unsent.json") {}
    using StandIn::Load, StandIn::Save;
  };

  void Queue(const std::string& type, nlohmann::json record);
  void SaveQueue();

  std::string userId_;
  std::string queue_;  // lines
  Spool spool_;
  bool spoolHoldsSome_ = false;
};

}  // namespace vorn
