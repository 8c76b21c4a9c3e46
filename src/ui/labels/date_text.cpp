#include "ui/labels/date_text.h"

#include <unicode/datefmt.h>

#include <memory>

#include "foundation/time/server_time.h"
#include "session/client.h"

namespace vorn {

std::string LongDateText(DateTime serverTime) {
  const icu::Locale locale(Client::Instance().settings.Language().c_str());
  const std::unique_ptr<icu::DateFormat> format(
      icu::DateFormat::createDateInstance(icu::DateFormat::kFull, locale));
  if (!format) return {};
  icu::UnicodeString date;
  std::string text;
  format->format(
      static_cast<UDate>(DateTimeToUnixMs(ServerTime::Instance().ServerToLocalTime(serverTime))),
      date);
  return date.toUTF8String(text);
}

}  // namespace vorn
