/*
 * Checks the form of a promo code, sends it and reads the verdict. Redeem goes through Send, whose
 * handler reports the outcome to analytics, and adds the caller's callback and log entries on
 * failure. A reply without a body counts as a failure.
 */
#include "net/commands/rewards/promo_codes.h"

#include <utility>

#include "foundation/logging/logger.h"
#include "foundation/text/split.h"
#include "foundation/text/utf8.h"
#include "model/context/analytics.h"
#include "net/online_state.h"

namespace vorn {

bool IsPromoCode(std::string_view text) {
  // Trim serves just the test for emptiness: spaces around a code pass, and count towards the
  // length. std::cmp_less_equal compares the two lengths correctly even if their signedness
  // differs.
  return !Trim(text).empty() && std::cmp_less_equal(Utf16Length(text), kMaxPromoCodeLength) &&
         WithoutControlCharacters(text) == text;
}

VornServiceResult RedeemPromoCode::Send(OnlineState& online, const std::string& code) {
  // Holds its own copy of the code, as the answer may come after Send has returned.
  const auto onResponse = [&online, code](const VornServiceResp& resp) {
    const bool redeemed = GetResult(resp) == RedeemPromoCodeResult::Ok;
    TrackEvent(online.Context(), redeemed ? "promocode.success" : "promocode.fail",
               {{"ig_item", code}});
  };
  return online.Execute(ReqRepType::RedeemPromoCode,
                        [&](VornServiceReq& req) { req.redeemPromoCode.Ensure().code = code; },
                        {.onResponse = onResponse});
}

RedeemPromoCodeResult RedeemPromoCode::GetResult(const VornServiceResp& resp) {
  return resp.redeemPromoCode ? resp.redeemPromoCode->result : RedeemPromoCodeResult::Unknown;
}

Subscription PromoCodes::Redeem(OnlineState& online, const std::string& code,
                                std::function<void(RedeemPromoCodeResult)> onResult) {
  return RedeemPromoCode::Send(online, code)
      .Then([code, onResult = std::move(onResult)](const VornServiceResp& resp) {
        const RedeemPromoCodeResult result = RedeemPromoCode::GetResult(resp);
        // Hears of failures too, before they are logged.
        onResult(result);
        if (result == RedeemPromoCodeResult::Ok) return;
        Logger::ErrorCh(LogChannels::PromoCode, 84, "Invalid PromoCode:", code);
        Logger::ErrorCh(LogChannels::PromoCode, 84, "RedeemPromoCode result:", Name(result));
      });
}

}  // namespace vorn
