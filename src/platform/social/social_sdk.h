// What the game uses of the social network: its sign-in, its app events, and the links that lead
// into the game. Each callback is called once, on a later frame.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "model/context/analytics.h"

namespace vorn {

class SocialSdk {
 public:
  static SocialSdk* Find();       // null where there is no such service
  static SocialSdk* FindReady();  // null as well until it is initialised

  // With the player's consent: initialises it, once, and records the activation.
  static void EnsureInit();

  virtual ~SocialSdk() = default;

  virtual bool IsInitialised() const = 0;

  // ---- Sign-in ----
  virtual void LogIn(std::function<void()> done) = 0;  // UserId then tells how it went
  virtual std::optional<std::string> UserId() const = 0;

  // ---- Reports ----
  virtual void ActivateApp() = 0;
  virtual void LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                           const AnalyticsParameters& parameters) = 0;
  virtual void LogPurchase(float amount, const std::string& currency,
                           const AnalyticsParameters& parameters) = 0;

  // ---- Links; the address is empty for none ----
  using OnLink = std::function<void(const std::string& url)>;
  virtual void GetAppLink(OnLink onLink) = 0;            // that opened the game
  virtual void FetchDeferredAppLink(OnLink onLink) = 0;  // that led to its installation

 private:
  virtual void Init(std::function<void()> done) = 0;

  bool initBegun_ = false;
};

}  // namespace vorn
