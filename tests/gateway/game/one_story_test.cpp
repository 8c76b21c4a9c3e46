// Some who are in a contest together play to its end and beyond, by chance. A battle may arrive
// late, a reply never, and a program begins anew. Each screen shows what its player was told. In
// the end all show the same, with all that each of them has won, unless he was told that it came
// too late.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/lists.h"
#include "gateway/game/contests_fixture.h"
#include "gateway/support/random_player.h"
#include "model/contests/reward_buckets.h"

namespace vorn {
namespace {

using Scores = std::map<std::string, int32_t>;  // by whose they are

// A player as his own screen knows the contest. Act fights one battle at a time or looks for news,
// and every request goes through Send, which passes what is heard to the Hear methods of the kind
// of contest. What he was told (Story, ToldScores) is kept apart from what he should have
// (ScoreInTime), so that the two can be compared.
class Contestant {
 public:
  Contestant(ServedClient& client, const std::string& clide, uint32_t seed)
      : client_(client), account_(client.service.NewAccount(clide)), chance_(seed) {}
  virtual ~Contestant() = default;

  const std::string& Clide() const { return account_.player->profile->clide; }

  // What he does in a few seconds; he begins no battle that would last until `end`.
  void Act(DateTime end) {
    const DateTime now = client_.Context().Now();
    if (savedTime_) {
      // While a battle is on its way he sends nothing, so there is at most one at a time, and
      // worth_ belongs to it.
      if (now < arrivalTime_) return;
      // The server gets the battle now, but with the time that has passed since it was fought. One
      // saved 10 seconds before the end with a delay of 7 minutes arrives almost 7 minutes after
      // the end and was still fought in time. The exchange empties savedTime_, which lets the next
      // battle begin.
      Send(SaveOf(account_.activeAttack->battleId), now - *std::exchange(savedTime_, std::nullopt));
      won_ += worth_;
    } else if (chance_() % 6 == 0 && now + 40s < end) {
      worth_ = Begin();
      if (worth_ == 0) return;
      // At most 39 seconds are added, and the condition above asks for more than 40 before `end`,
      // so each battle is fought in time, however late it arrives.
      savedTime_ = now + chance_() % 40 * 1s;
      const TimeSpan delays[] = {0s, 0s, 30s, 30s, 50s, 7min};
      arrivalTime_ = *savedTime_ + delays[chance_() % 6];
    } else {
      Look();
    }
  }
  // About one look in 80 is a full Sync, as from a program that begins anew, and it has to lead to
  // the same story as the polls.
  void Look() { Send(chance_() % 80 == 0 ? "type: ReqRepType_Sync reqSync {}" : kPoll); }
  // He has heard all in the end.
  void LookTwice() {
    // From here on no reply is lost. The second poll asks from the time that the first one's
    // answer has set.
    losesReplies_ = false;
    Send(kPoll);
    Send(kPoll);
  }

  // Every battle is won and counted when it is sent. What he was told came too late is taken off
  // again.
  int32_t ScoreInTime() const { return won_ - tooLate_; }
  std::vector<std::string> prizes;  // for a place
  virtual std::string Story() const = 0;
  virtual Scores ToldScores() { return scores_; }

 protected:
  static constexpr char kPoll[] = "type: ReqRepType_Poll poll {}";

  // Gives what a victory is worth, or 0 if there is nobody to fight.
  virtual int32_t Begin() = 0;
  virtual void Hear(const commands::NotificationTO& news) = 0;
  virtual void Hear(const commands::RespSync& sync) = 0;

  // Sends one request with the time up to which he has heard the news. A lost reply leaves
  // toldTime_ as it was, so the next request asks for the same news again.
  commands::BatchResp Send(const std::string& request, TimeSpan ago = 0s) {
    const auto reply = client_.Send(
        account_, fmt::format("lastNotificationsTime: {} requests {{ {} }}", toldTime_, request),
        ago);
    EXPECT_EQ(reply.status, commands::RespStatus::OK) << reply.errorMessage;
    // The caller gets the reply even if it is lost: Begin may need it to go on. The loss concerns
    // what he is shown.
    if (losesReplies_ && chance_() % 4 == 0) return reply;
    for (const VornServiceResp& response : reply.responses) {
      if (!response.respSync) continue;
      // Missed news comes before the state of the Sync, so that the newer state has the last word
      // on points and scores.
      for (const auto& missed : response.respSync->missedNotifications) HearOnce(missed);
      Hear(*response.respSync);
      toldTime_ = response.respSync->player->profile->lastPollTime;
    }
    for (const auto& news : reply.onlineNotifications) HearOnce(news);
    toldTime_ = std::max(toldTime_, reply.lastNotificationTime);
    return reply;
  }
  void StartBattle() {
    Send("type: ReqRepType_RecordOngoingBattleStart recordOngoingBattleStart { battleId: '" +
         account_.offeredAttack->battleId + "' }");
  }

  ServedClient& client_;
  gateway::Account account_;
  std::mt19937 chance_;
  Scores scores_;

