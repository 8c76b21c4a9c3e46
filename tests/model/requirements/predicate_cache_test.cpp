/*
 * Checks how requirement records turn into predicates through a context's cache, and how
 * requirements are evaluated and acted on at the edges: no record, a record without a kind,
 * records that contain each other, and a context without a logged in player. A DemoPlayer supplies
 * the cache and the user who is asked about. Where a remedy is tried, a recording interface goes
 * into the context first, since its messages and dialogs are compared afterwards.
 */
#include "model/requirements/predicate_cache.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/recording_ui.h"
#include "model/requirements/requirements.h"
#include "records/config/requirement.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

TEST(PredicateCache, MakesOnePredicateForEachId) {
  DemoPlayer player;
  PredicateCache& cache = player.context.Predicates();
  const auto* never = DemoGame().GetRequirementById("never");
  const PredicatePtr predicate = cache.Create(never);
  ASSERT_TRUE(predicate);
  EXPECT_EQ(predicate->Template(), never);
  EXPECT_EQ(cache.Create(never), predicate);

  // This second GameData holds its own "never" record, with the same id at another address. Were
  // the cache to go by id alone after SetData, it would hand back a predicate whose template is
  // still the old record.
  const auto newer = GameData::FromBytes(PackagedResources().Read("gameconfig").value());
  player.context.SetData(*newer);
  const PredicatePtr current = cache.Create(newer->GetRequirementById("never"));
  EXPECT_EQ(current->Template(), newer->GetRequirementById("never"));

  const config::ConstantRequirement nameless;  // such as one made by code
  // Both results live until the comparison is over, so the second cannot pass by reusing the
  // address of a freed first one.
  EXPECT_NE(cache.Create(&nameless), cache.Create(&nameless));
}

TEST(PredicateCache, KnowsEveryKind) {
  DemoPlayer player;
  // The kinds come from the record type's own list, so a kind added there without a predicate
  // fails here by its name.
  for (const veskel::RecordType* kind : config::RequirementTemplate::kType.kinds) {
    veskel::Box<config::RequirementTemplate> requirement;
    veskel::BoxAccess::Reset(requirement, veskel::CreateRecord(*kind));
    const PredicatePtr predicate = player.context.Predicates().Create(requirement.get());
    ASSERT_TRUE(predicate) << kind->name;
    // A record with nothing in it is still no reason to fail.
    predicate->Evaluate({player.user});
    predicate->GetShortMessage({player.user});
    predicate->GetDescription({player.user});
  }
}

TEST(PredicateCache, EndsWhereARequirementIsAPartOfItself) {
  config::GameConfig game;
  config::RequirementCombinator loop;
  loop.id = "loop";
  // Resolving "loop" leads to "back", which names "loop" again before "never". Following the ids
  // without end would overflow the stack; the answer has to come, and it is false.
  loop.requirements_id = {"back"};
  config::RequirementCombinator back;
  back.id = "back";
  back.requirements_id = {"loop", "never"};
  config::ConstantRequirement never;
  never.id = "never";
  game.requirements = {loop, back, never};
  const GameData data(std::move(game));

  DemoPlayer player(data);
  EXPECT_FALSE(Requirements::Eval(data.GetRequirementById("loop"), {player.user}));
}

TEST(Requirements, HoldWhereNothingIsRequired) {
  DemoPlayer player;
  const config::RequirementTemplate withoutKind;
  EXPECT_TRUE(Requirements::Eval(nullptr, RequirementContext{player.user}));
  EXPECT_TRUE(Requirements::Eval(&withoutKind, {player.user}));
  // The null entry asks for nothing, so "never" alone decides.
  const std::vector<const config::RequirementTemplate*> several = {
      nullptr, DemoGame().GetRequirementById("never")};
  EXPECT_FALSE(Requirements::Eval(several, {player.user}));
}

TEST(Requirements, AreExplainedWhereNothingElseHelps) {
  DemoPlayer player;
  RecordingUi& ui = RecordUi(player.context);
  Outcome outcome;
  const config::RequirementTemplate* tutorial = DemoGame().GetRequirementById("tutorial-done");
  // Without costs there is only an explanation to give: one message, and the remedy ends as
  // cancelled rather than unmet.
  Requirements::Act(tutorial, {}, {player.user}, outcome.Done());
  EXPECT_EQ(outcome.text, "cancelled");
  EXPECT_EQ(ui.events, std::vector<std::string>{"Story progress required"});

  const FalseDummyPredicate comingSoon("Coming soon");
  comingSoon.Act({player.user}, outcome.Done());
  // Index 0 also shows that the message above opened no dialog. The player agrees to this one, yet
  // the outcome stays unmet.
  EXPECT_EQ(ui.dialogs.at(0).title, "Coming soon");
  EXPECT_EQ(outcome.text, "unmet");
}

TEST(Requirements, AreAskedOfNobodyBeforeTheLogin) {
  // The context has game data but no user, so even a requirement that a player might meet is
  // answered with false.
  ModelContext context(DemoGame());
  EXPECT_FALSE(Requirements::Eval(DemoGame().GetRequirementById("never"), context));
  EXPECT_FALSE(Requirements::Eval(DemoGame().GetRequirementById("player-level-4"), context));
}

}  // namespace
}  // namespace vorn
