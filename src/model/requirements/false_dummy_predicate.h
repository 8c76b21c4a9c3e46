// A requirement that is never met, for screens that have a reason of their own.
#pragma once

#include <string>

#include "model/requirements/base_predicate.h"

namespace vorn {

class FalseDummyPredicate : public BasePredicate {
 public:
  using Remedy = std::function<void(const RequirementContext&, Done)>;

  // Without a remedy, acting shows the message in a dialog.
  explicit FalseDummyPredicate(std::string message, Remedy act = {})
      : message_(std::move(message)), act_(std::move(act)) {}

  bool Evaluate(const RequirementContext&) const override { return false; }
  std::string GetShortMessage(const RequirementContext&) const override { return message_; }
  void Act(const RequirementContext& context, Done done) const override;
  const config::RequirementTemplate* Template() const override { return nullptr; }

 private:
  std::string message_;
  Remedy act_;
};

}  // namespace vorn
