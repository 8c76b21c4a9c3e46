// Whether the player can pay a price, and the way to get what is missing: by building storage, by
// buying it for premium currency, or by buying that.
#pragma once

#include <string>
#include <vector>

#include "model/requirements/base_predicate.h"
#include "records/config/requirement.h"

namespace vorn {

class ResourcePredicate : public Predicate<config::ResourceRequirement> {
 public:
  explicit ResourcePredicate(const config::ResourceRequirement& record,
                             const std::vector<config::Resource>& furtherCosts = {},
                             bool ignorePremiumConfirmation = false);

  static PredicatePtr Create(const config::Resource& cost, bool ignorePremiumConfirmation = false);
  // For a price of several resources: the player can buy all that is missing at once. Of each,
  // WouldPurchaseResource is true.
  static PredicatePtr Create(std::vector<config::Resource> costs);

  bool Evaluate(const RequirementContext& context) const override;
  std::string GetShortMessage(const RequirementContext& context) const override;
  void Act(const RequirementContext& context, Done done) const override;
  void ActSuccess(const RequirementContext& context, Done done) const override;

 private:
  std::vector<config::Resource> costs_;  // never empty
  bool ignorePremiumConfirmation_ = false;
};

// Whether the player lacks some of the amount and can buy that for premium currency.
bool WouldPurchaseResource(const config::Resource& cost, const PlayerProfile& profile);

}  // namespace vorn
