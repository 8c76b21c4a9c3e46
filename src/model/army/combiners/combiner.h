// One combiner of the player: a giant that several troops of a faction form together. Its unlock,
// its levels and its ranks each take time, after which the player finishes the step.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class PlayerCombiners;

class Combiner {
 public:
  enum class UnlockState : uint8_t {
    Locked,
    CanBeUnlocked,
    Unlocking,
    CanCompleteUnlock,
    Unlocked
  };
  enum class LevelUpState : uint8_t { None, LevelingUp, ReadyToComplete, MaxLevel };
  enum class RankUpState : uint8_t { None, CouldStartRankUp, RankingUp, ReadyToComplete, MaxRank };

  // `levelTO` is the player's record of it, which the owner keeps; null as long as it is locked.
  Combiner(PlayerCombiners& owner, const config::CombinerIdentity& identity,
           model::CombinerLevelTO* levelTO);

  // For the scene that shows it: it is to stand combined now, or apart.
  Event<> backgroundCombine;
  Event<> backgroundDecombine;

  const config::CombinerIdentity& IdentityTemplate() const { return identity_; }
  const model::CombinerLevelTO* LevelTO() const { return levelTO_; }

  // ---- Where it stands. The first two are as of the last update. ----
  UnlockState UnlockStatus() const { return unlockStatus_; }
  LevelUpState LevelUpStatus() const { return levelUpStatus_; }
  RankUpState RankUpStatus() const;
  bool Unlocked() const { return unlockStatus_ == UnlockState::Unlocked; }
  bool ReadyToUse() const;  // unlocked, and neither its level nor its rank is being raised
  void UpdateState();
  // Updates while a time is running. Screens call it when a countdown ends.
  void CheckIfReadyToUpdateState();
  // The player has been shown the last level-up. One that he has begun since goes on.
  void LevelUpViewed();

  // When the step under way ends, or the last one ended.
  std::optional<DateTime> UnlockTime() const;
  std::optional<DateTime> LevelUpFinishTime() const;
  std::optional<DateTime> RankUpFinishTime() const;

  bool ShouldBeCombinedInBackground() const { return ReadyToUse(); }
  bool ShouldBeHolographicInBackground() const { return unlockStatus_ == UnlockState::Locked; }

  // ---- Level and stars. Null when there is none. ----
  const config::CombinerLevelTemplate* LevelTemplate() const { return levelTemplate_; }
  const config::CombinerLevelTemplate* GetNextLevelTemplate() const;
  const config::CombinerLevelTemplate* GetLevelTemplateAtNextRank() const;
  const config::CombinerStarLevelTemplate* StarTemplate() const;
  const config::CombinerStarLevelTemplate* GetNextStarLevelTemplate() const;
  int32_t GetStarRating() const;
  config::ResourceType SparkCurrency() const;  // what level-ups cost at this rank

  // ---- The troops that form it: for each identity the player's line with the most stars ----
  bool UsesTroop(const config::TroopIdentityTemplate* identity) const;
  bool UsesThisTroop(const config::TroopUpgradePath* path) const;
  const config::TroopUpgradePath* GetCurrentTroopUpgradePath(
      const config::TroopIdentityTemplate* identity) const;
  int32_t GetNumTroopsUnlocked(int32_t stars) const;  // with at least so many

  // ---- After an activation the next one has another price for a time ----
  DateTime ReactivationTime() const;
  bool IsInReactivationTime() const;

 private:
  friend PlayerCombiners;  // makes the player's steps and tells of them

  // Times in Unix ms. False, and nothing changed, when it isn't time for that step.
  bool StartUnlock(int64_t unlockTime);
  bool CompleteUnlock(int64_t unlockTime);
  bool StartLevelUp(int64_t startTime);
  bool CompleteLevelUp(int64_t finishTime);
  bool StartRankUp(int64_t startTime);
  bool CompleteRankUp();

  const std::vector<const config::TroopUpgradePath*>& GetCurrentTroops() const;

  // Whether it has changed.
  bool UpdateUnlockState();
  bool UpdateLevelUpState(bool viewed = false);

  void ResolveLevelTemplate();
  int32_t MinimumStarRating() const;
  bool CanStartRankUp() const;
  void WarnOfWrongState() const;
  const GameData& Data() const;
  int64_t NowMs() const;

  PlayerCombiners& owner_;
  const config::CombinerIdentity& identity_;
  model::CombinerLevelTO* levelTO_;
  const config::CombinerLevelTemplate* levelTemplate_ = nullptr;
  mutable std::vector<const config::TroopUpgradePath*> currentPaths_;
  mutable std::optional<uint64_t> troopsVersion_;  // of the player's troops that these are from
  UnlockState unlockStatus_ = UnlockState::Locked;
  LevelUpState levelUpStatus_ = LevelUpState::None;
};

std::string_view Name(Combiner::UnlockState state);

}  // namespace vorn