 private:
  // The score that is expected comes from what Begin returned, not from the deltaEventPoints here.
  // The honour change of 10 is what a tournament battle is worth in InTournament::Begin.
  static std::string SaveOf(const std::string& battleId) {
    return "type: ReqRepType_SaveBattle reqSaveBattle { battleResult { battleId: '" + battleId +
           "' attackerWon: true attackerHonourChange: 10 deltaEventPoints: 1000 } }";
  }
  void HearOnce(const commands::NotificationTO& news) {
    // The same news can come again after a lost reply, or both as missed and as online. Counted
    // twice, it would double a prize or take a late battle off twice.
    if (!heard_.insert(news.id).second) return;
    // No battle begins in the last 40 seconds before `end`, so when word of a late one comes,
    // worth_ is still that battle's.
    if (news.systemMessage) tooLate_ += worth_;
    if (news.reward) {
      const config::BaseReward& prize = *news.reward->rewardTemplate;
      using enum config::RewardSourceType;
      if (prize.sourceType == PointsEventLeaderboard ||
          prize.sourceType == PersonalTournamentReward) {
        // As text, the prizes of two players can be compared with a plain ==.
        prizes.push_back(veskel::ToJson(prize));
      }
    }
    Hear(news);
  }

  std::optional<DateTime> savedTime_;  // of a battle that is fought, or is on its way
  DateTime arrivalTime_;
  int32_t worth_ = 0, won_ = 0, tooLate_ = 0;
  int64_t toldTime_ = 0;
  bool losesReplies_ = true;
  std::set<std::string> heard_;
};

// ---- The contests ----

class AtEvent : public Contestant {
 public:
  using Contestant::Contestant;

  std::string Story() const override { return fmt::format("{} points", points_); }
  // The event's news carries no scores of single players, so he asks for the leaderboard, through
  // Send like all else.
  Scores ToldScores() override {
    const auto reply = Send(
        "type: ReqRepType_PointsEventContributionLeaderboard "
        "contributionLeaderboard { allianceId: 'lamplighters' eventId: 'banner-days' }");
    for (const auto& row : reply.responses[0].contributionLeaderboard->leaderboard->items) {
      scores_[row.clide] = row.score;
    }
    return scores_;
  }

 private:
  int32_t Begin() override {
    Send(
        "type: ReqRepType_FindPlayerToAttack findPlayerToAttack { "
        "battleZoneId: 'event-foothills' battleType: BattleType_BTPointEvent }");
    // StartBattle finds the battle by the same offer, so the search has to come first.
    const int32_t points = account_.offeredAttack->eventPointsOnWin;
    StartBattle();
    return points;
  }
  void Hear(const commands::NotificationTO& news) override {
    if (news.pointsEventChange) points_ = news.pointsEventChange->eventParticipation->points;
  }
  void Hear(const commands::RespSync& sync) override {
    for (const auto& each : sync.pointsEventParticipations) {
      if (each.eventId == "banner-days") points_ = each.points;
    }
  }

  int32_t points_ = 0;
};

class InWar : public Contestant {
 public:
  using Contestant::Contestant;

  std::string Story() const override { return fmt::format("{} points", points_); }

 private:
  int32_t Begin() override {
    const auto reply = Send("type: ReqRepType_GetWarProgress getWarProgress {}");
    const auto& progress = reply.responses[0].getWarProgress->warProgress;
    if (progress.empty()) return 0;
    const auto& own = progress.front();
    const auto* self =
        Find(own.playerProgress, [&](const auto& each) { return each.clide == Clide(); });
    // His wins, as the server counts them, point to his next node: with 2 wins he attacks
    // nodes[2]. With as many wins as nodes there is nothing left to fight.
    if (self->wins >= std::ssize(own.nodes)) return 0;
    const auto& node = own.nodes[static_cast<size_t>(self->wins)];
    Send("type: ReqRepType_AttackContestNode attackContestNode { contestNodeId: '" + node.nodeId +
         "' }");
    StartBattle();
    return node.rewardPoints * 3;
  }
  void Hear(const commands::NotificationTO& news) override {
    if (news.contestStateChange) HearState(*news.contestStateChange);
    const auto& update = news.warProgressUpdate;
    // Updates of the other side come too, and their total would overwrite that of his own.
    if (!update || update->participantId != "lamplighters") return;
    points_ = update->pointsTotal;
    scores_[update->playerProgress->clide] = update->playerProgress->points;
  }
  void Hear(const commands::RespSync& sync) override {
    for (const model::ContestTO& state : sync.contest) HearState(state);
  }
  void HearState(const model::ContestTO& state) {
    if (!state.warProgress) return;
    points_ = state.warProgress->warProgressItems[0].points;
    for (const auto& each : state.warProgress->warProgressItems[0].playerProgress) {
      scores_[each.clide] = each.points;
    }
  }

  int32_t points_ = 0;
};

class InTournament : public Contestant {
 public:
  using Contestant::Contestant;

