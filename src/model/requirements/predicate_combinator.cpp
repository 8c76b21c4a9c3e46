/*
 * Joins requirements by And, Or or Not. Both ways of evaluating run through Combine, which applies
 * the operator; a null part counts as met for And and Or, while Not looks at the first part alone.
 * For And and Or, Act orders the parts by whether they hold and gives them to PartByPart, which
 * moves on from one callback to the next. CreateAnd and CreateOr drop nulls and wrap only two or
 * more predicates, whereas CreateCombinator takes the parts of a config record as they are.
 */
#include "model/requirements/predicate_combinator.h"

#include <algorithm>
#include <limits>

#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using config::RequirementOperator;

// Takes up one part after the other, each when the player has answered the one before.
class PartByPart : public std::enable_shared_from_this<PartByPart> {
 public:
  PartByPart(std::vector<PredicatePtr> parts, bool needsAll, const RequirementContext& context,
             BasePredicate::Done done)
      : parts_(std::move(parts)), needsAll_(needsAll), context_(context), done_(std::move(done)) {}

  void Continue() {
    // Getting past the last part means that all succeeded if all are needed, and that none did if
    // one will do, so needsAll_ is itself the result. An empty list thus succeeds for And and
    // fails for Or.
    if (next_ == parts_.size()) return Finish({.success = needsAll_});
    // The index moves on before the part is acted on, because the callback may come at once and
    // call Continue from within this call.
    const PredicatePtr& part = parts_[next_++];
    // The callback shares ownership and keeps this object alive while an answer is awaited, which
    // is why it has to be created by make_shared.
    BasePredicate::Done onDone = [self = shared_from_this()](RequirementActionResult result) {
      // Under And a success leads on and a failure ends the walk; under Or it is the other way
      // round. A cancel ends both, and the result that ended the walk is what the caller gets.
      const bool goOn = !result.cancelled && result.success == self->needsAll_;
      if (goOn) return self->Continue();
      self->Finish(result);
    };
    // Asked only now: the parts before may have changed the answer.
    if (!part) {
      onDone({.success = true});
    } else if (part->Evaluate(context_)) {
      // A part that holds still gets its turn, since it can have something to do, such as
      // confirming a price.
      part->ActSuccess(context_, std::move(onDone));
    } else {
      part->Act(context_, std::move(onDone));
    }
  }

 private:
  void Finish(RequirementActionResult result) {
    if (done_) done_(result);
  }

  const std::vector<PredicatePtr> parts_;
  const bool needsAll_;
  // A copy, because the walk can outlast the call that started it.
  const RequirementContext context_;
  const BasePredicate::Done done_;
  size_t next_ = 0;
};

class PredicateCombinator : public Predicate<config::RequirementCombinator> {
 public:
  PredicateCombinator(const config::RequirementCombinator& record, std::vector<PredicatePtr> parts)
      : Predicate(record), parts_(std::move(parts)) {}

  bool Evaluate(const RequirementContext& context) const override {
    return Combine([&](const BasePredicate& part) { return part.Evaluate(context); });
  }

  bool EvaluateWithOverride(const RequirementContext& context,
                            const Override& instead) const override {
    // The override is asked about the combination as a whole first. Its answer settles the matter;
    // without one, each part that is evaluated is put to it in the same way.
    if (const std::optional<bool> answer = instead(context, *this)) return *answer;
    return Combine(
        [&](const BasePredicate& part) { return part.EvaluateWithOverride(context, instead); });
  }

  std::string GetShortMessage(const RequirementContext& context) const override;
  std::vector<std::string> GetShortMessages(const RequirementContext& context) const override;

  void Act(const RequirementContext& context, Done done) const override;
  // What is to be bought can have become too dear since, so this is the same way.
  void ActSuccess(const RequirementContext& context, Done done) const override {
    Act(context, std::move(done));
  }

  int32_t GetGoalProgress() const override;
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    // All or nothing: with goals of 3 and 5 under And, the progress is 0 until both parts hold and
    // then jumps to 8.
    return Evaluate(context) ? GetGoalProgress() : 0;
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    // Parts that hold now are watched as well, since a change in them can turn the result too.
    for (const PredicatePtr& part : parts_) {
      if (part) part->Watch(profile, recheck, watch);
    }
  }

 private:
  // Null both when there are no parts and when the first one is missing.
  const BasePredicate* First() const { return parts_.empty() ? nullptr : parts_.front().get(); }

  template <class Holds>
  bool Combine(Holds holds) const {
    const auto partHolds = [&](const PredicatePtr& part) {
      if (part) return holds(*part);
      Logger::WarnCh(LogChannels::Config, "Invalid subpredicate of", Record().id);
      return true;
    };
    switch (Record().Operator) {
      case RequirementOperator::And:
        // Stops at the first part that fails, as Or does at the first that holds, so later parts
        // may not be asked. With no parts at all, And is true and Or is false.
        return std::all_of(parts_.begin(), parts_.end(), partHolds);
      case RequirementOperator::Or:
        return std::any_of(parts_.begin(), parts_.end(), partHolds);
      case RequirementOperator::Not:
        // Without a first part, Not is false rather than true. Any further parts are ignored.
        return First() && !holds(*First());
    }
    return false;
  }

  const std::vector<PredicatePtr> parts_;
};

