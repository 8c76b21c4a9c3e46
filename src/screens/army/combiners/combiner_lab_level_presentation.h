// What the lab's right panel says of a combiner and offers to do: its level, and the way to the
// next one. It keeps nothing: each answer is that of the moment.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/requirements/base_predicate.h"
#include "records/config/values.h"

namespace vorn {

class Combiner;

class CombinerLabLevelPresentation {
 public:
  explicit CombinerLabLevelPresentation(const Combiner& combiner) : combiner_(combiner) {}

  std::string LevelText() const;

  // Of the level-up that runs, if one does.
  std::optional<DateTime> TimerOperationFinishAt() const;

  // ---- The button ----
  std::vector<config::Resource> ButtonCosts() const;
  PredicatePtr LevelUpRequirements() const;
  std::string WaitsForText() const;        // what must come first; empty if the button says it
  bool DisableLevelUpButton() const;       // another combiner is being raised, or it is too dear
  std::string TotalTimeToLevelUp() const;  // empty unless one could begin now
  void LevelUpButtonClick() const;

 private:
  bool CanLevelUp() const;

  const Combiner& combiner_;
};

}  // namespace vorn
