// The stages of a personal tournament: the player enrols, his next so many attacks count, and the
// players of his room are ranked by their points.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "model/contests/contest_stage.h"
#include "records/net/contest.h"

namespace vorn {

// The leader first: more points, then fewer fights for them, then less time.
void RankTournament(std::vector<model::PTProgressItemTO>& standings);

class PersonalTournamentStage : public ContestStageBase {
 public:
  using ContestStageBase::ContestStageBase;

  const config::PersonalTournamentConfig* TournamentConfig() const;  // null without a tournament

  // The standings, the leader first. Each change moves them: keep a player's id, not his entry.
  const std::vector<model::PTProgressItemTO>& Progresses() const { return progresses_; }
  const model::PTProgressItemTO* FindPlayerProgress(std::string_view clide) const;
  int32_t GetPositionIndex(std::string_view clide) const;  // from 0; -1 for none

  void UpdatePlayerProgress(const model::ContestParticipantUpdateTO& update);

  bool CanSendChat() const override;
  void UpdateState(const model::ContestTO& state) override;
  void PopulateAnalyticFields(AnalyticsParameters& fields) const override;

 protected:
  void StoreProgress(const model::ContestTO& state);
  model::PTProgressItemTO* FindEntry(std::string_view clide);
  void SortProgresses() { RankTournament(progresses_); }

 private:
  bool hasStandings_ = false;  // the server has sent some, if only an empty room
  std::vector<model::PTProgressItemTO> progresses_;
};

class PersonalTournamentNone final : public PersonalTournamentStage {
 public:
  using PersonalTournamentStage::PersonalTournamentStage;

  bool CanStartContest() const override { return CanSignUp(); }
};

class PersonalTournamentInProgress final : public PersonalTournamentStage {
 public:
  using PersonalTournamentStage::PersonalTournamentStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;
  void OnBattleFinished(const FinishedPvpBattle& battle) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
};

class PersonalTournamentPost final : public PersonalTournamentStage {
 public:
  using PersonalTournamentStage::PersonalTournamentStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  std::optional<RoosterType> ResultKind(const model::ContestTO&) const override {
    return RoosterType::TournamentToldTime;
  }
  void StateEnteredLive(const model::ContestTO& state) override;
  void AnnounceResult();
};

}  // namespace vorn
