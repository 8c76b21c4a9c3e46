/*
 * Drives Login from a logged-out client against a scripted server and checks what it leaves
 * behind. The user service first gives the account token and a ticket, then the sync brings the
 * player, the clock, news and config versions. A login ends as Loaded, as Offline when no usable
 * account reply comes, or as Failed when the sync or a needed config is no good; None means that
 * it still waits for downloads. Tests set up client.sync and the server's hooks before LogIn, as
 * the login reads them on its way.
 */
#include "net/login.h"

#include <gtest/gtest.h>

#include "model/chat/chats_manager.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_inventory.h"
#include "net/client/vorn_network.h"
#include "net/commands/session/sync_commands.h"
#include "net/support/test_client.h"
#include "records/config/action.h"
#include "records/config/lang.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using Outcome = Login::Outcome;
using userservice::LoginBy;

class LoginTest : public testing::Test {
 protected:
  // Needs the newest request to the user service to be a login, since neither the list nor the
  // pointer is checked.
  const userservice::ReqAllInOneLogin& LastLogin() const {
    return *client.server.userRequests.back().reqAllInOneLogin;
  }

  // Starts logged out, so a test can still change the server and the settings before the first
  // login.
  TestClient client{{.start = Start::LoggedOut}};
};

TEST_F(LoginTest, BringsThePlayerAndTheServersClock) {
  client.sync.player->profile->name = "Ada";
  client.sync.player->profile->logLevel = model::LogLevel::Log_Debug;
  client.sync.serverTime = 1'800'000'000'000;
  // Login doesn't resume the attack, it only hands it on through ActiveAttack.
  client.sync.activeAttack.Ensure().battleId = "unfinished";

  ASSERT_EQ(client.LogIn(), Outcome::Loaded);

  EXPECT_TRUE(client.Online().OnlineAndReady());
  EXPECT_EQ(client.User().Name(), "Ada");
  EXPECT_TRUE(client.User().World());
  EXPECT_TRUE(client.User().Info().HasSwitch("client-version-0-1"));
  // The client takes over the server's clock. The tolerance of one second leaves room for the time
  // that passes during the login.
  EXPECT_NEAR(client.Online().NowMs(), 1'800'000'000'000, 1000);
  EXPECT_EQ(client.login->ActiveAttack()->battleId, "unfinished");
  EXPECT_EQ(client.settings.LastFaction()->id, "lumarch");
  EXPECT_TRUE(client.settings.debugLogLevel.Get());
  // The sync is the first message that the game server receives.
  const commands::ReqSync sync = *client.server.Received().at(0).reqSync;
  EXPECT_EQ(sync.countryCode, "gb");
  // Both services must be told the same device id.
  EXPECT_EQ(sync.trackingId->id, LastLogin().deviceId);
}

TEST_F(LoginTest, TheAccountIsOnTheDiskAtOnceForItsOwnerAloneAndNowhereInTheLog) {
  client.Online().ports.socialIdentity = [] { return SocialIdentity{"player", "secret-proof"}; };
  // Collects the bytes of the logins as they are told to subscribers, to be searched for secrets
  // at the end.
  std::string toldToReports;
  const Subscription told = client.Online().loginSent.Subscribe(
      [&](const auto& login) { toldToReports += veskel::ToBytes(login); });
  ASSERT_EQ(client.LogIn(), Outcome::Loaded);
  // The device has no account yet, so the first login goes out without a token and with the proof
  // of the social identity.
  EXPECT_EQ(LastLogin().pelno, "");
  EXPECT_EQ(LastLogin().googleVerification, "secret-proof");

  const std::string identity = client.folder.ReadRequired("Identity.json");
  EXPECT_NE(identity.find(ScriptedServer::kPelno), std::string::npos);
  using std::filesystem::perms;
  // The file holds the account token, so its permissions are compared exactly: reading and writing
  // for the owner and nothing else.
  EXPECT_EQ(std::filesystem::status(client.folder.PathOf("Identity.json")).permissions(),
            perms::owner_read | perms::owner_write);

  // Logs in a second time, now with the token stored by the first login, and then sends a recovery
  // code that must carry the ticket.
  client.Online().Network().Auth();
  std::optional<int32_t> answered;
  client.Online().routines.Start(client.Online().Network().SendToUserService(
      RecoverLogin("secret-code"), [&](const auto* reply) { answered = reply->id; }));
  client.RunFrames(3);
  const auto& requests = client.server.userRequests;
  EXPECT_EQ(requests.at(1).reqAllInOneLogin->pelno, ScriptedServer::kPelno);
  EXPECT_EQ(requests.at(2).authenticationTicket, ScriptedServer::kTicket);
  EXPECT_EQ(answered, 2);
  // The proof and the recovery code both begin with "secret-", so one search finds either of them.
  EXPECT_FALSE(client.Logged("secret-"));
  EXPECT_EQ(toldToReports.find("secret-"), std::string::npos);
}

