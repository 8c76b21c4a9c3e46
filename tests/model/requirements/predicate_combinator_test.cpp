/*
 * Pins down how And, Or and Not join the answers, messages, progress and remedies of their parts.
 * A fake part writes each request for help or confirmation into a shared log, so a table can
 * compare not just the outcome but also which parts were asked and in which order. Further tests
 * cover what becomes of null parts, the flat list of messages from nested combinators, and a
 * premium price joined with a requirement from the demo data.
 */
#include "model/requirements/predicate_combinator.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/requirements/recording_ui.h"
#include "model/requirements/requirements.h"
#include "model/requirements/resource_predicate.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using config::RequirementOperator;
using config::ResourceType;

// What it is asked goes into a log. Its remedy ends as told; a success meets it.
class Part : public BasePredicate {
 public:
  // The log is held by reference and shared by the parts of one case, so it must outlive them; the
  // tests declare it before the parts.
  Part(std::string name, bool holds, RequirementActionResult result, std::string& log)
      : name_(std::move(name)), holds_(holds), result_(result), log_(log) {}

  bool Evaluate(const RequirementContext&) const override { return holds_; }
  std::string GetShortMessage(const RequirementContext&) const override { return name_; }
  void Act(const RequirementContext&, Done done) const override {
    log_ += "help " + name_ + ", ";
    // The new state is set before done is called, because a combinator may go on to the next part,
    // or look at this one again, from within that callback.
    holds_ = result_.success;
    done(result_);
  }
  void ActSuccess(const RequirementContext&, Done done) const override {
    log_ += "confirm " + name_ + ", ";
    done({.success = true});
  }
  const config::RequirementTemplate* Template() const override { return nullptr; }

 private:
  const std::string name_;
  mutable bool holds_;
  const RequirementActionResult result_;
  std::string& log_;
};

// Each character of parts becomes one part, named by its position: in "1us" part 0 holds, part 1
// stays unmet and part 2 can be met.
struct Case {
  RequirementOperator how;
  std::string parts;  // '1' holds, 's' can be met, 'u' stays unmet, 'c' is cancelled, '-' is none
  bool holds;
  std::string message;
  std::string log;
  std::string outcome;
};

TEST(PredicateCombinator, JoinsAnswersMessagesAndRemedies) {
  constexpr auto And = RequirementOperator::And;
  constexpr auto Or = RequirementOperator::Or;
  constexpr auto Not = RequirementOperator::Not;
  // In "1ss" parts 1 and 2 are helped first and only then is part 0 confirmed; the helped ones
  // need no confirmation. In "uss" Or stops at the first success, so part 2 is never asked. In
  // "uc" a cancelled part outweighs an unmet one. A null part counts as met, which is why "u-"
  // holds. Not looks at the first part alone: for "1" the help leaves part 0 unmet, and that is
  // just what Not needs to succeed.
  const Case cases[] = {
      {And, "", true, "", "", "success"},
      {And, "11", true, "", "confirm 0, confirm 1, ", "success"},
      // What is missing comes first, and nothing is confirmed in vain.
      {And, "1ss", false, "1", "help 1, help 2, confirm 0, ", "success"},
      {And, "1us", false, "1", "help 1, ", "unmet"},
      {And, "c1s", false, "0", "help 0, ", "cancelled"},
      {And, "-1", true, "", "confirm 1, ", "success"},
      {Or, "", false, "", "", "unmet"},
      {Or, "s1", true, "0", "confirm 1, ", "success"},
      {Or, "us1", true, "0, or 1", "confirm 2, ", "success"},
      {Or, "uss", false, "0, or 1, or 2", "help 0, help 1, ", "success"},
      {Or, "uc", false, "0, or 1", "help 0, help 1, ", "cancelled"},
      {Or, "uu", false, "0, or 1", "help 0, help 1, ", "unmet"},
      {Or, "u-", true, "0", "", "success"},
      {Not, "", false, "Not ", "", "unmet"},
      {Not, "-", false, "Not ", "", "unmet"},
      {Not, "u1", true, "Not 0", "", "success"},
      {Not, "1", false, "Not 0", "help 0, ", "success"},
  };
  DemoPlayer player;
  for (const Case& c : cases) {
    std::string log;
    std::vector<PredicatePtr> parts;
    for (size_t i = 0; i < c.parts.size(); ++i) {
      const char kind = c.parts[i];
      // A '1' gets neither flag, so helping it ends as unmet and makes it stop holding.
      const RequirementActionResult result{.success = kind == 's', .cancelled = kind == 'c'};
      parts.push_back(kind == '-'
                          ? nullptr
                          : std::make_shared<Part>(std::to_string(i), kind == '1', result, log));
    }
    // The record supplies only the operator here. The parts are handed over directly, so no ids
    // have to be resolved.
    config::RequirementCombinator record;
    record.Operator = c.how;
    const PredicatePtr joined = CreateCombinator(record, std::move(parts));
    const std::string where = std::string(Name(c.how)) + " \"" + c.parts + "\"";

    // The answers are read before the remedy runs, since Act changes the parts: "1ss" would hold
    // afterwards.
    EXPECT_EQ(joined->Evaluate({player.user}), c.holds) << where;
    EXPECT_EQ(joined->GetShortMessage({player.user}), c.message) << where;
    // Progress must reach the goal exactly where Evaluate says yes, for Not and for empty lists as
    // well.
    EXPECT_EQ(joined->GetCurrentProgress({player.user}) >= joined->GetGoalProgress(), c.holds)
        << where;
    Outcome outcome;
    Requirements::Eval(joined, {player.user}).Act(outcome.Done());
    EXPECT_EQ(outcome.text, c.outcome) << where;
    EXPECT_EQ(log, c.log) << where;
  }
}

