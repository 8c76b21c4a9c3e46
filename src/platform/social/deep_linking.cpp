/*
 * Takes promo codes out of links and keeps them in the device settings until a redemption is
 * answered. TakeLinks writes a new code down before it is sent, Check sends what is written down
 * and then asks for links, and the reply in Redeem strikes the code out. Check sets `redeem_` and
 * the end of the session empties it; a link told without it only adds to the kept codes.
 */
#include "platform/social/deep_linking.h"

#include <fmt/ranges.h>

#include <sstream>
#include <vector>

#include "config/settings/device_settings.h"
#include "foundation/collections/lists.h"
#include "platform/social/social_sdk.h"
#include "session/client.h"
#include "session/session.h"

namespace vorn {
namespace {

// A link holds no line breaks.
StoredSetting<std::string> KeptCodes() {
  return {Client::Instance().settings.environmentPrefs, "UnansweredPromoCodes"};
}

std::vector<std::string> ListKeptCodes() {
  std::vector<std::string> codes;
  std::istringstream kept(KeptCodes().Get());
  for (std::string code; std::getline(kept, code);) codes.push_back(code);
  return codes;
}

void KeepCodes(const std::vector<std::string>& codes) {
  KeptCodes().Set(fmt::format("{}", fmt::join(codes, "\n")));
  Client::Instance().settings.Save();
}

}  // namespace

void DeepLinking::TakeLinks() {
  SocialSdk* sdk = SocialSdk::FindReady();
  if (!sdk) return;
  const auto onLink = [this](const std::string& url) {
    const std::optional<Parameters> parameters = ParseQueryString(url);
    if (!parameters || !parameters->contains("promoCode")) return;
    const std::string& code = parameters->at("promoCode");
    if (!IsPromoCode(code)) return;
    std::vector<std::string> codes = ListKeptCodes();
    if (!Contains(codes, code)) {
      codes.push_back(code);
      KeepCodes(codes);
    }
    if (redeem_) redeem_(code);
  };
  sdk->GetAppLink(onLink);
  sdk->FetchDeferredAppLink(onLink);
}

void DeepLinking::Check(const OnRefused& onRefused) {
  redeem_ = [=, this](const std::string& code) { Redeem(code, onRefused); };
  onSessionStopped_ = Session::Instance().stopped.Subscribe([this] { redeem_ = nullptr; });
  for (const std::string& code : ListKeptCodes()) redeem_(code);
  TakeLinks();
}

std::optional<DeepLinking::Parameters> DeepLinking::ParseQueryString(std::string_view url) {
  constexpr std::string_view kSeparators = "?=&";
  const auto takeUntil = [&url](size_t end) {
    const std::string taken(url.substr(0, end));
    // Not by `end`, which is npos when nothing was found; substr has cut that down to what is
    // left.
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

void DeepLinking::Redeem(const std::string& code, const OnRefused& onRefused) {
  // The code stays kept, for a later Check.
  if (!Session::HasProfile()) return;
  replies_[code] = PromoCodes::Redeem(Online(), code, [=, this](RedeemPromoCodeResult result) {
    using Result = RedeemPromoCodeResult;
    // Read anew, as other codes may have come or gone since the request.
    std::vector<std::string> codes = ListKeptCodes();
    std::erase(codes, code);
    KeepCodes(codes);
    if (result != Result::Ok && result != Result::CodeAlreadyRedeemed) onRefused(result);
    replies_.erase(code);
  });
}

}  // namespace vorn