std::string PredicateCombinator::GetShortMessage(const RequirementContext& context) const {
  // A text in the record goes before whatever the parts would say.
  if (!Record().failText.empty()) return Lang::Tran(Record().failText);
  if (Record().Operator == RequirementOperator::Not) {
    const std::string message = First() ? First()->GetShortMessage(context) : std::string();
    return Lang::Tran("requirement-not", {{"RequirementShortString", message}},
                      "Not [RequirementShortString]");
  }

  // Under And, the first unmet part that has a message speaks alone. Under Or, the messages of all
  // unmet parts are joined, since meeting any one of them would do.
  std::string messages;
  for (const PredicatePtr& part : parts_) {
    if (!part || part->Evaluate(context)) continue;
    const std::string message = part->GetShortMessage(context);
    if (message.empty()) continue;
    if (Record().Operator == RequirementOperator::And) return message;
    if (!messages.empty()) messages += Lang::Tran("requirement-joiner-or", ", or ");
    messages += message;
  }
  return messages;
}

std::vector<std::string> PredicateCombinator::GetShortMessages(
    const RequirementContext& context) const {
  // Takes in the messages of all parts, including those that hold; neither the operator nor
  // failText plays a role here.
  std::vector<std::string> messages;
  for (const PredicatePtr& part : parts_) {
    if (!part) continue;
    for (std::string& each : part->GetShortMessages(context)) messages.push_back(std::move(each));
  }
  return messages;
}

void PredicateCombinator::Act(const RequirementContext& context, Done done) const {
  const bool needsAll = Record().Operator == RequirementOperator::And;
  if (!needsAll && Record().Operator != RequirementOperator::Or) {
    // Not has nothing to act on if it already holds or has no first part, so the outcome is
    // reported straight away.
    if (Evaluate(context) || !First()) return Report(done, {.success = Evaluate(context)});
    // Acts on the inner part and turns its result round: its failure is a success here. A cancel
    // is kept apart, since it would otherwise pass for a failure and so for success.
    return First()->Act(context, [done = std::move(done)](RequirementActionResult result) {
      Report(done,
             {.success = !result.cancelled && !result.success, .cancelled = result.cancelled});
    });
  }

  // Where all are needed, what is missing comes first: nobody wants to confirm a price and then
  // hear that something else stands in the way. Where one will do, it is one that holds.
  std::vector<PredicatePtr> parts = parts_;
  // Parts for which this is true move to the front: the unmet ones under And, the met ones under
  // Or. Within both groups the order of the config stays. Under And, parts that are met, unmet,
  // met, unmet are taken up in the order 2, 4, 1, 3.
  std::stable_partition(parts.begin(), parts.end(), [&](const PredicatePtr& part) {
    return (!part || part->Evaluate(context)) != needsAll;
  });
  // The pointer made here goes away with this statement; from then on the pending callback alone
  // holds the object.
  std::make_shared<PartByPart>(std::move(parts), needsAll, context, std::move(done))->Continue();
}

int32_t PredicateCombinator::GetGoalProgress() const {
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  if (Record().Operator == RequirementOperator::Not) return 1;
  const bool isSum = Record().Operator == RequirementOperator::And;
  // Or starts at the maximum so that any part can lower it. Goals of 3 and 5 give 8 under And and
  // 3 under Or. The sum is kept in 64 bits and capped at the end.
  int64_t goal = isSum ? 0 : kMax;
  for (const PredicatePtr& part : parts_) {
    if (!part) continue;
    const int64_t partGoal = part->GetGoalProgress();
    goal = isSum ? goal + partGoal : std::min(goal, partGoal);
  }
  return static_cast<int32_t>(std::min<int64_t>(goal, kMax));
}

PredicatePtr Join(RequirementOperator how, std::vector<PredicatePtr> predicates) {
  // Nulls go before the count is taken: if a single predicate is left it is returned unwrapped,
  // and if none is left the result is null.
  std::erase(predicates, nullptr);
  if (predicates.empty()) return nullptr;
  if (predicates.size() == 1) return std::move(predicates.front());
  config::RequirementCombinator record;
  record.Operator = how;
  return MakePredicate<PredicateCombinator>(std::move(record), std::move(predicates));
}

}  // namespace

PredicatePtr CreateAnd(std::vector<PredicatePtr> predicates) {
  return Join(RequirementOperator::And, std::move(predicates));
}

PredicatePtr CreateOr(std::vector<PredicatePtr> predicates) {
  return Join(RequirementOperator::Or, std::move(predicates));
}

PredicatePtr CreateCombinator(const config::RequirementCombinator& record,
                              std::vector<PredicatePtr> parts) {
  return std::make_shared<PredicateCombinator>(record, std::move(parts));
}

}  // namespace vorn
