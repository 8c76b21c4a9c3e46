// One contest of each type, and a player of the alliance "amber" who hears of them.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "model/alliance/alliance.h"
#include "model/alliance/alliance_registry.h"
#include "model/army/troops/demo_army.h"
#include "model/chat/chats_manager.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "records/net/contest.h"
#include "records/support/text_records.h"

namespace vorn {

// Each stage with an end lasts an hour.
inline constexpr std::string_view kContestsConfig = R"(
  mavelAssets { id: "war-cry" } mavelAssets { id: "podium" } mavelAssets { id: "invitation" }
  mavelAssets { id: "dawn" } mavelAssets { id: "won" } mavelAssets { id: "lost" }
  requirements { id: "veteran" [com.tavrin.vorn.config.statRequirement] { stat_id: "age" value: 1 } }
  contests {
    id: "war" type: ContestType_War minScoreRequired: 10
    contestConfig { [com.tavrin.vorn.config.allianceWarConfig] { maxStrikes: 3 } }
    stages { id: "none" type: ContestStageType_ContestStageNone }
    stages { id: "waiting" type: ContestStageType_ContestStageWaiting }
    stages { id: "pre" type: ContestStageType_ContestStagePre envDurationSeconds { value: 3600 } }
    stages { id: "fight" type: ContestStageType_ContestStageInProgress
             envDurationSeconds { value: 3600 } notificationDialog_id: "war-cry" }
    stages { id: "post" type: ContestStageType_ContestStagePost envDurationSeconds { value: 3600 } }
    stages { id: "finished" type: ContestStageType_ContestStageFinished }
  }
  contests {
    id: "cup" type: ContestType_PersonalTournament enrollRequirements_id: "veteran"
    contestConfig { [com.tavrin.vorn.config.personalTournamentConfig] {
      fightsForScoring: 2 finishedDialog_id: "podium" } }
    stages { id: "fight" type: ContestStageType_ContestStageInProgress
             envDurationSeconds { value: 3600 } }
    stages { id: "post" type: ContestStageType_ContestStagePost envDurationSeconds { value: 3600 }
             stageSuccessfulRewards { minRank: 1 maxRank: 1 }
             stageSuccessfulRewards { minRank: 2 maxRank: 3 } }
    stages { id: "finished" type: ContestStageType_ContestStageFinished }
  }
  contests {
    id: "league" type: ContestType_KingdomLeague
    contestConfig { [com.tavrin.vorn.config.kingdomLeagueConfig] { allianceWarConfig_id: "war" } }
    stages { id: "waiting" type: ContestStageType_ContestStageWaiting }
    stages { id: "fight" type: ContestStageType_ContestStageInProgress }
    stages { id: "post" type: ContestStageType_ContestStagePost notificationDialog_id: "podium" }
    stages { id: "finished" type: ContestStageType_ContestStageFinished }
  }
  contests {
    id: "elite" type: ContestType_EliteMode
    contestConfig { [com.tavrin.vorn.config.eliteModeConfig] {
      stageBegunDialog_id: "dawn" wonStageDialog_id: "won" lostStageDialog_id: "lost"
      invitationDialog_id: "invitation" } }
    stages { id: "day1" type: ContestStageType_ContestStageInProgress postHonourAdjust: -10
             envDurationSeconds { value: 3600 } }
    stages { id: "day2" type: ContestStageType_ContestStageInProgress postHonourAdjust: -20
             envDurationSeconds { value: 3600 } }
    stages { id: "post" type: ContestStageType_ContestStagePost envDurationSeconds { value: 3600 } }
    stages { id: "finished" type: ContestStageType_ContestStageFinished }
  })";

