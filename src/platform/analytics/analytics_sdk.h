// What the game uses of an analytics service. It buffers the records that it is handed, and uploads
// them when it is asked to.
#pragma once

#include <cstdint>
#include <string>

#include "model/context/analytics.h"

namespace vorn {

class AnalyticsSdk {
 public:
  struct Setup {
    int32_t gameId = 0;
    std::string apiKey;  // a secret
    std::string userId;
    std::string appVersion;
  };

  virtual ~AnalyticsSdk() = default;

  // Again for another player. What is buffered stays the former one's.
  virtual void Init(const Setup& setup) = 0;
  virtual bool IsInitialised() const = 0;  // nothing below is called before

  virtual void NamedEvent(const std::string& name, const AnalyticsParameters& parameters) = 0;
  // For one of the game's currencies, and for real money.
  virtual void Purchase(const std::string& item, const std::string& currencyType,
                        int32_t currencyQuant, int32_t itemQuant) = 0;
  virtual void Iap(int32_t quantity, const std::string& productId, double productPrice,
                   const std::string& currency) = 0;
  virtual void UserUpdate(const AnalyticsParameters& userParams) = 0;
  virtual void RegistrationIdReceived(const std::string& deviceToken) = 0;

  virtual void SendQueuedEvents() = 0;
  virtual void ApplicationPaused() = 0;
  virtual void ApplicationResumed() = 0;
  virtual void ApplicationQuit() = 0;
};

}  // namespace vorn
