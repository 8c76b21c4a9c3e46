// From the locale of the system, such as "de_AT", to the game's codes of languages and countries.
#pragma once

#include <string>
#include <string_view>

namespace vorn {

// "en" of "en_GB" and of "en-GB".
std::string LanguagePart(std::string_view locale);

// An ISO 639-1 code, or "zh_CN", "zh_HK" or "zh_TW": Chinese is three languages to the game. The
// fallback is for a language that the game has no code for.
std::string GetLanguageOfLocale(std::string_view locale, std::string_view fallback);

// A country without the quotes and the "@euro" that some systems add. What doesn't then have two
// letters is logged, and given all the same.
std::string GetLocaleCode(std::string_view locale);

}  // namespace vorn
