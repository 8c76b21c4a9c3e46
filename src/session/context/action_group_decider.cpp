/*
 * Picks the script to run from the config's action groups. The constructor turns each group's
 * conditions into one predicate and sorts the groups; Decide then walks them in that order, takes
 * an item from the first that fits and hands it to the caller. The address of the item's action
 * list serves as the memory of what was started last.
 */
#include "session/context/action_group_decider.h"

#include <algorithm>

#include "config/operations/natural_sort.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/requirements/player_predicates.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/predicate_combinator.h"
#include "model/requirements/requirements.h"

namespace vorn {
namespace {

// All parts must hold: the group's own requirement, its faction if it names one, and each
// requirement of its list.
PredicatePtr GetGroupPredicate(const config::ActionGroup& group, PredicateCache& predicates) {
  std::vector<PredicatePtr> parts;
  parts.push_back(predicates.Create(group.requirement()));
  if (group.requireFaction()) parts.push_back(MakeFactionPredicate(*group.requireFaction()));
  for (const auto* requirement : group.requirementList()) {
    parts.push_back(predicates.Create(requirement));
  }
  return CreateAnd(std::move(parts));
}

bool Passes(const config::ActionItem& item, const RequirementContext& context) {
  // The item fails when the result equals the negate flag: a requirement that is met fails a
  // negated item, and one that is not met fails a plain item. The flag doesn't touch the list
  // below.
  if (item.requirement() &&
      Requirements::Eval(item.requirement(), context) == item.negateRequirement) {
    return false;
  }
  return Requirements::Eval(item.requirementList(), context);
}

}  // namespace

ActionGroupDecider::ActionGroupDecider(std::span<const config::ActionGroup> groups,
                                       PredicateCache& predicates) {
  for (const config::ActionGroup& group : groups) {
    orderedActions_.push_back({&group, GetGroupPredicate(group, predicates)});
  }
  // Natural order compares numbers by value, so "g2" comes before "g10". Groups with equal ids
  // keep their order in the config, as the sort is stable.
  std::ranges::stable_sort(orderedActions_, [](const Entry& a, const Entry& b) {
    return NaturalSortCompare(a.group->id, b.group->id) < 0;
  });
}

const config::ActionGroup* ActionGroupDecider::FindGroup(uint32_t tutorialGroup,
                                                         const RequirementContext& context) const {
  for (const auto& [group, predicate] : orderedActions_) {
    // A group without abGroups is open to all tutorial groups.
    if (!group->abGroups.empty() && !Contains(group->abGroups, tutorialGroup)) continue;
    if (!predicate) {
      Logger::WarnCh(LogChannels::Actions, "null key in actionGroup, tutorialGroup", tutorialGroup,
                     "-- do you have any null requirements in an actionGroup?", group->id);
    }
    // A group with a null predicate counts as fitting, after the warning, and so hides the groups
    // behind it.
    if (!predicate || predicate->Evaluate(context)) return group;
  }
  return nullptr;
}

bool ActionGroupDecider::Decide(uint32_t tutorialGroup, const RequirementContext& context,
                                const Apply& apply) {
  const config::ActionGroup* group = FindGroup(tutorialGroup, context);
  if (!group) return false;
  Logger::InfoCh(LogChannels::Actions, "Hit action group", group->id);

  const auto item = std::ranges::find_if(group->actionItems,
                                         [&](const auto& each) { return Passes(each, context); });
  // Later groups are not tried, even if one of their items would pass. The last actions stay as
  // they were; forgetting them is left to the caller.
  if (item == group->actionItems.end()) return false;
  // Scripts are compared by address, not by content, which holds only while the groups stay where
  // they are in memory.
  if (&item->actions == lastActions_) {
    Logger::InfoCh(LogChannels::Actions,
                   "Already running actions (with requirement:", DescribeRequirements(*item), ")");
    return true;
  }
  // Noted before apply, so that a nested Decide that reaches the same item during the run finds it
  // already running and doesn't start it twice.
  lastActions_ = &item->actions;
  apply(*item, *group);
  // An action may have led elsewhere, where another script has begun. It is the last one then.
  if (!lastActions_) lastActions_ = &item->actions;
  return true;
}

std::string DescribeRequirements(const config::ActionItem& item) {
  std::string text = item.requirement_id;
  for (const std::string& id : item.requirementList_id) text += "," + id;
  return text;
}

}  // namespace vorn
