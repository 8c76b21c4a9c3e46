// The scene's service that redeems the promo code of a link into the game, such as
// ostvale://open?promoCode=OSTVALE. It stores nothing; the server decides.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

class DeepLinking {
 public:
  // Asks the social network, if it is ready, for the link of this launch and for that of the
  // installation. `onRefused` is called for each code that the server doesn't take.
  void Check(std::function<void()> onRefused);

  // What stands before the "?" is a key too, and nothing is decoded. None if a key is there twice.
  using Parameters = std::map<std::string, std::string>;
  static std::optional<Parameters> ParseQueryString(std::string_view url);

 private:
  void RedeemPromoCode(const std::string& url, std::function<void()> onRefused);

  std::vector<Subscription> redemptions_;
};

}  // namespace vorn
