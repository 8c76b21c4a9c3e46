/*
 * Composes a mail to the support and opens it in the player's mail program. StartSendTask runs a
 * routine in the session that makes a feedback id, builds the mail, sends the same id to the
 * remote log and, after a short wait under the curtain, opens the address. Subject and body are
 * templates from the config, in which FillIn replaces the bracketed names with data about the
 * player and his device.
 */
#include "screens/player/support/contact_us_command.h"

#include "config/environment/environment_values.h"
#include "config/language/locale_key_map.h"
#include "foundation/text/lang.h"
#include "foundation/text/url_escape.h"
#include "foundation/time/device_clock.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_stats.h"
#include "records/config/game.h"
#include "records/config/meta.h"
#include "session/client.h"
#include "session/diagnostics/vorn_logging.h"
#include "session/session.h"
#include "system/device/device_info.h"
#include "system/remote_log/logstash_logger.h"
#include "ui/curtain/transition.h"

namespace vorn::ContactUsCommand {
namespace {

constexpr char kFallbackAddress[] = "support@ostvale.example";
constexpr char kFallbackSubject[] = "Feedback - [country] - {[clide]} [name] - [feedbackId]";
constexpr char kDefaultClideType[] = "Clide";
constexpr float kSecondsForTheLog = 1;  // the mail program may put the game to sleep

// The time, in units of 100 ns since the year 1.
std::string MakeFeedbackId() {
  // A clock at Unix time 0 gives 621355968000000000. The clock is read in milliseconds, so the
  // last four digits are always zero, and two ids made within the same millisecond are equal.
  constexpr int64_t kMsBefore1970 = 62'135'596'800'000, kUnitsInMs = 10'000;
  return std::to_string((DateTimeToUnixMs(DeviceClock::Now()) + kMsBefore1970) * kUnitsInMs);
}

std::string GetSpendCategory(const UserProfile& user) {
  // An empty list in the loaded config falls back to the baked one.
  const auto& own = Config::Shared().playerFeedbackClides;
  // The division drops the remainder, so a stat of 1999 is looked up as 19.
  return GetSpendCategoryClide(own.empty() ? Config::SharedBaked().playerFeedbackClides : own,
                               user.Stats().GetStat("iap-spend") / 100, user.profileExtra.vip);
}

std::string FillIn(std::string_view text, std::string_view feedbackId,
                   std::string_view categoryId) {
  // Without a profile the player's fields are filled with empty text, while the language, version
  // and device are still given.
  const UserProfile* user = Session::HasProfile() ? &User() : nullptr;
  const Alliance* alliance = user ? user->GetAlliance() : nullptr;
  return Lang::ReplaceString(
      text, {{"feedbackId", feedbackId},
             {"uniqueName", user ? user->UniqueName() : ""},
             {"name", user ? user->Name() : ""},
             {"clide", user ? user->clide : ""},
             {"clideType", user ? GetSpendCategory(*user) : ""},
             {"kingdom", alliance ? alliance->Name() : ""},
             {"uniqueKingdom", alliance ? alliance->UniqueName() : ""},
             {"kingdomId", alliance ? alliance->Id() : ""},
             {"stronghold", user && user->World() ? std::to_string(user->CastleLevel()) : ""},
             {"country", GetLanguageOfLocale(SystemLocale(), Lang::kFallbackLanguage)},
             {"category", categoryId},
             {"version", Client::Instance().app.appVersion},
             {"os", OperatingSystem()},
             {"device", DeviceModel()},
             {"lastError", std::to_string(Service<VornLogging>().LastErrorCode())}});
}

FrameRoutine SendFeedbackTask(std::string categoryId) {
  const std::string feedbackId = MakeFeedbackId();
  // Composed before the wait, so the mail describes the player as he was when he asked.
  const std::string mail = ComposeMail(feedbackId, categoryId);
  if (LogstashLogger* remoteLog = LogstashLogger::Instance()) {
    remoteLog->SendWithStandardFields("User submitted feedback " + feedbackId,
                                      {{"errorCode", "53"}, {"feedbackId", feedbackId}});
  }
  const Transition::Lock curtain = Transition::Show(TransitionType::QuickLoad);
  co_await Seconds(kSecondsForTheLog);
  Client::Instance().urlOpener.Open(mail);
}

}  // namespace

void StartSendTask(std::string categoryId) {
  Session::Instance().Start(SendFeedbackTask(std::move(categoryId)));
}

std::string ComposeMail(std::string_view feedbackId, std::string_view categoryId) {
  const config::Globals& globals = Config::Globals();
  const std::string subject = Resolve(globals.feedbackSubject, kFallbackSubject);
  const std::string body = Resolve(globals.feedbackBody, "");
  // The names are filled in before URLPart gets the text, so a player's or alliance's name is
  // escaped along with the rest.
  return "mailto:" + Resolve(globals.feedbackEmail, kFallbackAddress) + "?" +
         URLPart("subject=", FillIn(subject, feedbackId, categoryId)) +
         URLPart("&body=", FillIn(body, feedbackId, categoryId));
}

std::string GetSpendCategoryClide(std::span<const config::PlayerFeedbackClidesTemplate> clides,
                                  int64_t dollarSpend, bool isVip) {
  // The first pass looks at ranges of the player's own kind, the second at those for everyone
  // else, so a VIP without a fitting range still gets an ordinary one. For other players both
  // passes are the same.
  for (const bool vip : {isVip, false}) {
    for (const auto& range : clides) {
      // The lower bound is included and the upper is not: with ranges 0 to 10 and 10 to 100, a
      // spend of 10 falls in the second. A spend in no range gets the default label.
      if (range.vip == vip && range.min <= dollarSpend && dollarSpend < range.max) {
        return range.clide;
      }
    }
  }
  return kDefaultClideType;
}

}  // namespace vorn::ContactUsCommand