TEST_F(LoginTest, AReplyWithoutATokenLeavesTheOldOne) {
  client.LogIn();
  // The first login has stored a token. An empty one in the next reply must not overwrite it.
  client.server.editLogin = [](auto& reply) { reply.respAllInOneLogin->pelno.clear(); };
  client.Restart();
  EXPECT_EQ(client.LogIn(), Outcome::Loaded);
  EXPECT_EQ(client.process.authSettings.Pelno(), ScriptedServer::kPelno);
}

TEST_F(LoginTest, AnAccountBelongsToOneServerAndOneUserName) {
  AuthSettings& auth = client.process.authSettings;
  // Stored under the environment and user name in force at this moment. "test" has no token, and
  // back in "local" with the empty name it is there again.
  auth.Update("token", "id");
  client.app.SetEnvironment("test");
  EXPECT_EQ(auth.Pelno(), "");
  client.app.SetEnvironment("local");
  auth.SetUsername("");
  EXPECT_EQ(auth.Pelno(), "token");

  // Another user name has no account yet, so the login goes out without a token instead of using
  // the one stored above.
  auth.SetUsername("ada");
  client.LogIn();
  EXPECT_EQ(LastLogin().pelno, "");
  EXPECT_EQ(client.settings.GetRecentUsernames(), std::vector<std::string>{"ada"});
}

TEST_F(LoginTest, AConflictIsSettledByLoggingInWithAnIdentityThatTheDeviceHas) {
  client.server.editLogin = [](auto& reply) { reply.respAllInOneLogin->conflicts.resize(2); };
  client.LogIn();
  EXPECT_EQ(client.Online().profileConflicts.size(), 2u);

  // The device has its own token, so a choice of PELNO is sent as it is. It has no Facebook
  // identity, so that choice is sent as UNKNOWN.
  for (const auto& [chosen, sent] :
       {std::pair{LoginBy::PELNO, LoginBy::PELNO}, {LoginBy::FACEBOOK, LoginBy::UNKNOWN}}) {
    client.settings.SetAuthLoginBy(chosen);
    client.Online().Network().Auth();
    client.RunFrames();
    EXPECT_EQ(LastLogin().loginBy, sent);
  }
  // The choice holds for the session only and is UNKNOWN again after a restart.
  client.Restart();
  EXPECT_EQ(client.settings.AuthLoginBy(), LoginBy::UNKNOWN);
}

