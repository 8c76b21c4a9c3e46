// A player who takes part in contests, and who hears of them.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "gateway/game/battles/squad_tactics.h"
#include "gateway/game/served_client.h"
#include "gateway/testing/player_differences.h"
#include "model/contests/contest_announcement.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/events/user_event_points.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/contests/contest_commands.h"
#include "net/commands/session/sync_commands.h"
#include "records/config/ui.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

using namespace std::chrono_literals;
using config::ResourceType;

// Tests act through the client and then compare a string of announcements, so the order of events
// is checked along with their number. The clock moves only when a test passes time.
struct ContestsTest : testing::Test {
  ContestsTest() { Listen(); }

  // With the default of no time it just asks for news.
  void Poll(TimeSpan after = 0s) {
    client.Pass(after);
    PollCommand::Request(client.Online());
    client.Flush();
    client.Flush();  // what the news has led to
  }
  // Listen comes after the login, because it subscribes on the context that the client has by
  // then, and before the frames, so that whatever these announce is recorded. Announcements not
  // yet taken stay in the string.
  void LogIn() {
    client.LogInAgain();
    Listen();
    client.RunFrames(2);
  }
  void Start(const std::string& contest) {
    StartContestCommand::Request(client.Online(), *client.Data().GetContestById(contest));
    client.Flush();
  }
  const std::string& StageOf(config::ContestType type) {
    return client.User().Contests().Get(type).StageTemplate().id;
  }
  int32_t Stock(ResourceType type) { return client.User().resources.Get(type); }

  // The battle is returned unfought, so a test can let time pass between the search and the fight.
  std::unique_ptr<TileWorld> FindBattle() {
    FindPlayerToAttackPvPCommand search(client.Online(), &client.Data().battleZoneConfig.front());
    const VornServiceResult found = search.Execute();
    client.Flush();
    return std::make_unique<TileWorld>(search.MakeWorldSetup(found));
  }
  // A battle that isn't over within 4000 ticks fails the assertion. That leaves only this
  // function: the calling test goes on, without the two flushes.
  void Fight(TileWorld& battle) {
    DeploySquad(battle, 0.5);
    ASSERT_TRUE(TickBattle(battle, 4000));
    client.Flush();
    client.Flush();
  }

  // It may hear late how things stand. That is no reason to restart it.
  void ExpectAnswers(std::initializer_list<std::string> requests) {
    // Each text starts with the rest of the type's name, followed by the body: "PayToSkipContest
    // payToSkipContest { … }" becomes "type: ReqRepType_PayToSkipContest payToSkipContest { … }".
    // Each goes in a batch of its own, so a failure names its request.
    for (const std::string& request : requests) {
      const auto reply = client.Send("requests { type: ReqRepType_" + request + "}");
      ASSERT_EQ(reply.status, commands::RespStatus::OK) << request << reply.errorMessage;
      EXPECT_EQ(reply.responses.at(0).status, commands::RespStatus::OK) << request;
    }
  }

  // Since this was last asked: the dialogs that were due, by their kind.
  std::string TakeAnnouncements() { return std::exchange(announcements_, {}); }
  size_t CountRewards(config::RewardSourceType source) {
    return static_cast<size_t>(std::ranges::count_if(
        client.User().Records().recentRewards,
        [&](const auto& reward) { return reward->rewardTemplate->sourceType == source; }));
  }
  // The flush has to come before the snapshot, or steps still waiting to be sent would show up as
  // differences.
  void ExpectTheSameAfterALogin() {
    client.User().EventPoints().Update();  // as each frame of the game does
    client.Flush();
    const model::PlayerTO before = client.User().PopulateToTO();
    LogIn();
    EXPECT_EQ(PlayerDifferences(before, client.User().PopulateToTO()), "");
    EXPECT_EQ(client.TakeComplaints(), "");
    EXPECT_FALSE(client.Incident());
  }

  // Clears the requirements so that the player may see and enter the contests at once, and gives
  // their dialogs an asset that exists.
  static TestClientOptions WithDialogs() {
    return {.moreConfig = R"(mavelAssets { id: "a-dialog" })",
            .editConfig = [](config::GameConfig& game) {
              game.uiConfig->contestFinishedDialog_id = "a-dialog";
              for (config::ContestTemplate& contest : game.contests) {
                contest.displayRequirements_id.clear();
                contest.enrollRequirements_id.clear();
                // Null for contests of another kind, which have no stage dialogs to set.
                auto* elite = veskel::As<config::EliteModeConfig>(contest.contestConfig.get());
                if (!elite) continue;
                elite->wonStageDialog_id = elite->lostStageDialog_id = "a-dialog";
              }
            }};
  }

  // Declared before the subscription, and so destroyed after it.
  ServedClient client{WithDialogs()};

 private:
  void Listen() {
    listening_ =
        client.Context().events.contestAnnounced.Subscribe([this](const ContestAnnouncement& news) {
          using enum ContestAnnouncement::Kind;
          // The space at the end of each name keeps a sequence readable, as in "begun won begun ".
          // A kind that is missing here makes at() throw, so a new kind needs its entry.
          static const std::map<ContestAnnouncement::Kind, std::string> kNames = {
              {StageEntered, "stage "},
              {WarStarted, "war "},
              {TournamentResult, "result "},
              {LeagueResult, "league result "},
              {EliteInvitation, "invitation "},
              {EliteDayBegun, "begun "},
              {EliteDayWon, "won "},
              {EliteDayLost, "lost "}};
          announcements_ += kNames.at(news.kind);
        });
  }

  std::string announcements_;
  Subscription listening_;
};

}  // namespace vorn
