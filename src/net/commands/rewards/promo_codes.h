// The player redeems a promo code. What it gives comes as notifications.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

using RedeemPromoCodeResult = commands::RespRedeemPromoCode::RedeemPromoCodeResult;

// As the player could type it. Anybody can put anything into a link.
inline constexpr int32_t kMaxPromoCodeLength = 64;  // [UTF-16 units]
bool IsPromoCode(std::string_view text);

namespace RedeemPromoCode {
VornServiceResult Send(OnlineState& online, const std::string& code);
RedeemPromoCodeResult GetResult(const VornServiceResp& resp);  // Unknown without a body
}  // namespace RedeemPromoCode

// For a code that came with a link or an installation: a refusal is logged. `onResult` is called
// only when the server has answered, and while the subscription lasts.
namespace PromoCodes {
Subscription Redeem(OnlineState& online, const std::string& code,
                    std::function<void(RedeemPromoCodeResult)> onResult);
}

}  // namespace vorn
