// The terms of use and the privacy policy, which open in the player's browser.
#pragma once

#include <string>
#include <string_view>

namespace vorn {

// Without an address of the caller's, that in the game's texts counts, and else the built-in one.
namespace TermsOfUse {
inline constexpr std::string_view kBuiltInUrl = "https://ostvale.example/terms";
void Open(const std::string& overrideUrl = {});
}  // namespace TermsOfUse

namespace PrivacyPolicy {
inline constexpr std::string_view kBuiltInUrl = "https://ostvale.example/privacy";
void Open(const std::string& overrideUrl = {});
}  // namespace PrivacyPolicy

}  // namespace vorn
