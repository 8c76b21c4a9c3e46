#include "platform/social/deep_linking.h"

#include "platform/social/social_sdk.h"
#include "session/session.h"

namespace vorn {

void DeepLinking::Check(const OnRefused& onRefused) {
  SocialSdk* sdk = SocialSdk::FindReady();
  if (!sdk) return;
  for (const auto& [code, reply] : unanswered_) Redeem(code, onRefused);
  const auto onLink = [this, onRefused](const std::string& url) { TakeLink(url, onRefused); };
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

void DeepLinking::TakeLink(const std::string& url, const OnRefused& onRefused) {
  const std::optional<Parameters> parameters = ParseQueryString(url);
  if (parameters && parameters->contains("promoCode")) {
    Redeem(parameters->at("promoCode"), onRefused);
  }
}

void DeepLinking::Redeem(const std::string& code, const OnRefused& onRefused) {
  Subscription& reply = unanswered_[code];
  if (!Session::HasProfile()) return;
  reply = PromoCodes::Redeem(Online(), code, [=, this](RedeemPromoCodeResult result) {
    using Result = RedeemPromoCodeResult;
    if (result != Result::Ok && result != Result::CodeAlreadyRedeemed) onRefused(result);
    unanswered_.erase(code);
  });
}

}  // namespace vorn
