// The scene's service that redeems the promo code of a link into the game, such as
// ostvale://open?promoCode=OSTVALE. The server decides, and until it has the device keeps the code.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/collections/event.h"
#include "net/commands/rewards/promo_codes.h"

namespace vorn {

class DeepLinking {
 public:
  // Asks the social network, if it is ready, for the link of this launch and for that of the
  // installation, which it tells only once. Their codes are kept.
  void TakeLinks();
  // Does so, and sends all codes to which the server had no answer yet, also those of links that
  // are told later in this session. `onRefused` is called for each that it doesn't take, unless the
  // player has had it before.
  using OnRefused = std::function<void(RedeemPromoCodeResult)>;
  void Check(const OnRefused& onRefused);

  // What stands before the "?" is a key too, and nothing is decoded. None if a key is there twice.
  using Parameters = std::map<std::string, std::string>;
  static std::optional<Parameters> ParseQueryString(std::string_view url);

 private:
  void Redeem(const std::string& code, const OnRefused& onRefused);

  std::function<void(const std::string& code)> redeem_;  // empty before the session's first check
  Subscription onSessionStopped_;
  std::map<std::string, Subscription> replies_;  // by the code
};

}  // namespace vorn
