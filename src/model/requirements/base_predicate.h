// A requirement record as a question: does it hold, what is missing, what helps. Predicates are
// shared by all who ask about the same record and keep nothing of a single question.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/event.h"
#include "model/context/delayed_calls.h"
#include "model/requirements/requirement_context.h"

namespace vorn {

// How a remedy ended. Neither: it ran, and the requirement still isn't met.
struct RequirementActionResult {
  bool success = false;
  bool cancelled = false;
};

// A watch on what a predicate reads. It ends with its owner.
struct RequirementWatch {
  std::vector<Subscription> subscriptions;
  std::vector<DelayedCalls::Ticket> timers;
};

class BasePredicate {
 public:
  using Done = std::function<void(RequirementActionResult)>;  // may be empty
  // An answer in place of the predicate's own, or nothing.
  using Override =
      std::function<std::optional<bool>(const RequirementContext&, const BasePredicate&)>;

  virtual ~BasePredicate() = default;

  virtual bool Evaluate(const RequirementContext& context) const = 0;
  // Combinators ask `instead` about each of their parts.
  virtual bool EvaluateWithOverride(const RequirementContext& context,
                                    const Override& instead) const;

  // What to tell the player; empty for nothing.
  virtual std::string GetShortMessage(const RequirementContext& context) const;
  virtual std::string GetDescription(const RequirementContext& context) const;
  // That of each part, whether it holds or not, without the empty ones.
  virtual std::vector<std::string> GetShortMessages(const RequirementContext& context) const;

  // Tries to get the player there. ActSuccess is for a requirement that holds, and may still ask
  // for a confirmation. The answer may come later, when the predicate is gone; the profile isn't.
  virtual void Act(const RequirementContext& context, Done done) const;
  virtual void ActSuccess(const RequirementContext& context, Done done) const;

  // For a progress bar. Whether the requirement holds is for Evaluate to say.
  virtual int32_t GetGoalProgress() const { return 1; }
  virtual int32_t GetCurrentProgress(const RequirementContext& context) const;

  // Calls `recheck` whenever the answer may have changed, also when the predicate is gone.
  virtual void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
                     RequirementWatch& watch) const;

  // Null for a predicate without a record.
  virtual const config::RequirementTemplate* Template() const = 0;

 protected:
  static void Report(const Done& done, RequirementActionResult result) {
    if (done) done(result);
  }
};

// Null stands for no requirement, which is always met.
using PredicatePtr = std::shared_ptr<const BasePredicate>;

// The usual base of a predicate: one for the records of one kind.
template <class Requirement>
class Predicate : public BasePredicate {
 public:
  using RecordKind = Requirement;

  explicit Predicate(const Requirement& record) : record_(record) {}
  const config::RequirementTemplate* Template() const override { return &record_; }

 protected:
  const Requirement& Record() const { return record_; }

 private:
  const Requirement& record_;
};

// A predicate for a record that no config has; the two live together.
template <class SomePredicate, class... Args>
PredicatePtr MakePredicate(typename SomePredicate::RecordKind record, Args&&... args) {
  struct Pair {
    Pair(typename SomePredicate::RecordKind&& made, Args&&... rest)
        : record(std::move(made)), predicate(record, std::forward<Args>(rest)...) {}
    const typename SomePredicate::RecordKind record;
    const SomePredicate predicate;
  };
  const auto pair = std::make_shared<Pair>(std::move(record), std::forward<Args>(args)...);
  return PredicatePtr(pair, &pair->predicate);
}

}  // namespace vorn
