#include "platform/social/deep_linking.h"

#include "net/commands/rewards/promo_codes.h"
#include "platform/social/social_sdk.h"
#include "session/session.h"

namespace vorn {

void DeepLinking::Check(std::function<void()> onRefused) {
  SocialSdk* sdk = SocialSdk::FindReady();
  if (!sdk) return;
  const auto onLink = [this, onRefused](const std::string& url) {
    RedeemPromoCode(url, onRefused);
  };
  sdk->GetAppLink(onLink);
  sdk->FetchDeferredAppLink(onLink);
}

std::optional<DeepLinking::Parameters> DeepLinking::ParseQueryString(std::string_view url) {
  constexpr std::string_view kSeparators = "?=&";
  const auto takeUntil = [&url](size_t end) {
    const std::string taken(url.substr(0, end));
    url.remove_prefix(taken.size());
    return taken;
  };
  Parameters parameters;
  while (takeUntil(url.find_first_not_of(kSeparators)), !url.empty()) {
    const std::string key = takeUntil(url.find_first_of(kSeparators));
    const std::string value = url.starts_with('=') ? takeUntil(url.find('&')).substr(1) : "";
    if (!parameters.emplace(key, value).second) return std::nullopt;
  }
  return parameters;
}

void DeepLinking::RedeemPromoCode(const std::string& url, std::function<void()> onRefused) {
  const std::optional<Parameters> parameters = ParseQueryString(url);
  if (!parameters || !parameters->contains("promoCode") || !Session::HasProfile()) return;
  const auto onResult = [onRefused = std::move(onRefused)](RedeemPromoCodeResult result) {
    if (result != RedeemPromoCodeResult::Ok) onRefused();
  };
  redemptions_.push_back(PromoCodes::Redeem(Online(), parameters->at("promoCode"), onResult));
}

}  // namespace vorn
