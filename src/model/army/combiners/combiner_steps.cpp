/*
 * Carries out the player's steps with a combiner: each takes the payment and then hands the change
 * to the player's combiners. Starting a step costs what the config asks, while finishing one costs
 * the price of the time that is left. The start methods and Activate first ask the matching Can
 * method and do nothing if it refuses. The finish methods don't ask, so they are to be called for
 * a step that is under way.
 */
#include "model/army/combiners/combiner_steps.h"

#include <chrono>

#include "config/game_data.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/player_combiners.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "model/requirements/time_cost.h"

namespace vorn {
namespace {

void PayForStep(UserProfile& user, const std::vector<config::Resource>& costs,
                const std::string& event, const std::string& item, const std::string& group) {
  user.resources.Spend(costs);
  TrackPerCost(user.Context(), event, costs, {{"ig_item", item}, {"ig_item_group", group}});
}

config::Resource PayForTimeLeft(UserProfile& user, std::optional<DateTime> end, DateTime now) {
  // A missing end counts as now, which leaves no time to pay for. With an end at 12:10 and now at
  // 12:00, the price is that of ten minutes.
  const config::Resource price =
      TimeCost::GetSkipPrice(user.Context().Data(), end.value_or(now) - now);
  user.resources.Spend(price);
  return price;
}

int64_t UnixMsAfter(DateTime now, int64_t seconds) {
  return DateTimeToUnixMs(now + std::chrono::seconds(seconds));
}

}  // namespace

bool CombinerSteps::CanUnlock(const Combiner& combiner) {
  // The price isn't part of this answer; GetUnlockPredicate covers it.
  return combiner.UnlockStatus() == Combiner::UnlockState::CanBeUnlocked;
}

bool CombinerSteps::CanLevelUp(const Combiner& combiner) {
  // Being ready implies a record, which Combiner::StartLevelUp needs, and the test for a next
  // level lets StartLevelUp below dereference it unchecked.
  return combiner.ReadyToUse() && combiner.GetNextLevelTemplate();
}

bool CombinerSteps::CanRankUp(const Combiner& combiner) {
  return combiner.ReadyToUse() && combiner.GetNextStarLevelTemplate();
}

bool CombinerSteps::CanActivate(const Combiner* combiner) {
  return combiner && combiner->ReadyToUse();
}

void CombinerSteps::StartUnlock(UserProfile& user, const Combiner& combiner, DateTime now) {
  if (!CanUnlock(combiner)) return;
  const config::CombinerIdentity& identity = combiner.IdentityTemplate();
  const config::CombinerLevelTemplate* level = combiner.LevelTemplate();
  PayForStep(user, identity.unlockCosts, "combiner.unlocked", level ? level->id : "", identity.id);
  // The unlock is given its end time, worked out here. Level-ups and rank-ups are given their
  // start instead, and Combiner adds the duration itself.
  user.Combiners().StartUnlock(identity.id, UnixMsAfter(now, identity.unlockTimeInSeconds));
}

config::Resource CombinerSteps::FinishUnlock(UserProfile& user, const Combiner& combiner,
                                             DateTime now) {
  // Comes before both the payment and the unlock, as each of them changes the player's state.
  user.Quests().PreStateChange();
  // The price has to be taken before the unlock is completed, because completing it overwrites the
  // end time that the price is based on.
  const config::Resource price = PayForTimeLeft(user, combiner.UnlockTime(), now);
  user.Combiners().CompleteUnlock(combiner.IdentityTemplate().id, DateTimeToUnixMs(now));
  return price;
}

void CombinerSteps::StartLevelUp(UserProfile& user, const Combiner& combiner, DateTime now) {
  if (!CanLevelUp(combiner)) return;
  const config::CombinerLevelTemplate& next = *combiner.GetNextLevelTemplate();
  const std::string& id = combiner.IdentityTemplate().id;
  PayForStep(user, next.costs, "ig.buy", next.id, id + " levelup");
  user.Combiners().StartLevelUp(id, DateTimeToUnixMs(now));
}

config::Resource CombinerSteps::FinishLevelUp(UserProfile& user, const Combiner& combiner,
                                              DateTime now) {
  // As with the unlock, the end time must be read before CompleteLevelUp replaces it with now.
  const config::Resource price = PayForTimeLeft(user, combiner.LevelUpFinishTime(), now);
  user.Combiners().CompleteLevelUp(combiner.IdentityTemplate().id, DateTimeToUnixMs(now));
  return price;
}

void CombinerSteps::StartRankUp(UserProfile& user, const Combiner& combiner, DateTime now) {
  if (!CanRankUp(combiner)) return;
  const std::string& id = combiner.IdentityTemplate().id;
  const config::CombinerLevelTemplate* level = combiner.GetLevelTemplateAtNextRank();
  // The item falls back to a made-up name when no level is found: a combiner with 3 stars gives
  // "nextRank 4".
  const std::string item =
      level ? level->id : "nextRank " + std::to_string(combiner.GetStarRating() + 1);
  PayForStep(user, combiner.GetNextStarLevelTemplate()->costs, "ig.buy", item, id + " rankup");
  user.Combiners().StartRankUp(id, DateTimeToUnixMs(now));
}

config::Resource CombinerSteps::FinishRankUp(UserProfile& user, const Combiner& combiner,
                                             DateTime now) {
  // Completing the rank-up sets its end time to 0, so the price must be worked out first.
  const config::Resource price = PayForTimeLeft(user, combiner.RankUpFinishTime(), now);
  user.Combiners().CompleteRankUp(combiner.IdentityTemplate().id);
  return price;
}

std::optional<config::Resource> CombinerSteps::Activate(
    UserProfile& user, const config::CombinerActivationTemplate& activation,
    const Combiner* combiner, DateTime now) {
  if (!CanActivate(combiner)) return std::nullopt;
  // Worked out before Activate is given a new cooldown end, so that this activation is priced by
  // the cooldown of an earlier one and not by its own.
  const std::optional<ActivationCost> cost = ActivationResources(user, &activation, combiner);
  // An offer without a price is activated all the same, with nothing spent.
  if (cost) user.resources.Spend(cost->price);

  const ModelContext& context = user.Context();
  // With the feature off the end is 0, a time long past, so no cooldown is running.
  const int64_t cooldownEnd =
      context.IsFeatureEnabled(ClientFeatureType::CombinersReactivateCooldownPrice)
          ? UnixMsAfter(now, context.Data().Globals().combinerReactivationPriceCooldown)
          : 0;
  user.Combiners().Activate(UnixMsAfter(now, activation.durationInSeconds), cooldownEnd,
                            combiner->IdentityTemplate().id);
  // An empty result can mean either that the combiner wasn't ready or that the activation had no
  // price.
  return cost ? std::optional(cost->price) : std::nullopt;
}

}  // namespace vorn
