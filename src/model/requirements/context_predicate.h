// Whether the player is at a certain place of the client.
#pragma once

#include "model/requirements/base_predicate.h"
#include "records/config/requirement.h"

namespace vorn {

class ContextPredicate : public Predicate<config::ContextRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override;
  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override;
};

}  // namespace vorn
