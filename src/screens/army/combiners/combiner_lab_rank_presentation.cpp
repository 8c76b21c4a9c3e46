/*
 * Works out what the rank side shows and does for one combiner, which is first unlocked and then
 * ranked up star by star. Unlock status is looked at before rank status, and a running timer
 * before both, so that costs, requirements and click agree on which operation is meant.
 * ButtonClick either skips the running operation or starts the next one. A start passes through
 * the requirements and ends in a callback that finds the combiner again and repeats the checks
 * before a command is queued.
 */
#include "screens/army/combiners/combiner_lab_rank_presentation.h"

#include <algorithm>
#include <chrono>
#include <memory>

#include "config/entities/combiners.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/user_profile.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/combiner_commands.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_lab_rules.h"
#include "session/session.h"

namespace vorn {
namespace {

using UnlockState = Combiner::UnlockState;
using LevelUpState = Combiner::LevelUpState;
using RankUpState = Combiner::RankUpState;

// For states in which nothing can be started: the predicate carries a caption for the button and
// no real condition.
PredicatePtr Never(std::string_view key, std::string_view fallback) {
  return std::make_shared<FalseDummyPredicate>(Lang::Tran(key, fallback));
}

}  // namespace

// ---- Who it is ----

int32_t CombinerLabRankPresentation::StarsToReach() const {
  // Before combining, the members must match the combiner's own rating; afterwards, the next rank.
  // With a rating of 2 and a next rank of 3, an unlocked combiner gives 3, a locked one 2. At the
  // top rank the rating itself comes back.
  const config::CombinerStarLevelTemplate* next =
      combiner_.Unlocked() ? combiner_.GetNextStarLevelTemplate() : nullptr;
  return next ? next->stars : combiner_.GetStarRating();
}

std::vector<CombinerMemberDisplay> CombinerLabRankPresentation::GetCombinerMemberDisplay() const {
  std::vector<CombinerMemberDisplay> members;
  for (const auto* identity : combiner_.IdentityTemplate().requiredTroopIdentities()) {
    const config::TroopUpgradePath* owned = combiner_.GetCurrentTroopUpgradePath(identity);
    // An identity may be null here; then no path is needed, and the member counts as locked only
    // if the player owns none.
    const config::TroopUpgradePath* needed =
        identity ? GetMinimumUpgradePath(Data(), *identity, StarsToReach()) : nullptr;
    // If 3 stars are needed and the player's troop has 2, the member is locked and the needed
    // 3-star path is shown. With 4 stars his own path is shown.
    const bool isLocked = !owned || (needed && owned->troopStars < needed->troopStars);
    members.push_back({isLocked ? needed : owned, isLocked});
  }
  return members;
}

std::vector<TechniquePresentation> CombinerLabRankPresentation::GetTechniques() const {
  const config::CombinerIdentity& identity = combiner_.IdentityTemplate();
  const auto* top = GetMaxStarLevelTemplate(&identity);
  std::vector<TechniquePresentation> techniques;
  if (!top) return techniques;
  for (const config::TechniqueTemplate* technique : top->techniques()) {
    // One entry is pushed per round, so techniques.size() is the index of the current technique. A
    // rank with more techniques than that index has it, and the lowest such rank gives the stars.
    // If ranks 1, 2 and 3 have 1, 1 and 2 techniques, the first comes with 1 star and the second
    // with 3. This holds as long as the ranks list their techniques in the same order.
    int32_t stars = top->stars;
    for (const config::CombinerStarLevelTemplate& rank : identity.starLevels) {
      if (rank.techniques().size() > techniques.size()) stars = std::min(stars, rank.stars);
    }
    // A combiner not yet unlocked has no technique available, even where its rating would reach
    // the stars.
    techniques.push_back(
        {technique, stars, combiner_.Unlocked() && stars <= combiner_.GetStarRating()});
  }
  return techniques;
}

bool CombinerLabRankPresentation::CanGetMoreBots() const {
  return combiner_.Unlocked() && combiner_.RankUpStatus() == RankUpState::None;
}

// ---- The time that runs ----

std::optional<DateTime> CombinerLabRankPresentation::TimerOperationFinishAt() const {
  if (combiner_.UnlockStatus() == UnlockState::Unlocking) return combiner_.UnlockTime();
  if (combiner_.RankUpStatus() == RankUpState::RankingUp) return combiner_.RankUpFinishTime();
  return {};
}

std::string CombinerLabRankPresentation::TimerTitleText() const {
  // Also asked while no timer runs; the title is then the one for ranking up.
  if (combiner_.UnlockStatus() == UnlockState::Unlocking) {
    return Lang::Tran("unlocking-combiner-countdown-title", "Combining...");
  }
  return Lang::Tran("ranking-up-combiner-countdown-title", "Ranking Up...");
}

// ---- The button ----

std::string CombinerLabRankPresentation::ButtonText() const {
  return combiner_.Unlocked() ? Lang::Tran("combiner-rank-up", "Rank Up")
                              : Lang::Tran("combiner-unlock", "Combine");
}

std::vector<config::Resource> CombinerLabRankPresentation::ShowOperationCosts() const {
  // Comes first because a running operation is paid for by its remaining time, not by the unlock
  // or rank costs below.
  if (const auto finishAt = TimerOperationFinishAt()) return {CombinerLab::SkipTimeCost(*finishAt)};
  if (!combiner_.Unlocked()) return combiner_.IdentityTemplate().unlockCosts;
  const config::CombinerStarLevelTemplate* next = combiner_.GetNextStarLevelTemplate();
  return next ? next->costs : std::vector<config::Resource>();
}

PredicatePtr CombinerLabRankPresentation::CombineButtonRequirements() const {
  // Another combiner's upgrade blocks this one in whatever state it is, so it is reported ahead of
  // the combiner's own status.
  if (PredicatePtr other = CombinerLab::FindOtherUpgrade(combiner_)) return other;
  const config::CombinerIdentity& identity = combiner_.IdentityTemplate();
  switch (combiner_.UnlockStatus()) {
    case UnlockState::Locked:
    case UnlockState::CanCompleteUnlock:
      return Never("combiner-unlock", "Combine");
    case UnlockState::CanBeUnlocked:
      return GetUnlockPredicate(User(), identity);
    case UnlockState::Unlocking:
      // Null stands for no requirement: while time runs the button offers a skip, not a start.
      // RankingUp below does the same.
      return nullptr;
    case UnlockState::Unlocked:
      break;
  }
  switch (combiner_.RankUpStatus()) {
    case RankUpState::None:
      return Never("button-getmorebots", "Get More Bots");
    case RankUpState::CouldStartRankUp:
      // The predicate is asked for the next star, so a combiner with 2 stars is checked for 3.
      return combiner_.ReadyToUse()
                 ? GetRankUpPredicate(User(), identity, combiner_.GetStarRating() + 1)
                 : Never("combiner-rankup", "Rank Up");
    case RankUpState::RankingUp:
      return nullptr;
    case RankUpState::ReadyToComplete:
      return Never("combiner-rankup", "Rank Up");
    case RankUpState::MaxRank:
      break;
  }
  return Never("combiner-rankup-max", "Maximum Rank");
}

std::string CombinerLabRankPresentation::PotentialTimeString() const {
  const int32_t unlockSeconds = combiner_.IdentityTemplate().unlockTimeInSeconds;
  if (unlockSeconds < 1) return {};
  const auto text = [](int32_t seconds) {
    return CreateDurationString(std::chrono::seconds(seconds));
  };
  const UnlockState unlock = combiner_.UnlockStatus();
  // The unlock time is shown even while the combiner is still Locked, before it could be started.
  // Rank-up time, by contrast, waits until a rank-up could begin.
  if (unlock == UnlockState::Locked || unlock == UnlockState::CanBeUnlocked) {
    return text(unlockSeconds);
  }
  const bool couldStart = combiner_.RankUpStatus() == RankUpState::CouldStartRankUp;
  const config::CombinerStarLevelTemplate* next = combiner_.GetNextStarLevelTemplate();
  if (!couldStart || !combiner_.ReadyToUse() || !next) return {};
  return CombinerLab::DescribeTimeAway(text(next->rankUpTimeSeconds));
}

bool CombinerLabRankPresentation::CanStart() const {
  // These are the two possible starts, combining and ranking up; the callback in ButtonClick uses
  // the same test on the combiner it finds.
  return combiner_.UnlockStatus() == UnlockState::CanBeUnlocked ||
         (combiner_.ReadyToUse() && combiner_.RankUpStatus() == RankUpState::CouldStartRankUp);
}

void CombinerLabRankPresentation::ButtonClick() const {
  if (TimerOperationFinishAt()) {
    const auto finishAt = [](const Combiner& asked) {
      return CombinerLabRankPresentation(asked).TimerOperationFinishAt();
    };
    return CombinerLab::SkipTime(combiner_, finishAt, [](const Combiner& running) {
      // Unlocked tells which timer is being skipped: an unlocked combiner can only be ranking up
      // here, any other is still being combined.
      running.Unlocked() ? FinishRankUpCombinerCommand::CreateAndEnqueue(Online(), running)
                         : PayToSkipUnlockCombinerCommand::CreateAndEnqueue(Online(), running);
    });
  }
  if (!CanStart()) return;
  // Holds the id alone, because the combiner and this object may be gone when the result arrives.
  const auto start = [id = combiner_.IdentityTemplate().id](RequirementActionResult result) {
    const Combiner* found = result.success ? User().Combiners().FindCombiner(id) : nullptr;
    if (!found) return;
    const CombinerLabRankPresentation now(*found);
    // Built anew from the found combiner, so a rank, a resource or another upgrade that changed in
    // the meantime stops the command.
    const auto requirement = Requirements::Eval(now.CombineButtonRequirements(), {User()});
    if (!now.CanStart() || !requirement.passed) return;
    found->Unlocked() ? RankUpCombinerCommand::CreateAndEnqueue(Online(), *found)
                      : StartUnlockCombinerCommand::CreateAndEnqueue(Online(), *found);
  };
  // The requirements are created at the tap but evaluated when this function runs; acting on them
  // leads to start with the result.
  CombinerLab::SendAway(combiner_, [requirements = CombineButtonRequirements(), start] {
    Requirements::Eval(requirements, {User()}).Act(start);
  });
}

}  // namespace vorn
