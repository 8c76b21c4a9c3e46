// The scene's service that notices when the last run ended without a pause or a quit. While the
// game is in front, the preferences hold the last screens and the time of the last; if they are
// still there at the next start, that is reported.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "model/context/analytics.h"

namespace vorn {

class AppCrashDetection {
 public:
  // After the logging is set up. Until then nothing is marked, and later calls do nothing.
  void InitAndDetect();
  void FlushAnalyticReport(ModelContext& context);  // once the analytics know the player

  void MarkAppScreen(std::string_view screenName) { Mark("MarkAppScreen", screenName); }
  void MarkAppContext(std::string_view trackingText) { Mark("MarkAppContext", trackingText); }
  void MarkAppResumed();
  void MarkAppPaused() { Unmark("MarkAppPaused"); }
  void MarkAppEnded() { Unmark("MarkAppEnded"); }

  static std::string GetSessionBreadcrumbs();  // the oldest first

 private:
  void ReportCrash();
  void Mark(std::string_view what, std::string_view breadcrumb);
  void Unmark(std::string_view what);

  bool hasInit_ = false;
  bool inFront_ = false;
  std::optional<AnalyticsParameters> analyticReport_;
};

}  // namespace vorn
