// Whether one of the game's constants has a certain value. With it the config switches things on
// and off.
#pragma once

#include "model/requirements/base_predicate.h"
#include "records/config/requirement.h"

namespace vorn {

class GlobalPredicate : public Predicate<config::GlobalRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override;
};

}  // namespace vorn
