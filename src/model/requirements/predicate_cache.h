// Makes the predicate of a requirement record, once for each id.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "model/requirements/base_predicate.h"
#include "records/record_type.h"

namespace vorn {

class PredicateCache {
 public:
  // Null for no record, and with a warning for a kind that no predicate knows: both count as met.
  // The predicate serves as long as the config of its record.
  PredicatePtr Create(const config::RequirementTemplate* requirement);

  void Clear() { predicates_.clear(); }  // for newer config

  using Maker = std::function<PredicatePtr(const config::RequirementTemplate&)>;
  using AddMaker = std::function<void(const veskel::RecordType& kind, Maker maker)>;

 private:
  PredicatePtr Make(const config::RequirementTemplate& requirement);

  std::unordered_map<std::string, PredicatePtr> predicates_;
  std::vector<const config::RequirementTemplate*> making_;  // one may be part of the next
};

// Hands over the usual maker, for a predicate that is made from its record alone.
template <class SomePredicate>
void AddPredicate(const PredicateCache::AddMaker& add) {
  using Record = typename SomePredicate::RecordKind;
  add(Record::kType, [](const config::RequirementTemplate& requirement) -> PredicatePtr {
    return std::make_shared<SomePredicate>(static_cast<const Record&>(requirement));
  });
}

}  // namespace vorn
