// The scene's service that redeems the promo code of a link into the game, such as
// ostvale://open?promoCode=OSTVALE. The server decides.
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
  // installation. `onRefused` is called for each code that the server doesn't take, unless the
  // player has had it before. One to which the server had no answer yet is sent once more.
  using OnRefused = std::function<void(RedeemPromoCodeResult)>;
  void Check(const OnRefused& onRefused);

  // What stands before the "?" is a key too, and nothing is decoded. None if a key is there twice.
  using Parameters = std::map<std::string, std::string>;
  static std::optional<Parameters> ParseQueryString(std::string_view url);

 private:
  void TakeLink(const std::string& url, const OnRefused& onRefused);
  void Redeem(const std::string& code, const OnRefused& onRefused);

  std::map<std::string, Subscription> unanswered_;  // by the code
};

}  // namespace vorn