// The rival has the same name. The player, "me", has yet to win the first of two nodes.
inline constexpr std::string_view kWarProgress = R"(warProgress {
    warProgressItems {
      alliance { id: "basalt" name: "Amber" } points: 20 lastScoreChangeTS: 5
      nodes { nodeId: "ours" } playerProgress { clide: "foe" } }
    warProgressItems {
      alliance { id: "amber" name: "Amber" } points: 20 lastScoreChangeTS: 9
      nodes { nodeId: "gate" rewardPoints: 5 clide: "foe" playerName: "Foe" }
      nodes { nodeId: "keep" rewardPoints: 7 }
      playerProgress { clide: "me" name: "Me" morale: 5 }
      playerProgress { clide: "pal" name: "Pal" wins: 1 strikes: 2 points: 10
                       progress { nodeId: "gate" attempts: 2 lastBattleId: "b7" } } } })";

// The rows are out of order, so the standings have to sort them. "best" leads with 12 points; of
// the three with 9, "me" comes first through the fight left, then "fast" with 20 seconds before
// "slow" with 80. The row with 1 point has no player, so whoever reads a name must test for one.
inline constexpr std::string_view kCupProgress = R"(ptProgress {
    ptProgressItems { player { profile { clide: "slow" } } points: 9 secondsToAchieveScore: 80 }
    ptProgressItems { player { profile { clide: "fast" } } points: 9 secondsToAchieveScore: 20 }
    ptProgressItems { player { profile { clide: "me" } } points: 9 fightsRemaining: 1 }
    ptProgressItems { points: 1 }
    ptProgressItems { player { profile { clide: "best" } } points: 12 } })";

// In its second round.
inline constexpr std::string_view kLeagueProgress = R"(klProgress {
    klProgressItems { alliance { id: "amber" } wins: 1 totalRaidPoints: 30 secondsToAchieveScore: 9 }
    klProgressItems { alliance { id: "chalk" } wins: 0 totalRaidPoints: 90 }
    klProgressItems { alliance { id: "basalt" } wins: 1 totalRaidPoints: 30 secondsToAchieveScore: 4 }
    fixtures { currentRound: 2
      fixtureList { round: 2 fixtures { participantId1: "basalt" participantId2: "amber" } }
      fixtureList { round: 1 fixtures { participantId1: "amber" participantId2: "chalk" } } } })";

// The round counts on beyond the configured days: from round 3 the stage is still "day2".
inline std::string EliteDay(int round) {
  return "eliteProgress { currentRound: " + std::to_string(round) + " }";
}

// The contest's id is "the-war" for the template "war".
inline model::ContestTO ContestState(std::string_view contest, std::string_view stage,
                                     DateTime start, std::string_view progress = {}) {
  // The progress is parsed first and the fields below are set over it, so the text cannot change
  // them. An empty text gives a state without progress.
  auto state = FromText<model::ContestTO>(progress);
  // Updates and notifications go by this id, while the template id finds the config, so a test
  // that mixes up "the-league" and "league" misses its contest.
  state.id = "the-" + std::string(contest);
  state.contestTemplateId = contest;
  state.contestStage = stage;
  // The end of a stage follows from this start and its envDurationSeconds.
  state.stageStartTime = DateTimeToUnixMs(start);
  return state;
}

// Built on first use and shared by all players of a test program, hence const. The threshold of
// 1000 is what the honour figures in the elite tests are measured against.
inline const GameData& ContestGame() {
  static const GameData data(FromText<config::GameConfig>(
      std::string(kContestsConfig) + "globals { eliteModeHonourThreshold: 1000 }"));
  return data;
}

// A demo player whose screen and actions are replaced by recorders. A test feeds in states through
// Load or Live, then reads what came of them through LookUp and TakeNudges, which both empty what
// they hand out. The listeners keep a pointer to this object, so it must stay where it was built.
struct ContestPlayer : DemoPlayer {
  // What is queued waits for LookUp.
  struct Ui : PlayerUi {
    // The name and the priority are dropped: callbacks run in the order they were queued, so these
    // tests say nothing about priorities.
    void QueueNonBattle(std::function<void()> callback, std::string_view, Priority) override {
      waiting.push_back(std::move(callback));
    }
    // Kept apart because LookUp runs these after the others, whichever was queued first.
    void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
      waitingForHome.push_back(std::move(callback));
    }
    bool IsShowingEliteMode() override { return showsEliteMode; }

