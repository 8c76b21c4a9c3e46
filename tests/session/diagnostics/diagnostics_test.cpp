#include <gtest/gtest.h>

#include "foundation/text/utf8.h"
#include "session/diagnostics/app_crash_detection.h"
#include "session/diagnostics/fps_recorder.h"
#include "session/diagnostics/log_collator.h"
#include "session/diagnostics/vorn_logging.h"
#include "session/support/session_scene.h"
#include "system/remote_log/log_server.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

TEST(CrashDetection, ReportsOnlyARunThatEndedInFrontAndNotLongAgo) {
  const struct {
    void (AppCrashDetection::*end)();
    TimeSpan later;
    size_t reports;
  } cases[] = {{nullptr, 1200s, 1},
               {nullptr, 1201s, 0},
               {&AppCrashDetection::MarkAppPaused, 5s, 0},
               {&AppCrashDetection::MarkAppEnded, 5s, 0}};
  for (const auto& [end, later, reports] : cases) {
    SessionScene scene;
    AppCrashDetection lastRun, thisRun;
    lastRun.InitAndDetect();
    if (end) (lastRun.*end)();
    lastRun.MarkAppScreen("dlgA");
    scene.Pass(later);

    thisRun.InitAndDetect();
    thisRun.FlushAnalyticReport(Online().Context());
    thisRun.FlushAnalyticReport(Online().Context());
    ASSERT_EQ(scene.tracked.size(), reports);
    if (reports == 0) continue;
    EXPECT_EQ(scene.tracked[0].parameters,
              (AnalyticsParameters{{"prf_timing", "1200"}, {"app_funnel_page", "init, dlgA"}}));
  }
}

TEST(CrashDetection, KeepsTheLastScreensAsWholeCharacters) {
  SessionScene scene;
  AppCrashDetection crashes;
  crashes.InitAndDetect();
  for (int i = 0; i < 60; ++i) crashes.MarkAppScreen("ä😀");
  const std::string screens = AppCrashDetection::GetSessionBreadcrumbs();
  EXPECT_TRUE(IsUtf8(screens));
  EXPECT_EQ(Utf16Length(screens), 200u);
}

TEST(RemoteLog, SendsTheErrorsThatMatterWithTheirCircumstances) {
  LogServer collector;
  SessionScene scene({.editConfig = [](auto& game) { game.globals->ignoredErrorCodes = {7}; }});
  const CapturedLog relayed({&VornLogging::Relay()});
  scene.client.app.logstashServerHostname = "localhost";
  VornLogging& logging = Service<VornLogging>();
  logging.localCollectorPort = collector.Port();
  Logger::Error(1, "before the consent");
  logging.Init();

  Online().Host().Battle().SetLastBattleId("b-17");
  Online().Host().Battle().SetLastBattleId("");
  Logger::Warn("only a warning");
  Logger::Error(2, "Stale touch detected");
  Logger::Error(3, "it broke");
  Logger::Error(7, "ignored");
  LogFields record = collector.Next();
  EXPECT_NE(record.dump().find("it broke"), std::string::npos);
  EXPECT_NE(record.dump().find(R"("lastBattleId":"b-17")"), std::string::npos);
  EXPECT_NE(record.dump().find(R"("sessionStatus":"has profile")"), std::string::npos);
  EXPECT_EQ(logging.LastErrorCode(), 3);

  scene.session->Destroy();
  scene.RunFrames();
  Logger::Error(4, "between sessions");
  EXPECT_NE(collector.Next().dump().find("Error: no session"), std::string::npos);
  EXPECT_FALSE(Session::Find());
}

TEST(DiagnosticReport, TellsOfTheLoginButNotItsSecret) {
  SessionScene scene;
  LogCollator collator;
  EXPECT_EQ(collator.GetCollatedLogs().find("LAST LOG IN"), std::string::npos);
  collator.SetLogInInfo({.deviceId = "d-1", .pelno = "hush"});
  const std::string report = collator.GetCollatedLogs();
  for (const auto* part :
       {"Faction: Lumarch", "Pelno: present", "Device Id: d-1", "Disk space: "}) {
    EXPECT_NE(report.find(part), report.npos) << part;
  }
  EXPECT_EQ(report.find("hush"), report.npos);
}

TEST(FpsRecorder, ReportsEveryTwoMinutesAndSoonAfterAChangeOfPlace) {
  SessionScene scene;
  scene.frameTime = 250ms;
  SceneObject::Create("FpsRecorder").Add<FpsRecorder>();
  const auto reports = [&] {
    std::erase_if(scene.tracked, [](auto& event) { return event.name != "performance.track.fps"; });
    return scene.tracked.size();
  };
  scene.RunSeconds(150);
  ASSERT_EQ(reports(), 1u);
  EXPECT_NEAR(std::stof(scene.tracked[0].parameters["prf_timing"]), 4, 0.02);
  EXPECT_GT(std::stof(scene.tracked[0].parameters["prf_total_allocated_max"]), 1);

  const config::InShopContext shop;
  const ScopedContext inShop(shop);
  scene.RunSeconds(119);
  ASSERT_EQ(reports(), 2u);
  EXPECT_EQ(scene.tracked[1].parameters["app_funnel_page"], "InShopContext");
}

}  // namespace
}  // namespace vorn
