// What the lab's left panel says of a combiner and offers to do: the troops that form it, its
// techniques, and the way to put it together or to give it another star. It keeps nothing: each
// answer is that of the moment.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/date_time.h"
#include "model/requirements/base_predicate.h"
#include "records/config/values.h"

namespace vorn {

class Combiner;

struct CombinerMemberDisplay {
  const config::TroopUpgradePath* upgradePath = nullptr;  // null: no such troop has enough stars
  bool isLocked = false;  // the player's isn't good enough, or he has none
};

struct TechniquePresentation {
  const config::TechniqueTemplate* technique = nullptr;
  int32_t stars = 0;  // from which on he has it
  bool isAvailable = false;
};

class CombinerLabRankPresentation {
 public:
  explicit CombinerLabRankPresentation(const Combiner& combiner) : combiner_(combiner) {}

  // ---- Who it is ----
  int32_t StarsToReach() const;  // so many each of its troops needs
  std::vector<CombinerMemberDisplay> GetCombinerMemberDisplay() const;
  std::vector<TechniquePresentation> GetTechniques() const;  // those of the top rank
  bool CanGetMoreBots() const;                               // it takes better troops first

  // ---- The time that runs, if one does ----
  std::optional<DateTime> TimerOperationFinishAt() const;
  std::string TimerTitleText() const;

  // ---- The button ----
  std::string ButtonText() const;
  std::vector<config::Resource> ShowOperationCosts() const;
  PredicatePtr CombineButtonRequirements() const;
  std::string PotentialTimeString() const;  // empty for none
  void ButtonClick() const;

 private:
  bool CanStart() const;

  const Combiner& combiner_;
};

}  // namespace vorn
