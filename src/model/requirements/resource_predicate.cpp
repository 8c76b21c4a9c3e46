/*
 * Checks whether a profile can afford one or more prices, and deals with the player in either
 * case. A shortage is passed on to OfferMissingResources, while a price in premium currency that
 * can be paid may first need a confirmation. The prices are held in one list that starts with the
 * record's own, and the check, the message and the remedy all work on that list.
 * WouldPurchaseResource helps callers to decide which prices belong together in one predicate.
 */
#include "model/requirements/resource_predicate.h"

#include <algorithm>

#include "config/entities/chests.h"
#include "config/entities/names.h"
#include "config/language/resource_texts.h"
#include "config/operations/resources.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/profile/player_env.h"
#include "model/profile/player_profile.h"
#include "model/requirements/resource_remedy.h"

namespace vorn {

using config::Resource;
using config::ResourceType;

namespace {

// The most specific name wins: the words given by the caller, then the chest on offer, then the
// target.
std::string GetPurpose(const RequirementContext& context) {
  if (!context.purpose.empty()) return context.purpose;
  const QueryEnv env = GetQueryEnv(context.profile);
  if (context.chestItem) return GetChestTexts(env, *context.chestItem).name;
  return GetName(env, context.target);
}

}  // namespace

ResourcePredicate::ResourcePredicate(const config::ResourceRequirement& record,
                                     const std::vector<Resource>& furtherCosts,
                                     bool ignorePremiumConfirmation)
    : Predicate(record), ignorePremiumConfirmation_(ignorePremiumConfirmation) {
  // The list is never empty, even for a record without a resource. ActSuccess and GetShortMessage
  // depend on that when they take the first cost and the text at count - 1.
  costs_.push_back(record.resource ? *record.resource : Resource());
  costs_.insert(costs_.end(), furtherCosts.begin(), furtherCosts.end());
}

PredicatePtr ResourcePredicate::Create(const Resource& cost, bool ignorePremiumConfirmation) {
  config::ResourceRequirement record;
  record.resource = cost;
  return MakePredicate<ResourcePredicate>(std::move(record), std::vector<Resource>(),
                                          ignorePremiumConfirmation);
}

PredicatePtr ResourcePredicate::Create(std::vector<Resource> costs) {
  config::ResourceRequirement record;
  // Needs at least one cost. The first goes into the record and is then erased from the rest, or
  // the constructor would list it twice: from A, B, C come the record A and the further costs B,
  // C.
  record.resource = costs.front();
  costs.erase(costs.begin());
  return MakePredicate<ResourcePredicate>(std::move(record), std::move(costs), false);
}

bool ResourcePredicate::Evaluate(const RequirementContext& context) const {
  return context.profile.resources.CanAfford(costs_);
}

std::string ResourcePredicate::GetShortMessage(const RequirementContext&) const {
  static constexpr struct {
    std::string_view key, fallback;
  } kTexts[] = {
      {"cant-afford-1-currency", "Need [amount] [res]"},
      {"cant-afford-2-currency", "Need [amount] [res] and [amount2] [res2]"},
      {"cant-afford-3-currency", "Need [amount] [res], [amount2] [res2] and [amount3] [res3]"},
  };
  // Names three prices at most: two costs pick the second text, and five pick the third with the
  // first three costs. The amounts are the full prices, not what is missing.
  const size_t count = std::min(costs_.size(), std::size(kTexts));
  std::string amounts[std::size(kTexts)];
  std::string names[std::size(kTexts)];
  for (size_t i = 0; i < count; ++i) {
    amounts[i] = AddCommasToNumber(costs_[i].amount);
    names[i] = GetResourceName(costs_[i].type);
  }
  return Lang::Tran(kTexts[count - 1].key,
                    {{"amount", amounts[0]},
                     {"res", names[0]},
                     {"amount2", amounts[1]},
                     {"res2", names[1]},
                     {"amount3", amounts[2]},
                     {"res3", names[2]}},
                    kTexts[count - 1].fallback);
}

void ResourcePredicate::Act(const RequirementContext& context, Done done) const {
  OfferMissingResources(context, costs_, GetShortMessage(context), std::move(done));
}

void ResourcePredicate::ActSuccess(const RequirementContext& context, Done done) const {
  PlayerUi& ui = context.profile.Context().Ui();
  // Only the first cost is looked at. AddMultiCosts never groups a premium price with others,
  // because WouldPurchaseResource refuses that type.
  const Resource& cost = costs_.front();
  if (cost.type != ResourceType::Premium || ignorePremiumConfirmation_ ||
      !ui.MustConfirmSpending(cost.amount)) {
    return Report(done, {.success = true});
  }
  // The question is answered later, so the callback takes `done` along. A refusal is reported as
  // cancelled.
  ui.ConfirmSpending(cost.amount, GetPurpose(context), [done = std::move(done)](bool confirmed) {
    Report(done, {.success = confirmed, .cancelled = !confirmed});
  });
}

bool WouldPurchaseResource(const Resource& cost, const PlayerProfile& profile) {
  if (cost.type == ResourceType::Premium || cost.type == ResourceType::Stones) return false;
  if (!CanBeTransferedFromPremium(profile.Context().Data(), cost.type)) return false;
  const int32_t cap = profile.resources.GetCap(cost.type);
  // True only for a real shortage that the storage has room for. With a cap of 1000, a price of
  // 400 can qualify but one of 1200 can't; a negative cap sets no limit.
  return !profile.resources.CanAfford(cost) && (cap < 0 || cost.amount < cap);
}

}  // namespace vorn
