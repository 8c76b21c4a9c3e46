/*
 * Rules that the combiner lab's panels call rather than each keeping their own. They read the
 * player's combiners from the session and the present from the online context, and hold no state
 * themselves. Completing and skipping differ: a due step is sent as a command at once, while a
 * skip goes through the requirements' payment and calls back only afterwards.
 */
#include "screens/army/combiners/combiner_lab_rules.h"

#include <utility>

#include "config/entities/names.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/combiners/player_combiners.h"
#include "model/context/model_context.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "net/commands/army/combiner_commands.h"
#include "records/config/entity.h"
#include "screens/shop/premium/diamond_confirm_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

// Sends at most one command for each call, the first that fits in the order rank, unlock, level.
// With nothing due it does nothing, so a caller needn't check beforehand.
void CombinerLab::FinishDueStep(const Combiner& combiner) {
  if (combiner.RankUpStatus() == Combiner::RankUpState::ReadyToComplete) {
    FinishRankUpCombinerCommand::CreateAndEnqueue(Online(), combiner);
  } else if (combiner.UnlockStatus() == Combiner::UnlockState::CanCompleteUnlock) {
    PayToSkipUnlockCombinerCommand::CreateAndEnqueue(Online(), combiner);
  } else if (combiner.LevelUpStatus() == Combiner::LevelUpState::ReadyToComplete) {
    FinishLevelUpCombinerCommand::CreateAndEnqueue(Online(), combiner);
  }
}

PredicatePtr CombinerLab::FindOtherUpgrade(const Combiner& combiner) {
  const Combiner* upgrading = User().Combiners().UpgradingCombiner();
  // Compared by address, so the combiner passed in must be the player's own object. A copy would
  // count as another one and be blocked by itself.
  if (!upgrading || upgrading == &combiner) return nullptr;
  const std::string name = GetName(GetQueryEnv(User()), upgrading->LevelTemplate());
  return std::make_shared<FalseDummyPredicate>(
      Lang::Tran("button-other-combiner-upgrading", {{"combiner", name}}, "[combiner] UPGRADING"));
}

std::string CombinerLab::DescribeTimeAway(const std::string& time) {
  return Lang::Tran("combiner-time-away", {{"time", time}}, "[time] without fighting");
}

void CombinerLab::SendAway(const Combiner& combiner, std::function<void()> go) {
  // One who isn't active goes without a question, and `go` runs before this returns. Otherwise it
  // runs only from the first button; cancelling has no action.
  if (User().Combiners().ActiveCombiner() != &combiner) return go();
  const TimeSpan left = User().Combiners().ActivatedUntil() - Online().Context().Now();
  BasicDialog::Show(
      {.body = Lang::Tran("combiner-away-confirm",
                          {{"combiner", GetName(GetQueryEnv(User()), combiner.LevelTemplate())},
                           {"time", CreateFriendlyTimeSpanString(left)}}),
       .type = BasicDialog::DialogType::Even,
       .buttons = {{Lang::Tran("combiner-away-go"), std::move(go)},
                   {Lang::Tran("button-cancel", "CANCEL"), {}}}});
}

config::Resource CombinerLab::SkipTimeCost(DateTime finishAt) {
  return TimeCost::GetSkipPrice(Data(), finishAt - Online().Context().Now());
}

void CombinerLab::SkipTime(const Combiner& combiner,
                           std::optional<DateTime> (*finishAt)(const Combiner&),
                           void (*skip)(const Combiner&)) {
  const std::optional<DateTime> asked = finishAt(combiner);
  if (!asked) return;
  // The answer may come after the caller's reference is gone, so only the id is kept and the
  // combiner is looked up again. The two function pointers are copied along.
  const auto done = [=, id = combiner.IdentityTemplate().id](RequirementActionResult result) {
    Combiner* found = result.success ? User().Combiners().FindCombiner(id) : nullptr;
    if (!found) return;
    found->CheckIfReadyToUpdateState();
    // The finish time identifies the step. If it ended or gave way to another while the player
    // decided, the times differ and nothing is skipped.
    if (finishAt(*found) == asked) skip(*found);
  };
  const std::string name = GetName(GetQueryEnv(User()), combiner.LevelTemplate());
  Requirements::Act(SkipTimeCost(*asked), {.profile = User(), .purpose = WithoutWaiting(name)},
                    done);
}

}  // namespace vorn