TEST(PredicateCombinator, LeavesOutWhatIsNoRequirement) {
  const PredicatePtr price = ResourcePredicate::Create({ResourceType::Gold, 5});
  EXPECT_EQ(CreateAnd({nullptr, nullptr}), nullptr);
  // A single remaining part comes back as the same pointer, with no combinator around it. With
  // none remaining the result is null, which stands for no requirement.
  EXPECT_EQ(CreateAnd({nullptr, price, nullptr}), price);
  EXPECT_TRUE(CreateAnd({price, price}));
}

TEST(PredicateCombinator, ListsTheMessagesOfNestedParts) {
  DemoPlayer player;
  std::string log;
  const auto part = [&](std::string message, bool holds) {
    return std::make_shared<Part>(std::move(message), holds, RequirementActionResult(), log);
  };
  const PredicatePtr joined =
      CreateAnd({part("a", true), CreateOr({part("", false), part("b", false), part("c", true)})});
  EXPECT_TRUE(joined->Evaluate({player.user}));
  // The empty message is left out, but parts that hold are listed too, unlike in the short
  // messages of And and Or in the table above.
  EXPECT_EQ(joined->GetShortMessages({player.user}), (std::vector<std::string>{"a", "b", "c"}));
}

TEST(PredicateCombinator, ConfirmsAPremiumPriceAndItsPurposeBesideAnotherRequirement) {
  DemoPlayer player;
  RecordingUi& ui = RecordUi(player.context);
  player.user.resources.Set(ResourceType::Premium, 500);
  // The player's 500 cover the 200, and 200 is above the recording interface's limit of 100, so
  // the price is met and only its confirmation is left to ask for.
  const config::Resource price{ResourceType::Premium, 200};
  const auto offer = Requirements::GetCombinedPredicate(
      {DemoGame().GetRequirementById("castle-level-3")}, &price, false, player.user);

  Outcome outcome;
  ui.agrees = false;
  Requirements::Eval(offer, {player.user}).Act(outcome.Done());
  EXPECT_EQ(outcome.text, "cancelled");
  // The purpose comes with the context of each question, so the same predicate words its second
  // confirmation differently. The player still refuses.
  Requirements::Eval(offer, {.profile = player.user, .purpose = "a ring"}).Act(outcome.Done());
  EXPECT_EQ(ui.events, (std::vector<std::string>{"confirm 200", "confirm 200 for a ring"}));
}

}  // namespace
}  // namespace vorn