TEST(Login, WithoutAConnectionOrATicketItEndsOfflineAndKeepsTheAccount) {
  using Trouble = void (*)(TestClient&);
  // The troubles set in at different points: a server out of reach, a device without a network, an
  // error status, a reply without its login part, and a payload that can't be read. They must all
  // end alike.
  const Trouble troubles[] = {
      [](TestClient& client) { client.server.reachable = false; },
      [](TestClient& client) {
        client.Online().ports.reachability = [] { return NetworkReachability::NotReachable; };
      },
      [](TestClient& client) {
        client.server.editLogin = [](auto& reply) {
          reply.status = userservice::ReqRepStatus::ERROR;
        };
      },
      [](TestClient& client) {
        client.server.editLogin = [](auto& reply) { reply.respAllInOneLogin = nullptr; };
      },
      [](TestClient& client) {
        client.server.editResponse = [](auto& reply) { reply.payload = "\x2a\x7fshort"; };
      },
  };
  for (const Trouble& trouble : troubles) {
    // The distance from the start of the array is the index, which names the case when a check
    // fails.
    SCOPED_TRACE(&trouble - troubles);
    TestClient client({.start = Start::LoggedOut});
    // There has to be a stored token, or the last check couldn't show that it survives.
    client.process.authSettings.Update("token", "id");
    trouble(client);

    EXPECT_EQ(client.LogIn(), Outcome::Offline);
    EXPECT_TRUE(client.Incident());
    // No batch has reached the game server, so the login stopped before the sync.
    EXPECT_TRUE(client.server.batches.empty());
    EXPECT_EQ(client.process.authSettings.Pelno(), "token");
  }
}

TEST(Login, NoNumberOfTheConfigKeepsTheClientFromTheNextOne) {
  // Zero and a negative number make no usable interval or size, and any sum with the largest int32
  // overflows if done in 32 bits.
  for (const int32_t mistake : {0, -1, std::numeric_limits<int32_t>::max()}) {
    const auto edit = [=](config::GameConfig& game) {
      config::Globals& globals = *game.globals;
      // The five numbers that govern when and how much the client sends all get the same mistake.
      for (auto* number :
           {&globals.networkBatchSize, &globals.networkFlushInterval, &globals.networkPollInterval,
            &globals.networkConnectInterval, &globals.minSendDelayAfterResponseMs}) {
        *number = mistake;
      }
    };
    TestClient client({.editConfig = edit, .start = Start::LoggedOut});
    ASSERT_EQ(client.LogIn(), Outcome::Loaded) << mistake;
    // Loading isn't enough: a later request must still leave the queue, or no newer config could
    // be asked for.
    client.Online().Enqueue(ReqRepType::UpdateSwitches, [](VornServiceReq&) {});
    client.Flush();
    EXPECT_TRUE(client.Queued().empty()) << mistake;
  }
}

TEST(Login, ASyncWithoutAPlayerIsAnIncident) {
  // A reply without a player and one with an error status give the same error code, and only the
  // debug message tells them apart.
  const std::pair<const char*, const char*> cases[] = {
      {"respSync {}", "Sync had null values."},
      {"status: RespStatus_SERVER_ERROR", "Sync.status was not ok: SERVER_ERROR"}};
  for (const auto& [reply, detail] : cases) {
    TestClient client({.start = Start::LoggedOut});
    client.server.replies[ReqRepType::Sync] = [text = reply](auto&, VornServiceResp& response) {
      response = FromText<VornServiceResp>(text);
    };
    // Failed and not Offline, since the server was reached and did answer.
    EXPECT_EQ(client.LogIn(), Outcome::Failed);
    EXPECT_EQ(client.Incident().value().errorCode, 28);
    EXPECT_EQ(client.Incident()->debugMessage, detail);
  }
}

std::string Repeat(std::string_view bytes, int times) {
  std::string all;
  for (int i = 0; i < times; ++i) all += bytes;
  return all;
}

