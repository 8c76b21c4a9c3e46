/*
 * Covers the requests that keep the server's copy of the player's settings up to date, the request
 * for a config and the country code kept in the device's settings. Methods of the profile change
 * the local value and lead to the matching request themselves, so the tests call the profile and
 * then read the client's queue. Only the client's own user may send, and the attribution also
 * needs a login.
 */
#include <gtest/gtest.h>

#include "model/context/player_actions.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/user_records.h"
#include "net/commands/session/settings_commands.h"
#include "net/commands/session/sync_commands.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

TEST(SettingsCommands, WhatThePlayerChangesInHisProfileReachesTheServer) {
  TestClient client;
  UserProfile& user = client.User();
  // Read once before the calls: the exact comparisons below rely on the clock standing still
  // between them.
  const int64_t now = client.Online().NowMs();

  user.ConfirmRateGame();
  EXPECT_EQ(client.Last().updateRateGame->rateGameConfirmedTime, now);
  EXPECT_EQ(client.Last().updateRateGame->rateGameClientVersion, client.app.appVersion);

  user.DismissPushNotification();
  EXPECT_EQ(client.Last().updatePushNotificationTimes->pushNotificationDismissedTime, now);

  user.RoosterData().SetRoosterCount(RoosterType::TroopsAvailableCount, 3);
  EXPECT_EQ(client.Last().updateRoosters->roosters.back().roosterValue, 3);

  user.snsPreference.disabledNotifications = {config::NotificationPref::StonesNotification};
  client.Context().Actions().UpdateDisabledNotifications(user);
  EXPECT_EQ(client.Last().updateDisabledNotifications->disabledNotifications,
            user.snsPreference.disabledNotifications);

  // Both switches go out in a single UpdateSwitches request once frames have run, as the list of
  // types below shows.
  user.Info().SetSwitch("one", true, /*sendToServer=*/true);
  user.Info().SetSwitch("two", true, /*sendToServer=*/true);
  client.RunFrames();
  EXPECT_EQ(client.Last().updateSwitches->switches, user.profileExtra.switches);

  EXPECT_EQ(client.QueuedTypes(),
            (std::vector{ReqRepType::UpdateRateGame, ReqRepType::UpdatePushNotificationTimes,
                         ReqRepType::UpdateRoosters, ReqRepType::UpdateDisabledNotifications,
                         ReqRepType::UpdateSwitches}));
}

TEST(SettingsCommands, ACopyOfTheUserSendsNothing) {
  TestClient client;
  UserProfile copy(client.Context());
  // The copy has the same context and content as the client's user, and still nothing may be sent
  // on its behalf.
  copy.PopulateFromTO(client.User().PopulateToTO(), /*snapshot=*/false);

  copy.ConfirmRateGame();
  copy.Records().AddDefenceBattle({});
  // Lets frames pass, so that a request put off to a later frame would show up as well.
  client.RunFrames();

  EXPECT_TRUE(client.Queued().empty());
}

TEST(SettingsCommands, TheAttributionNeedsAProfile) {
  TestClient client({.start = Start::LoggedOut});
  // Without a profile the call ends quietly, with no request queued.
  UpdateKochavaAttributionCommand::CreateAndEnqueue(client.Online(), "{}");
  EXPECT_TRUE(client.Queued().empty());

  client.LogIn();
  UpdateKochavaAttributionCommand::CreateAndEnqueue(client.Online(), "{}");
  EXPECT_EQ(client.Last().updateKochavaAttribution->jsonPayload, "{}");
  EXPECT_EQ(client.Last().updateKochavaAttribution->trackingId->id, client.process.device.Id());
}

TEST(SettingsCommands, AConfigIsAskedForWithoutWaitingForTheFlushInterval) {
  TestClient client;
  // The server answers by itself here, as the test never calls Flush or Answer.
  client.server.answering = true;
  client.server.replies[ReqRepType::GetCMS] = [](const VornServiceReq& req, VornServiceResp& resp) {
    // Echoes the requested version, so the "7" at the end shows that the reply belongs to this
    // request.
    resp.respGetCMS.Ensure().newsConfig.Ensure().version = req.reqGetCMS->version;
  };
  const VornServiceResult result = GetCMSCommand::CreateAndEnqueue(
      client.Online(), commands::ReqGetCMS::CMSType::NewsConfig, "7");

  // The frame limit is the point of the test: within 15 frames the request must have gone out and
  // been answered.
  ASSERT_TRUE(client.RunUntil([&] { return result.Finished(); }, /*maxFrames=*/15));
  EXPECT_EQ(result.Response()->respGetCMS->newsConfig->version, "7");
}

TEST(SyncCommand, TheCountryIsWorkedOutFromTheLocaleOnce) {
  TestClient client({.start = Start::LoggedOut});
  // A two-letter last part gives the country, as in "zh_Hant_TW", and a lone "de" serves as its
  // own. A longer word such as "english" gives nothing.
  const std::pair<const char*, const char*> cases[] = {
      {"en_GB", "gb"}, {"de", "de"}, {"english", ""}, {"", ""}, {"zh_Hant_TW", "tw"}};
  for (const auto& [locale, country] : cases) {
    // Clears the remembered country, as the first one found would otherwise be returned for the
    // locales after it.
    client.settings.country.Set("");
    EXPECT_EQ(SyncCommand::GetCountryCode2LetterIso3166(client.settings, locale), country);
  }
  // The "tw" of the last case is still remembered, so it wins over the "br" that this locale would
  // give.
  EXPECT_EQ(SyncCommand::GetCountryCode2LetterIso3166(client.settings, "pt_BR"), "tw");
  EXPECT_EQ(client.Context().device.country, "tw");
}

}  // namespace
}  // namespace vorn
