/*
 * Turns requirement records into predicates that are shared by id. Create looks in its map first
 * and otherwise leaves the work to Make, which calls Create again for each part of a combinator,
 * so nested requirements are shared too. Every other kind goes to a table of makers, keyed by
 * record type. While the parts of a combinator are being made, it stands in making_, which ends
 * the recursion if a requirement contains itself.
 */
#include "model/requirements/predicate_cache.h"

#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/requirements/alliance_predicates.h"
#include "model/requirements/army_predicates.h"
#include "model/requirements/building_predicates.h"
#include "model/requirements/context_predicate.h"
#include "model/requirements/free_builder_predicate.h"
#include "model/requirements/global_predicate.h"
#include "model/requirements/player_predicates.h"
#include "model/requirements/predicate_combinator.h"
#include "model/requirements/progress_predicates.h"
#include "model/requirements/resource_predicate.h"
#include "model/requirements/time_predicates.h"
#include "model/requirements/world_predicates.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

class ConstantPredicate : public Predicate<config::ConstantRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext&) const override { return Record().value; }
};

using Makers = std::unordered_map<const veskel::RecordType*, PredicateCache::Maker>;

Makers MakeMakers() {
  Makers makers;
  const PredicateCache::AddMaker add = [&](const veskel::RecordType& kind,
                                           PredicateCache::Maker maker) {
    // The key is the address of the type object, so lookups work only with that same object. A
    // second maker for one type replaces the first.
    makers[&kind] = std::move(maker);
  };
  AddPredicate<ConstantPredicate>(add);
  AddPredicate<ContextPredicate>(add);
  AddPredicate<ResourcePredicate>(add);
  AddPredicate<FreeBuilderPredicate>(add);
  AddPredicate<GlobalPredicate>(add);
  RegisterPlayerPredicates(add);
  RegisterTimePredicates(add);
  RegisterBuildingPredicates(add);
  RegisterArmyPredicates(add);
  RegisterAlliancePredicates(add);
  RegisterProgressPredicates(add);
  RegisterWorldPredicates(add);
  return makers;
}

const Makers& AllMakers() {
  // Filled on the first call and then shared by all caches, so it does not depend on the order in
  // which global objects are set up.
  static const Makers makers = MakeMakers();
  return makers;
}

}  // namespace

PredicatePtr PredicateCache::Create(const config::RequirementTemplate* requirement) {
  if (!requirement) return nullptr;
  // Without an id there is no key to share by, so each call makes a new predicate.
  if (requirement->id.empty()) return Make(*requirement);
  if (const auto known = predicates_.find(requirement->id); known != predicates_.end()) {
    return known->second;
  }
  PredicatePtr predicate = Make(*requirement);
  // Stored in a step of its own, because Make may have added the parts to the map meanwhile. A
  // null is not kept, so the next call tries again and warns again.
  if (predicate) predicates_.emplace(requirement->id, predicate);
  return predicate;
}

PredicatePtr PredicateCache::Make(const config::RequirementTemplate& requirement) {
  if (const auto* combinator = veskel::As<config::RequirementCombinator>(&requirement)) {
    // If an outer combinator holds an inner one that holds the outer again, the map does not know
    // the outer yet, but making_ does. The repeated one becomes a null part of the inner one.
    if (Contains(making_, combinator)) {
      Logger::WarnCh(LogChannels::Config, "Requirement is a part of itself:", requirement.id);
      return nullptr;
    }
    making_.push_back(combinator);
    std::vector<PredicatePtr> parts;
    // Null parts stay in the list, so the combinator sees them and can warn when it is evaluated.
    for (const auto* part : combinator->requirements()) parts.push_back(Create(part));
    making_.pop_back();
    return CreateCombinator(*combinator, std::move(parts));
  }

  const auto maker = AllMakers().find(&requirement.Type());
  if (maker != AllMakers().end()) return maker->second(requirement);
  Logger::WarnCh(LogChannels::Actions, "Unregistered requirement type:", requirement.Type().name,
                 "id=" + requirement.id);
  return nullptr;
}

}  // namespace vorn