// Servers may pass on whatever another player has sent. He himself must be whole.
TEST(Login, WhatAStrangerHasSentCostsOnlyItselfIfItCannotBeRead) {
  // With the 3 bytes in front of it the name takes 380 bytes, the same as 95 two-byte openings and
  // 95 two-byte closings: 190 + 190.
  const std::string longName(377, 'y');
  struct Case {
    std::string opponentName;  // in a chat line's action
    // Must have the same length as damaged, so that the lengths written around it stay right and
    // only this one place is broken.
    std::string sound;         // what is in the sync, and what takes its place
    std::string damaged;
    // Tells whether the login still succeeds. It doesn't when the damage lies in the player's own
    // name or quests.
    bool getsHome = true;
    // The path within the sync of the part that is dropped, as it appears in the log.
    std::string leftOut = "missedNotifications.chat.actions.";
  };
  const Case cases[] = {
      {"y", "\x22\x01y", "\x20\x80\x01"},  // a number in the place of the name
      {longName, "\x22\xF9\x02" + longName,
       Repeat("\xFB\x07", 95) + Repeat("\xFC\x07", 95)},  // unknown groups in one another
      {"y", "\x22\x04wish", "\x20\x80\x80\x80\x80\x01", /*getsHome=*/true,
       "player.inventory.items.reward.giftTag."},  // what came with a gift
      {"y", "\x12\x05Myrna", "\x10\x80\x80\x80\x80\x80\x01", /*getsHome=*/false},  // his own name
      {"y", "\x0A\x05quest", "\x08\x80\x80\x80\x80\x80\x01", /*getsHome=*/false},  // a quest
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(&test - cases);
    TestClient client({.start = Start::LoggedOut});
    client.sync.player->profile->name = "Myrna";
    client.sync.player->completedQuests.push_back({.id = "quest"});
    config::ChestReward gift;
    gift.giftTag.Ensure().senderMessage = "wish";
    client.sync.player->inventory.Ensure().items.emplace_back().reward = gift;
    // Three messages with the damaged one in the middle, so that those before and after it are
    // seen to survive.
    for (const char* id : {"1", "2", "3"}) {
      auto& news = client.sync.missedNotifications.emplace_back(FromText<commands::NotificationTO>(
          "type: NotificationType_Chat chat { message: 'Hello' scope: Scope_Lumarch }"));
      news.id = id;
    }
    config::ShowReplayAction battle;
    battle.opponentName = test.opponentName;
    client.sync.missedNotifications[1].chat->actions.emplace_back(battle);
    client.server.editResponse = [&](NetworkResponse& reply) {
      // The hook sees other replies as well. Those without the bytes pass unchanged.
      const size_t place = reply.payload.find(test.sound);
      if (place != std::string::npos) {
        reply.payload.replace(place, test.sound.size(), test.damaged);
      }
    };

    EXPECT_EQ(client.LogIn() == Outcome::Loaded, test.getsHome);
    EXPECT_EQ(client.Incident().has_value(), !test.getsHome);
    if (!test.getsHome) continue;
    // All three lines are there: the damaged one has lost its actions but not itself.
    EXPECT_EQ(client.Context().Chat().GetScopeChannel(ChatScope::Lumarch).Chats().size(), 3u);
    // The gift is still in the inventory, and only its tag with the message is gone.
    EXPECT_TRUE(client.User().Inventory().Items().at(0).reward);
    EXPECT_TRUE(client.Logged("Left out: responses.respSync." + test.leftOut));
  }
}

TEST_F(LoginTest, ThePlayerIsLinkedToTheConfigThatCameWithHim) {
  client.sync.gameConfig = veskel::FromBytes<config::GameConfig>(
      TextToBytes(config::GameConfig::kType, R"(version: "new" avatars { id: "newcomer" })",
                  client.machine.packagedResources.ReadRequired("gameconfig")));
  client.sync.langConfig = client.config.langHandle.Data();  // it refers to its own tables
  client.sync.langConfig->version = "new";
  // The avatar comes with the config of this very sync, so the new config has to be in place
  // before the player is linked to it.
  client.sync.player->profile->flag.Ensure().avatar_id = "newcomer";

  ASSERT_EQ(client.LogIn(), Outcome::Loaded);

  EXPECT_EQ(client.Data().version, "new");
  EXPECT_EQ(client.config.langHandle.Version(), "new");
  ASSERT_TRUE(client.User().Info().Flag()->avatar());
  // Compares pointers: the flag must refer into the config now in use and not into one that was
  // replaced.
  EXPECT_EQ(client.User().Info().Flag()->avatar(), client.Data().GetAvatarById("newcomer"));
}

