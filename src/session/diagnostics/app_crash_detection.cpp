/*
 * Tells from traces in the preferences whether the last run ended while the game was in front.
 * Each mark adds a screen name and renews a timestamp, and a pause or a proper end wipes both. At
 * the next start a timestamp above zero therefore means a crash, which goes to the remote log at
 * once and to analytics when FlushAnalyticReport is called.
 */
#include "session/diagnostics/app_crash_detection.h"

#include <fmt/format.h>

#include "foundation/logging/logger.h"
#include "foundation/text/utf8.h"
#include "foundation/time/device_clock.h"
#include "session/client.h"
#include "system/remote_log/logstash_logger.h"

namespace vorn {
namespace {

constexpr char kBreadcrumbsKey[] = "SessionLastScreen";
constexpr size_t kMaxBreadcrumbUnits = 200;
constexpr int64_t kOldestReportedSeconds = 1200;

// Drops whole code points from the front until the rest fits, so no character is cut in half. The
// result is a view into the given text.
std::string_view LastUtf16Units(std::string_view text, size_t units) {
  while (Utf16Length(text) > units) {
    size_t position = 0;
    NextCodePoint(text, position);
    text.remove_prefix(position);
  }
  return text;
}

void RefreshScreenTime() {
  DeviceSettings& settings = Client::Instance().settings;
  settings.SetSessionScreenTimestamp(DateTimeToUnixMs(DeviceClock::Now()));
  settings.Save();
}

void ForgetScreens() {
  Client& client = Client::Instance();
  client.machine.preferences.DeleteKey(kBreadcrumbsKey);
  client.settings.SetSessionScreenTimestamp(0);
  client.settings.Save();
}

}  // namespace

void AppCrashDetection::InitAndDetect() {
  // The flag is set with the test, so a second call can't take this run's own marks for a crash.
  if (std::exchange(hasInit_, true)) return;
  // Must come before the first mark, which would add to the old screens and overwrite the old
  // time.
  ReportCrash();
  // Mark does nothing while this is false, so it is set ahead of the "init" screen.
  inFront_ = true;
  MarkAppScreen("init");
}

void AppCrashDetection::ReportCrash() {
  const int64_t markedAtMs = Client::Instance().settings.SessionScreenTimestamp();
  if (markedAtMs <= 0) return Logger::InfoCh(LogChannels::UI, "No previous crash detected");
  // The screens are read before they are wiped. Wiping comes ahead of the reporting, so the same
  // crash isn't found again at the next start.
  const std::string screens = GetSessionBreadcrumbs();
  ForgetScreens();

  const int64_t seconds = (DateTimeToUnixMs(DeviceClock::Now()) - markedAtMs) / 1000;
  const std::string message = fmt::format(
      "Crash detected! Session was from {} seconds ago. Last screens were {}", seconds, screens);
  // A crash 1200 seconds old is still reported, one of 1201 is only logged.
  if (seconds > kOldestReportedSeconds) {
    return Logger::WarnCh(LogChannels::UI, message + " - IGNORED.");
  }
  Logger::InfoCh(LogChannels::UI, message);

  // Kept until a model context is at hand for the event; the remote log doesn't wait for it.
  analyticReport_ = {{"prf_timing", std::to_string(seconds)}};
  LogFields fields = {{"errorCode", "55"}, {"sessionSince", std::to_string(seconds)}};
  // Both reports get the same text, and neither has the field when no screens were stored.
  if (!screens.empty()) fields["crashedScreen"] = (*analyticReport_)["app_funnel_page"] = screens;
  if (LogstashLogger* remote = LogstashLogger::Instance()) {
    remote->SendWithStandardFields(message, std::move(fields));
  }
}

void AppCrashDetection::FlushAnalyticReport(ModelContext& context) {
  // The exchange empties the member, so repeated flushes send the event once.
  if (const auto report = std::exchange(analyticReport_, {})) {
    TrackEvent(context, "app.crash", *report);
  }
}

std::string AppCrashDetection::GetSessionBreadcrumbs() {
  return Client::Instance().machine.preferences.GetString(kBreadcrumbsKey);
}

// Screens still close after the end has been marked, and must not pass for a crash.
void AppCrashDetection::Mark(std::string_view what, std::string_view breadcrumb) {
  if (!inFront_) return;
  std::string screens = GetSessionBreadcrumbs();
  screens.append(screens.empty() ? "" : ", ").append(breadcrumb);
  // When the list grows past the limit the oldest text goes first, perhaps leaving part of a name
  // at the front.
  Client::Instance().machine.preferences.SetString(
      kBreadcrumbsKey, std::string(LastUtf16Units(screens, kMaxBreadcrumbUnits)));
  RefreshScreenTime();
  Logger::InfoCh(LogChannels::UI, what, breadcrumb);
}

void AppCrashDetection::MarkAppResumed() {
  // A resume ahead of InitAndDetect must not replace the last run's time, which ReportCrash has
  // yet to read.
  if (!hasInit_) return;
  inFront_ = true;
  RefreshScreenTime();
  Logger::InfoCh(LogChannels::UI, "MarkAppResumed");
}

void AppCrashDetection::Unmark(std::string_view what) {
  // A quit that follows a pause finds the flag already down and does nothing.
  if (!std::exchange(inFront_, false)) return;
  ForgetScreens();
  Logger::InfoCh(LogChannels::UI, what);
}

}  // namespace vorn
