/*
 * Checks when the place a player is at meets a requirement for a place. A table pairs a wanted
 * client context with a live one, and each row is evaluated with the live one set on the player's
 * context. If the row has one, it is evaluated again with the live one handed over in the
 * RequirementContext instead. A second test follows the watcher, which is called when the client
 * context is set and for no longer than its RequirementWatch exists.
 */
#include "model/requirements/context_predicate.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/requirements/predicate_cache.h"
#include "records/config/event.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

// Either box may be empty: without a wanted place the requirement fails, and without a live one
// the player is nowhere.
struct ContextCase {
  const char* what;
  veskel::Box<config::ClientContext> wanted, live;
  bool holds;
};

TEST(ContextPredicate, MatchesPlacesOfTheSameKind) {
  using Stage = config::BattleDirectorStage;
  using Dragging = config::BattleDraggingState;
  const auto home = [](BooleanOrDontCare selected, int32_t tab = 0, const char* line = nullptr) {
    config::MyCanvasContext place;
    place.selected = selected;
    place.contextTab = tab;
    // Names a line only if asked to. A selection that isn't known to be of that line doesn't
    // match.
    if (line) place.buildingSelectedTest.Ensure().upgradePath_id = line;
    return place;
  };
  const auto battle = [](Stage stage, Dragging dragging) {
    config::InBattleContext place;
    place.inBattleStage = stage;
    place.draggingDeploy = dragging;
    return place;
  };
  const auto dialog = [](const char* name, const char* content) {
    config::DialogTypeContext place;
    place.dialogClass = name;
    place.content = content;
    return place;
  };
  const auto alliance = [](BooleanOrDontCare throne) {
    config::AllianceMapContext place;
    place.throneRoomOpen = throne;
    return place;
  };
  constexpr auto True = BooleanOrDontCare::True;
  constexpr auto False = BooleanOrDontCare::False;
  constexpr auto DontCare = BooleanOrDontCare::DontCare;
  // Loose values in the wanted place match whatever is live: tab 0 accepts tab 2, while tab 1
  // doesn't.
  const ContextCase cases[] = {
      {"nowhere", home(DontCare), {}, false},
      {"nothing wanted", {}, home(False), false},
      {"another kind", config::InShopContext(), home(False), false},
      {"selection doesn't matter", home(DontCare), home(True), true},
      {"nothing must be selected", home(False), home(True), false},
      {"something must be selected", home(True), home(True), true},
      {"that one must be selected", home(True, 0, "wall"), home(True), false},
      {"any tab", home(True, 0), home(True, 2), true},
      {"another tab", home(True, 1), home(True, 2), false},
      {"any battle", battle(Stage::Any, Dragging::AnyDraggingState),
       battle(Stage::Started, Dragging::DraggingTroop), true},
      {"another stage", battle(Stage::Finished, Dragging::AnyDraggingState),
       battle(Stage::Started, Dragging::DraggingTroop), false},
      {"dialog with any content", dialog("Shop", ""), dialog("Shop", "gold"), true},
      {"dialog with other content", dialog("Shop", "alloy"), dialog("Shop", "gold"), false},
      {"throne room closed", alliance(False), alliance(True), false},
      {"the map is enough", config::WorldMapContext(), config::WorldMapContext(), true},
  };
  DemoPlayer player;
  for (const ContextCase& c : cases) {
    config::ContextRequirement requirement;
    requirement.context = c.wanted;
    const ContextPredicate predicate(requirement);
    player.context.SetClientContext(c.live.get());
    EXPECT_EQ(predicate.Evaluate({player.user}), c.holds) << c.what;
    if (!c.live) continue;
    // Clears the player's own place, so that only the one handed over can give the answer.
    player.context.SetClientContext(nullptr);
    EXPECT_EQ(predicate.Evaluate({player.user, nullptr, c.live.get()}), c.holds) << c.what;
  }
}

TEST(ContextPredicate, CallsItsWatcherWhenThePlayerGoesElsewhere) {
  DemoPlayer player;
  // Wants no place and so never holds, yet its watcher is called: the call follows the setting of
  // the context, not a change of the answer.
  const config::ContextRequirement requirement;
  int calls = 0;
  {
    RequirementWatch watch;
    player.context.Predicates()
        .Create(&requirement)
        ->Watch(
            player.user, [&calls] { ++calls; }, watch);
    player.context.SetClientContext(nullptr);
  }
  // The watch ended with the block above, so this second call isn't counted.
  player.context.SetClientContext(nullptr);
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace vorn
