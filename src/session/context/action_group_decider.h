// Chooses the one script of the config that applies now, and remembers it, so that choosing it
// again doesn't start it twice. The groups' ids, in their natural order, set their priority.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "model/requirements/base_predicate.h"
#include "session/actions/action_sequence.h"

namespace vorn {

class PredicateCache;

class ActionGroupDecider {
 public:
  using Apply = std::function<void(const config::ActionItem&, const config::ActionGroup&)>;

  // The groups outlive it.
  ActionGroupDecider(std::span<const config::ActionGroup> groups, PredicateCache& predicates);

  // Takes the first group that fits, and of that alone the first item that does. `apply` is called
  // unless that is the last one again. False if nothing fits.
  bool Decide(uint32_t tutorialGroup, const RequirementContext& context, const Apply& apply);

  const StoredActions* LastActions() const { return lastActions_; }
  void ClearLastActions() { lastActions_ = nullptr; }

 private:
  struct Entry {
    const config::ActionGroup* group;
    PredicatePtr predicate;
  };

  const config::ActionGroup* FindGroup(uint32_t tutorialGroup,
                                       const RequirementContext& context) const;

  std::vector<Entry> orderedActions_;
  const StoredActions* lastActions_ = nullptr;
};

// The ids of its requirements, for the log.
std::string DescribeRequirements(const config::ActionItem& item);

}  // namespace vorn