    std::vector<std::function<void()>> waiting, waitingForHome;
    bool showsEliteMode = false;
  };

  struct Actions : PlayerActions {
    void NudgeContest(UserProfile&, const std::string& contestId, const config::ContestTemplate&,
                      const config::ContestStage& stage) override {
      // For example, "the-league@fight" for the contest "the-league" in its stage "fight".
      nudges.push_back(contestId + "@" + stage.id);
    }
    std::vector<std::string> nudges;
  };

  // The recorders go in before the player is filled, so nothing reaches the ports they replace.
  // "me" and "amber" are the ids that the progress texts use for the player's own rows. Listen
  // comes last, which keeps news of the setup itself out of the first LookUp.
  ContestPlayer() : DemoPlayer(ContestGame()) {
    context.ports.ui = std::make_unique<Ui>();
    context.ports.actions = std::make_unique<Actions>();
    user.PopulateFromTO(FromText<model::PlayerTO>(R"(profile { clide: "me" })"), false);
    user.JoinAlliance(context.Alliances().GetOrCreate("amber", "Amber"), nullptr);
    Listen();
  }

  UserContests& Contests() { return user.Contests(); }
  // The cast holds only while the port is the Ui set in the constructor; a test that puts in
  // another one must not call this.
  Ui& Screen() { return static_cast<Ui&>(context.Ui()); }
  std::vector<std::string> TakeNudges() {
    return std::exchange(static_cast<Actions&>(context.Actions()).nudges, {});
  }

  // Of a stage that begins now.
  model::ContestTO State(std::string_view contest, std::string_view stage,
                         std::string_view progress = {}) const {
    // Takes the clock at the moment of the call; moving now afterwards makes the stage older.
    return ContestState(contest, stage, now, progress);
  }
  // The state that the player starts from. A cup loaded in "fight" leaves LookUp empty, so what a
  // test hears afterwards comes from its later steps.
  void Load(const model::ContestTO& state) {
    Contests().UpdateState(state, ContestStateUpdatePeriod::Load);
  }
  void Live(const model::ContestTO& state) {
    Contests().UpdateState(state, ContestStateUpdatePeriod::Live);
  }

  // The player has an eye for his news. Gives all since the last time, a blank between two:
  // analytics events by their names, lines of the chat in quotes, announcements as "[dialog]".
  std::string LookUp() {
    // The list is taken out before it runs, so a callback that queues another one does not change
    // the list being walked. Such a late callback waits for the next LookUp, unless the first loop
    // queues it for home: then the second loop still runs it.
    for (const auto& callback : std::exchange(Screen().waiting, {})) callback();
    for (const auto& callback : std::exchange(Screen().waitingForHome, {})) callback();
    // What was told at once stands before what had to wait, since news_ is filled in the order of
    // the events.
    return std::exchange(news_, {});
  }

  AnalyticsParameters lastTracked;
  // Null until the first announcement. It does not own the stage, so use it only while the
  // contests still hold that stage.
  ContestStageBase* lastAnnounced = nullptr;

 private:
  void Listen() {
    // Each listener copies this lambda, because it is local and they outlive the call to Listen.
    const auto tell = [this](const std::string& text) {
      news_ += (news_.empty() ? "" : " ") + text;
    };
    subscriptions_.push_back(context.events.analytics.Subscribe(
        [this, tell](const std::string& event, const AnalyticsParameters& parameters) {
          lastTracked = parameters;
          tell(event);
        }));
    subscriptions_.push_back(context.Chat().added.Subscribe(
        [tell](ChatChannel&, ChatItem& line) { tell("'" + line.GetBasicText() + "'"); }));
    subscriptions_.push_back(
        context.events.contestAnnounced.Subscribe([this, tell](const ContestAnnouncement& news) {
          lastAnnounced = &news.stage;
          // An announcement may come without a dialog; it then reads "[main]".
          tell("[" + (news.dialog ? news.dialog->id : "main") + "]");
        }));
  }

  KeysAsTexts texts_;
  std::string news_;
  // Declared last and so destroyed first, while the news_ that the listeners write to still
  // exists.
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
