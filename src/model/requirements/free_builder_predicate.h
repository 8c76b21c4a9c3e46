// Whether enough builders are free. If not, the player can pay to finish the work that is next.
#pragma once

#include "model/requirements/base_predicate.h"
#include "records/config/requirement.h"

namespace vorn {

class FreeBuilderPredicate : public Predicate<config::FreeBuilderRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override;
  std::string GetShortMessage(const RequirementContext& context) const override;
  void Act(const RequirementContext& context, Done done) const override;
};

}  // namespace vorn
