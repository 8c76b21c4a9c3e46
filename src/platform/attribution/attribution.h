// The scene's service that tells the server where the installation came from, and redeems the promo
// code that came with it. Without the player's consent it does nothing.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

class AttributionSdk;

class Attribution {
 public:
  // Reports the conversion and starts the service. Once they are done, later calls do nothing.
  void Init();
  void AcceptedGDPR();  // just now; it includes Init

  // When the home base is shown. What has come before the first call, or while nobody was logged
  // in, waits for it.
  void UpdateAttributionIfAvailable();

  std::optional<std::string> GetDeviceId() const;  // none before Init

 private:
  void Process();

  AttributionSdk* sdk_ = nullptr;  // a service of the scene
  bool haveCheckedAttribution_ = false;
  std::string data_;  // that the server has yet to be told
  std::vector<Subscription> redemptions_;
};

}  // namespace vorn
