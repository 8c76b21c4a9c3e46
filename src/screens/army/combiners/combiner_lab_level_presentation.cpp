/*
 * Answers what the level side shows and carries out its button, working from the combiner's state,
 * the player's resources and whether another combiner is being upgraded. TimerOperationFinishAt
 * splits the two modes: while a level-up runs, costs and click are about skipping the rest of the
 * time, otherwise about starting the next level. A start is checked once on the click and again in
 * the callback, on a combiner looked up anew, before the command is queued.
 */
#include "screens/army/combiners/combiner_lab_level_presentation.h"

#include <chrono>
#include <memory>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/combiners/combiner_steps.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/user_profile.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/combiner_commands.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_lab_rules.h"
#include "session/session.h"

namespace vorn {

std::string CombinerLabLevelPresentation::LevelText() const {
  const config::CombinerLevelTemplate* level = combiner_.LevelTemplate();
  // Without a level template the text reads level 1.
  return Lang::Tran("combiner-lab-level", {{"level", std::to_string(level ? level->level : 1)}},
                    "Level [level]");
}

std::optional<DateTime> CombinerLabLevelPresentation::TimerOperationFinishAt() const {
  if (combiner_.LevelUpStatus() != Combiner::LevelUpState::LevelingUp) return {};
  return combiner_.LevelUpFinishTime();
}

// ---- The button ----

std::vector<config::Resource> CombinerLabLevelPresentation::ButtonCosts() const {
  if (const auto finishAt = TimerOperationFinishAt()) return {CombinerLab::SkipTimeCost(*finishAt)};
  const config::CombinerLevelTemplate* next = combiner_.GetNextLevelTemplate();
  return next ? next->costs : std::vector<config::Resource>();
}

PredicatePtr CombinerLabLevelPresentation::LevelUpRequirements() const {
  // The first reason that applies wins: top level, another upgrade, something this combiner must
  // finish first, and last the costs.
  if (!combiner_.GetNextLevelTemplate()) {
    return std::make_shared<FalseDummyPredicate>(Lang::Tran("upgrade-maxlevel", "MAX LEVEL"));
  }
  if (PredicatePtr other = CombinerLab::FindOtherUpgrade(combiner_)) return other;
  if (!WaitsForText().empty()) {
    return std::make_shared<FalseDummyPredicate>(Lang::Tran("button-upgrade", "UPGRADE"));
  }
  return Requirements::GetCostsPredicate(ButtonCosts(), User());
}

std::string CombinerLabLevelPresentation::WaitsForText() const {
  // Both cases are already reported by LevelUpRequirements, so a text here would say them twice.
  if (!combiner_.GetNextLevelTemplate() || CombinerLab::FindOtherUpgrade(combiner_)) return {};
  if (!combiner_.Unlocked()) {
    return Lang::Tran("combiner-level-after-unlock", "Once the giant is combined.");
  }
  if (combiner_.RankUpStatus() == Combiner::RankUpState::RankingUp) {
    return Lang::Tran("combiner-level-after-rankup", "Once the giant has his new star.");
  }
  return {};
}

bool CombinerLabLevelPresentation::DisableLevelUpButton() const {
  // A running level-up keeps the normal button, whatever the player can afford, since that button
  // now offers the skip.
  if (TimerOperationFinishAt()) return false;
  if (CombinerLab::FindOtherUpgrade(combiner_)) return true;
  const std::vector<config::Resource> costs = ButtonCosts();
  return !costs.empty() && !User().resources.CanAfford(costs.front());
}

bool CombinerLabLevelPresentation::CanLevelUp() const {
  return CombinerSteps::CanLevelUp(combiner_) && !CombinerLab::FindOtherUpgrade(combiner_);
}

std::string CombinerLabLevelPresentation::TotalTimeToLevelUp() const {
  // The next template is dereferenced below without a check, so this relies on CanLevelUp being
  // false where no next level exists.
  if (!CanLevelUp() || DisableLevelUpButton()) return {};
  return CombinerLab::DescribeTimeAway(CreateFriendlyTimeSpanString(
      std::chrono::seconds(combiner_.GetNextLevelTemplate()->upgradeSecs), "",
      /*cutoffSeconds=*/true));
}

void CombinerLabLevelPresentation::LevelUpButtonClick() const {
  if (TimerOperationFinishAt()) {
    // Handed over as a function of a combiner, so the finish time can be asked again instead of
    // being fixed at the tap.
    const auto finishAt = [](const Combiner& asked) {
      return CombinerLabLevelPresentation(asked).TimerOperationFinishAt();
    };
    return CombinerLab::SkipTime(combiner_, finishAt, [](const Combiner& running) {
      FinishLevelUpCombinerCommand::CreateAndEnqueue(Online(), running);
    });
  }
  if (!CanLevelUp()) return;
  // Captures the id and not the combiner or this object, since the result may come after either
  // has gone.
  const auto done = [id = combiner_.IdentityTemplate().id](RequirementActionResult result) {
    if (!result.success) {
      return Logger::InfoCh(LogChannels::UI, "Failed requirements for LevelUpButtonClick");
    }
    const Combiner* found = User().Combiners().FindCombiner(id);
    if (!found || !CombinerLabLevelPresentation(*found).CanLevelUp()) return;
    // Checks the full costs of the level that is next now, which need not be the one the tap began
    // with.
    if (!User().resources.CanAfford(found->GetNextLevelTemplate()->costs)) return;
    LevelUpCombinerCommand::CreateAndEnqueue(Online(), *found);
  };
  CombinerLab::SendAway(
      combiner_, [costs = ButtonCosts(), done] { Requirements::Act(costs, {User()}, done); });
}

}  // namespace vorn
