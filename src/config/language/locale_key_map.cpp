/*
 * Cuts a locale into its language part and matches that against the game's codes, then against
 * other names for the same languages, and last resorts to the caller's fallback. Chinese branches
 * off early, since it depends on the rest of the locale. Country codes are cleaned separately.
 */
#include "config/language/locale_key_map.h"

#include <utility>

#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/letter_case.h"

namespace vorn {
namespace {

// Chinese is absent because it is settled before this table is searched.
constexpr std::string_view kLanguageCodes[] = {
    "af", "ar", "be", "bg", "ca", "cs", "da", "de", "el", "en", "es", "et", "eu",
    "fi", "fo", "fr", "he", "hr", "hu", "id", "is", "it", "ja", "ko", "lt", "lv",
    "nl", "no", "pl", "pt", "ro", "ru", "sk", "sl", "sv", "th", "tr", "uk", "vi"};

// What systems also call some of them: Norwegian, Serbo-Croatian, Hebrew and Indonesian.
constexpr std::pair<std::string_view, std::string_view> kOtherNames[] = {
    {"nb", "no"}, {"nn", "no"}, {"sh", "hr"}, {"sr", "hr"}, {"iw", "he"}, {"in", "id"}};

std::string_view KindOfChinese(std::string_view locale) {
  const auto names = [lower = ToLower(locale)](std::string_view part) {
    return lower.find(part) != std::string::npos;
  };
  // The first match decides. Plain "zh" names none of these parts and becomes "zh_TW".
  if (names("hk") || names("hant")) return "zh_HK";
  return names("cn") || names("hans") ? "zh_CN" : "zh_TW";
}

}  // namespace

std::string LanguagePart(std::string_view locale) {
  // Without a separator the whole locale is taken, so "DE" gives "de".
  return ToLower(locale.substr(0, locale.find_first_of("_-")));
}

std::string GetLanguageOfLocale(std::string_view locale, std::string_view fallback) {
  std::string language = LanguagePart(locale);
  if (language == "zh") return std::string(KindOfChinese(locale));
  if (Contains(kLanguageCodes, language)) return language;
  // For example, "nb_NO" is cut to "nb", which is not in the first table and becomes "no" here.
  const auto* other = Find(kOtherNames, [&](const auto& name) { return name.first == language; });
  return std::string(other ? other->second : fallback);
}

std::string GetLocaleCode(std::string_view locale) {
  if (locale.empty()) return {};
  // Text that starts with "@" is kept whole, as the cut would leave nothing of it.
  std::string code(locale.starts_with('@') ? locale : locale.substr(0, locale.find('@')));
  std::erase(code, '"');
  if (code.size() != 2) Logger::InfoCh(LogChannels::Config, "Unknown locale -", code);
  return code;
}

}  // namespace vorn
