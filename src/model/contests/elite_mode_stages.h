// The stages of the elite mode, for players whose honour has reached its threshold. Each day costs
// honour: who keeps enough goes on to the next, the others drop out into a cool-down.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "model/contests/contest_stage.h"

namespace vorn {

class GameData;

// Days beyond the last configured one are like that one. Null for a contest without days.
const config::ContestStage* FindEliteDay(const config::ContestTemplate& contest, int32_t round);
// To stand at the threshold once the day is paid for.
int32_t GetRequiredHonour(const GameData& data, const config::ContestStage& day);
// The highest day that he has ever reached.
inline constexpr std::string_view kBestEliteDayStat = "elite-best-streak";
void KeepBestEliteDay(UserProfile& user, int32_t round);

class EliteModeStage : public ContestStageBase {
 public:
  using ContestStageBase::ContestStageBase;

  const config::EliteModeConfig* EliteConfig() const;  // null without a contest

  int32_t CurrentRound() const { return currentRound_; }  // the day, from 1; 0 before the first
  int32_t BestStreak() const;                             // the highest day ever reached
  int32_t GetRequiredHonor() const;                       // on this day
  // Null without a contest too.
  const config::ContestStage* GetContestStageFromRound(int32_t round) const;
  // The day whose end he is told of, for the stage may have gone on since.
  struct FinishedDay {
    int32_t round = 0;
    DateTime end;
  };
  const FinishedDay& ToldDay() const { return toldDay_; }

  // What the player is called on to do.
  virtual bool ContextualButtonEnabled() const = 0;
  virtual std::string GetContextualButtonText() const = 0;

 protected:
  std::optional<RoosterType> ResultKind(const model::ContestTO& state) const override;
  // That day is over: it is paid for, and the player hears how it went.
  void FinishDay(const ContestStageBase& day);
  void QueueFinishedDay();

  int32_t currentRound_ = 0;

 private:
  FinishedDay toldDay_;
};

class EliteModeNone final : public EliteModeStage {
 public:
  using EliteModeStage::EliteModeStage;

  bool CanStartContest() const override { return CanSignUp(); }
  bool ContextualButtonEnabled() const override { return CanStartContest(); }
  std::string GetContextualButtonText() const override;
  void OnBattleFinished(const FinishedPvpBattle& battle) override;

 private:
  void Invite();
};

class EliteModeInProgress final : public EliteModeStage {
 public:
  using EliteModeStage::EliteModeStage;

  bool ContextualButtonEnabled() const override { return true; }
  std::string GetContextualButtonText() const override;
  void UpdateState(const model::ContestTO& state) override;
  void TransitionLiveFrom(ContestStageBase& previous, const model::ContestTO* state) override;
  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  void QueueBegunDay();
};

class EliteModePost final : public EliteModeStage {
 public:
  using EliteModeStage::EliteModeStage;

  bool ContextualButtonEnabled() const override { return false; }
  std::string GetContextualButtonText() const override;
  void UpdateState(const model::ContestTO& state) override;
  void TransitionLiveFrom(ContestStageBase& previous, const model::ContestTO* state) override;
  void StateEnteredPreSync(const model::ContestTO& pastState) override;
};

}  // namespace vorn