TEST(Login, WaitsForTheConfigsThatItNeedsAndOneThatFailsIsAnIncident) {
  for (const bool bundlesArrive : {true, false}) {
    TestClient client({.start = Start::LoggedOut});
    commands::RespSync& sync = client.sync;
    // Announces a newer version of three configs without sending them, so the client has to ask
    // for downloads.
    sync.gameConfigVersion = sync.assetBundlesConfigVersion = sync.newsConfigVersion = "2";
    std::map<std::string_view, std::function<void(bool)>> downloads;
    client.Online().ports.isStreamingAssetsAllowed = [] { return true; };
    // Keeps the completion callbacks instead of downloading, so the test decides when each config
    // arrives and whether it does.
    client.Online().ports.requestCMSUpdate = [&](ConfigHandleBase& handle, auto&, auto&,
                                                 auto done) { downloads[handle.Name()] = done; };
    EXPECT_EQ(client.LogIn(), Outcome::None);
    // Only the game config and the asset bundles are asked for so far. The news config doesn't
    // hold up the login.
    ASSERT_EQ(downloads.size(), 2u);

    downloads.at("AssetBundlesConfig")(bundlesArrive);
    client.RunFrames(5);
    // One failed download ends the login at once, while the game config is still on its way.
    EXPECT_EQ(client.login->Result(), bundlesArrive ? Outcome::None : Outcome::Failed);
    // After a failure this late success must not bring the login back to life.
    downloads.at("GameConfig")(true);
    client.RunFrames(5);

    EXPECT_EQ(client.Online().OnlineAndReady(), bundlesArrive);
    // The news config is asked for after a successful login and not at all after a failed one.
    EXPECT_EQ(downloads.contains("NewsConfig"), bundlesArrive);
    EXPECT_EQ(client.Incident() ? client.Incident()->errorCode : 0, bundlesArrive ? 0 : 94);
  }
}

TEST_F(LoginTest, LiveNewsWaitForTheProfileAndComeWithEveryBatchAfterwards) {
  const auto news = [](std::string id) {
    return FromText<commands::NotificationTO>(
        "id: '" + id + "' type: NotificationType_SystemMessage systemMessage {}");
  };
  const auto sendLive = [&](std::string id, int64_t time) {
    // Changes only the next batch reply, so it has to be called again before each request that
    // should bring live news.
    client.server.editNextBatch = [=](commands::BatchResp& reply) {
      reply.onlineNotifications = {news(id)};
      reply.lastNotificationTime = time;
    };
  };
  std::string heard;
  const Subscription added =
      client.Context().Notifications().added.Subscribe([&](const NotificationBase& each) {
        // An exclamation mark would show that news was told before the player had his world.
        heard += client.User().World() ? each.Id() + " " : "!";
      });
  client.sync.missedNotifications = {news("missed")};
  // Travels with a reply during the login, when the profile isn't there yet. It is held back and
  // then told ahead of the missed news.
  sendLive("early", 1);
  client.LogIn();

  for (const auto& [id, time] : {std::pair{"late", 77}, {"undated", 0}}) {
    sendLive(id, time);
    PollCommand::Request(client.Online());
    client.Flush();
  }

  // "undated" came with a batch time of 0 and isn't told.
  EXPECT_EQ(heard, "early missed late ");
  // The last request carries the 77 learnt from the reply to the one before it.
  EXPECT_EQ(client.server.batches.back().lastNotificationsTime, 77);
}

TEST_F(LoginTest, ARedirectOutlivesTheSessionButNotANewAddress) {
  client.process.NetworkConfig().port = 9000;
  client.Restart();
  // The port set in the last session is still used after a restart.
  EXPECT_EQ(client.process.NetworkConfig().port, 9000);
  // The redirect belongs to the address it was made for. With another host it lapses, and the
  // environment's own port 7443 applies again.
  client.app.environments.at(0).host = "elsewhere";
  EXPECT_EQ(client.process.NetworkConfig().port, 7443);
}

TEST(MockedPlay, KeepsThePlayerOnTheDeviceWhenItStops) {
  TestClient client({.start = Start::Mocked});
  client.User().SetName("Ada");
  // Ending the session must store the name, as the new one has only the device to read it from.
  client.Restart();
  client.Online().StartPlayingMocked();
  EXPECT_EQ(client.User().Name(), "Ada");
  // No request has reached the server in either session.
  EXPECT_TRUE(client.server.headers.empty());
}

}  // namespace
}  // namespace vorn
