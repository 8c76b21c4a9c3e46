/*
 * Asks the operating system and ICU about the device, the user's locale and the free disk space.
 * Nothing is cached: each call looks anew, and where no answer comes the caller gets a fallback
 * value instead of an error.
 */
#include "system/device/device_info.h"

#include <sys/utsname.h>
#include <unicode/dcfmtsym.h>

#include <cstdlib>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

utsname SystemNames() {
  // Zeroed, so that the names are empty strings if uname fails.
  utsname names{};
  ::uname(&names);
  return names;
}

}  // namespace

std::string DeviceModel() {
  return SystemNames().machine;
}

std::string OperatingSystem() {
  const utsname names = SystemNames();
  return std::string(names.sysname) + " " + names.release;
}

std::string SystemLocale() {
  // The order is that of POSIX: LC_ALL overrides the others and LANG comes last. An empty variable
  // counts as unset.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    const std::string_view whole = value;  // "de_DE.UTF-8@euro"
    // The example gives "de_DE". Without a dot or an at sign the search gives npos, and the whole
    // text stays.
    const std::string locale(whole.substr(0, whole.find_first_of(".@")));
    // These end the search, too: LC_ALL=C hides a LANG of "de_DE". "C.UTF-8" also counts, as its
    // ending is already cut off.
    return locale == "C" || locale == "POSIX" ? "" : locale;
  }
  return {};
}

NumberFormat NumberFormatOf(const std::string& locale) {
  using Symbols = icu::DecimalFormatSymbols;
  UErrorCode status = U_ZERO_ERROR;
  icu::Locale parsed = icu::Locale::createCanonical(locale.c_str());
  parsed.setKeywordValue("numbers", "latn", status);  // the signs that go with our digits
  const Symbols symbols(parsed, status);
  // ICU calls do nothing once the status holds a failure, so one test covers both steps above.
  if (U_FAILURE(status)) return {};
  const auto symbol = [&](Symbols::ENumberFormatSymbol which) {
    std::string text;
    return symbols.getSymbol(which).toUTF8String(text);
  };
  return {.groupSeparator = symbol(Symbols::kGroupingSeparatorSymbol),
          .decimalSeparator = symbol(Symbols::kDecimalSeparatorSymbol),
          .negativeSign = symbol(Symbols::kMinusSignSymbol)};
}

int64_t GetAvailableDiskSpaceBytes(const std::filesystem::path& folder) {
  constexpr int64_t kPlenty = 100'000'000'000;
  std::error_code error;
  const std::filesystem::space_info space = std::filesystem::space(folder, error);
  // What an ordinary user may fill, which can be less than `space.free`.
  if (!error) return static_cast<int64_t>(space.available);
  Logger::WarnCh(LogChannels::Loading, 83,
                 "Can't get access to the amount of free disk space remaining");
  return kPlenty;
}

}  // namespace vorn
