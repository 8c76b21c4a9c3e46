// The stages of a war between the user's alliance and a rival: waiting for the rival, preparing,
// fighting, the result, finished. What is said of the user here, WarProgress says of anybody.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "model/contests/contest_stage.h"
#include "model/contests/war_progress.h"

namespace vorn {

// Who leaves an alliance in the middle of its war fights for no other until then: for 16 hours from
// when the fighting began, and less where wars are shorter than the usual six. [Unix ms]
int64_t GetEndOfWarBan(int64_t fightingStart, int64_t fightingEnd);

class WarContestStage : public ContestStageBase {
 public:
  using ContestStageBase::ContestStageBase;

  const config::AllianceWarConfig* WarConfig() const;  // null without a war
  const WarProgress& Progress() const { return progress_; }
  Event<> progressUpdated;  // by news of a player

  // ---- The user's part; null, 0 or empty while he has none ----
  const WarProgress::Side* GetProgressOfPlayerAlliance() const;
  const WarProgress::Player* FindPlayerProgress() const;
  // Which his side attacks. Screens have them from the progress; this is short for tests.
  std::span<const WarProgress::Node> GetRivalWarNodes() const;
  const config::LeagueLevelConfig* GetLeagueConfig() const;
  Alliance* GetRivalAlliance() const;
  Alliance* GetWinningAlliance() const;  // null also while the leader has too few points

  // ---- His attacks ----
  bool IsFought() const;  // what is won later no longer counts
  virtual bool CanGoToWarMap() const { return false; }
  virtual bool CanPlayerAttackNode(std::string_view /*nodeId*/) const { return false; }
  // His next one, or null. Without `checkStrikes` also when he has no strike left for it.
  virtual const WarProgress::Node* GetPlayerNodeToAttack(bool /*checkStrikes*/) const {
    return nullptr;
  }
  // The server is being asked for the battle. What it costs stays spent, whatever the answer: only
  // where the question itself has failed his progress is again what it was.
  virtual void OnPlayerStartAttackNode(std::string_view /*nodeId*/) {}
  void TakeBackAttack(const WarProgress::Player& before);
  // Before OnBattleFinished.
  void ScorePointsForWinningNode(std::string_view nodeId);
  bool StartsByRequest() const override { return false; }  // but as a round of the league

  void UpdatePlayerProgress(const model::WarPlayerProgressUpdateTO& update);

  bool Forfeit() const override;
  bool CanSendChat() const override;
  void UpdateState(const model::ContestTO& state) override;
  void OnUserAllianceChange() override;
  void PopulateAnalyticFields(AnalyticsParameters& fields) const override;

 protected:
  void StoreProgress(const model::ContestTO& state);
  bool IsUserLeftOut() const;
  void NudgeLeagueRound();

  WarProgress progress_{WarConfig() ? WarConfig()->maxStrikes : 0};

 private:
  Alliance* GetSharedAlliance(const WarProgress::Side* side) const;
};

class WarStageNone : public WarContestStage {
 public:
  using WarContestStage::WarContestStage;

  bool CanStartContest() const override;
  const config::MavelAsset* GetUiPanelAsset() const override;
};

class WarStageWaiting final : public WarContestStage {
 public:
  using WarContestStage::WarContestStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
};

class WarStagePre final : public WarContestStage {
 public:
  using WarContestStage::WarContestStage;

  void StateEnteredPreSync(const model::ContestTO& pastState) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
};

class WarStageInProgress final : public WarContestStage {
 public:
  using WarContestStage::WarContestStage;

  bool HaveStrikesRemaining() const;

  bool CanGoToWarMap() const override { return true; }
  bool CanPlayerAttackNode(std::string_view nodeId) const override;
  const WarProgress::Node* GetPlayerNodeToAttack(bool checkStrikes) const override;
  void OnPlayerStartAttackNode(std::string_view nodeId) override;
  bool ShowNotEnrolledDialog() const override { return IsUserLeftOut(); }
  void StateEnteredPreSync(const model::ContestTO& pastState) override;
  void OnBattleFinished(const FinishedPvpBattle& battle) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
  const WarProgress::Node* NextNode() const;
};

class WarStagePost final : public WarContestStage {
 public:
  using WarContestStage::WarContestStage;

  bool CanGoToWarMap() const override { return true; }
  bool ShowNotEnrolledDialog() const override { return !FindPlayerProgress(); }
  void UpdateState(const model::ContestTO& state) override;
  void StateEnteredPreSync(const model::ContestTO& pastState) override;
  void RetellInChat(const model::ContestTO& pastState) override;

 private:
  void StateEnteredLive(const model::ContestTO& state) override;
  void PostResult(const model::ContestTO& state, bool isOld) const;
};

// It offers the next war, as the idle stage does.
class WarStageFinished final : public WarStageNone {
 public:
  using WarStageNone::WarStageNone;

  bool ShowNotEnrolledDialog() const override { return IsUserLeftOut(); }
  void UpdateState(const model::ContestTO& state) override;
};

}  // namespace vorn