  void Enter() {
    Send(
        "type: ReqRepType_StartPersonalTournament "
        "startPersonalTournament { contestTemplateId: 'tournament' }");
  }
  std::string Story() const override { return result_; }
  // He has a place once he has heard of the result stage, so this is to be asked after PlayUntil.
  size_t ExpectedPrizes() const {
    const auto& result = client_.Data().GetContestById("tournament")->stages[1];
    return GetRewardsForRank(result.stageSuccessfulRewards, place_).size();
  }

 private:
  int32_t Begin() override {
    // Five battles at most. Later calls give 0, and Act lets that turn pass.
    if (++fights_ > 5) return 0;
    Send("type: ReqRepType_FindPlayerToAttack findPlayerToAttack { battleType: BattleType_BTPvP }");
    StartBattle();
    return 10;
  }
  void Hear(const commands::NotificationTO& news) override {
    if (news.contestStateChange) HearState(*news.contestStateChange);
  }
  void Hear(const commands::RespSync& sync) override {
    for (const model::ContestTO& state : sync.contest) HearState(state);
  }
  void HearState(const model::ContestTO& state) {
    if (!state.ptProgress || state.contestStage != "result") return;
    // The result may be heard more than once, by news and by Sync, so the text is built anew each
    // time.
    result_.clear();
    for (const auto& each : state.ptProgress->ptProgressItems) {
      if (each.player->profile->clide == Clide()) {
        // The rows stand in order of rank, so the second one gives place 2. `each` has to stay a
        // reference, or its address would say nothing of the row.
        place_ = 1 + (&each - state.ptProgress->ptProgressItems.data());
      }
      scores_[each.player->profile->clide] = each.points;
      result_ += fmt::format("{} {}, ", each.player->profile->clide, each.points);
    }
  }

  int fights_ = 0;
  int64_t place_ = 0;
  std::string result_;
};

// ---- How they end ----

template <class Kind>
struct Contest {
  explicit Contest(uint32_t seed) : client(ContestsTest::WithDialogs()) {
    for (const char* name : {"ada", "bo", "cy"}) {
      // Each has a chance of his own: seed 1 gives 14, 21 and 28.
      all.push_back(std::make_unique<Kind>(client, name, ++seed * 7));
      client.society.alliances.front().members.push_back({.clide = name});
    }
  }
  void PlayUntil(DateTime end, TimeSpan andFor) {
    // Skips to two minutes before the end, then plays in steps of 5 seconds. A battle arrives less
    // than 7 minutes after `end`, so the 9 minutes that the tests add let each one come in.
    client.Pass(end - 2min - client.Context().Now());
    while (client.Context().Now() < end + andFor) {
      for (auto& each : all) each->Act(end);
      client.Pass(5s);
    }
    // All have to hear the last news before the first comparison, as one player's late battle
    // changes what the others are told.
    for (auto& each : all) each->LookTwice();
    for (auto& each : all) {
      EXPECT_EQ(each->Story(), all.front()->Story()) << each->Clide();
      for (auto& other : all) {
        // A player missing from the scores is read as 0, which is right for one who has won
        // nothing in time.
        EXPECT_EQ(other->ToldScores()[each->Clide()], each->ScoreInTime())
            << each->Clide() << " as " << other->Clide() << " sees him";
      }
    }
  }

  // Declared before the contestants, who hold a reference to it, so that it outlives them.
  ServedClient client;
  std::vector<std::unique_ptr<Kind>> all;
};

TEST(OneStory, OfAnEvent) {
  for (const uint32_t seed : RandomPlaySeeds(3)) {
    SCOPED_TRACE(seed);
    Contest<AtEvent> contest(seed);
    const auto* event = Find(contest.client.Context().Live().pointsEvents,
                             [](const auto& each) { return each.id == "banner-days"; });
    contest.PlayUntil(UnixMsToDateTime(static_cast<int64_t>(event->eventEndTime)), 9min);
    for (auto& each : contest.all) {
      EXPECT_FALSE(each->prizes.empty());
      // The three are in one alliance, and so its place brings each of them the same.
      EXPECT_EQ(each->prizes, contest.all.front()->prizes);
    }
  }
}

TEST(OneStory, OfAWar) {
  for (const uint32_t seed : RandomPlaySeeds(3)) {
    SCOPED_TRACE(seed);
    Contest<InWar> contest(seed);
    contest.all.front()->Look();
    // PlayUntil passes over the first 6 hours and 7 minutes at once, and the battles fall in the
    // last two minutes.
    contest.PlayUntil(contest.client.Context().Now() + 2min + 7min + 6h, 9min);
  }
}

TEST(OneStory, OfATournament) {
  for (const uint32_t seed : RandomPlaySeeds(2)) {
    SCOPED_TRACE(seed);
    Contest<InTournament> contest(seed);
    for (auto& each : contest.all) each->Enter();
    contest.PlayUntil(contest.client.Context().Now() + 1h, 9min);
    // Each has a place of his own here, so the prizes are counted against the config and not
    // against one another's.
    for (auto& each : contest.all) EXPECT_EQ(each->prizes.size(), each->ExpectedPrizes());
  }
}

}  // namespace
}  // namespace vorn
