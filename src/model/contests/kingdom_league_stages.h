// The stages of a kingdom league, in which the user's alliance meets others of its league. Each
// round is a war, which runs as a contest of its own.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "model/contests/contest_stage.h"
#include "records/net/contest.h"

namespace vorn {

// The leader first: more wins, then more points in all wars, then less time for them.
void RankLeague(std::vector<model::KLProgressItemTO>& standings);

class KingdomLeagueStage : public ContestStageBase {
 public:
  using ContestStageBase::ContestStageBase;

  const config::KingdomLeagueConfig* LeagueConfig() const;  // null without a league
  bool IsKingdomLeagueActive() const { return IsInProgress(); }
  bool IsAwaitingWar() const;  // also after its begin, as long as there is none
  bool IsKingdomLeagueActiveAndUnseen() const { return IsInProgress() && !userHaveSeen; }

  struct EnrollCheck {
    bool canEnroll = false;
    std::string failureReason = {};  // for the player; empty also when no league is on offer
  };
  EnrollCheck CheckCanEnroll() const;

  // ---- The standings, the leader first. Each change moves them: keep an id, not an entry ----
  const std::vector<model::KLProgressItemTO>& Progresses() const { return data_.klProgressItems; }
  const model::KLProgressItemTO* FindProgress(std::string_view allianceId) const;
  int32_t GetPositionIndex(std::string_view allianceId) const;  // from 0; -1 for none
  void UpdateProgress(const model::ContestParticipantUpdateTO& update);

  // ---- The rounds, one a day ----
  std::span<const model::FixtureListTO> Fixtures() const;  // the first round first
  int32_t TotalRounds() const { return static_cast<int32_t>(Fixtures().size()); }
  int32_t DayIndex() const;  // of the current one, from 0
  bool HasNextRound() const { return DayIndex() + 1 < TotalRounds(); }
  DateTime GetStartDateForFixtureDay(int32_t dayIndex) const;  // no screen shows it yet
  // The war of this round is over.
  virtual void TryNudgeForNextRound() {}

  bool CanSendChat() const override;
  void UpdateState(const model::ContestTO& state) override;
  void OnUserAllianceChange() override;
  void PopulateAnalyticFields(AnalyticsParameters& fields) const override;

 protected:
  void StoreProgress(const model::ContestTO& state);

 private:
  void SortStandings() { RankLeague(data_.klProgressItems); }
  void SetScoreOfToday(std::string_view allianceId, int32_t score);

  model::KLProgressTO data_;
};

class KingdomLeagueNone final : public KingdomLeagueStage {
 public:
  using KingdomLeagueStage::KingdomLeagueStage;

  bool CanStartContest() const override;
};

class KingdomLeagueWaiting final : public KingdomLeagueStage {
 public:
  using KingdomLeagueStage::KingdomLeagueStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
};

class KingdomLeagueInProgress final : public KingdomLeagueStage {
 public:
  using KingdomLeagueStage::KingdomLeagueStage;

  void TryNudgeForNextRound() override;
  void StateEnteredPreSync(const model::ContestTO& pastState) override;
  void OnBattleFinished(const FinishedPvpBattle& battle) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;

  int32_t lastNudgedRound_ = -1;  // a DayIndex
};

class KingdomLeaguePost final : public KingdomLeagueStage {
 public:
  using KingdomLeagueStage::KingdomLeagueStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  std::optional<RoosterType> ResultKind(const model::ContestTO&) const override {
    return RoosterType::LeagueToldTime;
  }
  void StateEnteredLive(const model::ContestTO& state) override;
  bool ShouldNudge() const override { return !HasExpireTime() || IsExpired(); }
  void PopulateAnalyticFields(AnalyticsParameters& fields) const override;
  int32_t GetUserPositionIndex() const;
  void AnnounceResult();
};

}  // namespace vorn
