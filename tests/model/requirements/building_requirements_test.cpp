// What it takes to build, to upgrade and to have free builders for it.
#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/recording_ui.h"
#include "model/requirements/requirement_world.h"
#include "model/requirements/requirements.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using config::ResourceType;
using Events = std::vector<std::string>;

struct BuildingRequirements : testing::Test {
  // Dereferences the lookup without a check, so the id has to exist in the demo game.
  const config::BuildingTemplate& Building(std::string_view id) {
    return *DemoGame().GetBuildingById(id);
  }
  // Reads the outcome as soon as Act returns, so it suits actions that answer during the call.
  std::string Act(const config::BuildingTemplate& building) {
    Outcome outcome;
    Requirements::Act(building, player.user, outcome.Done());
    return outcome.text;
  }

  DemoPlayer player;
  // Has to stay below player: members are initialised in the order of their declaration, and this
  // one needs the context.
  RecordingUi& ui = RecordUi(player.context);
};

TEST_F(BuildingRequirements, TellPricesFromOtherReasons) {
  // Of mortars a castle allows MAX[level].
  const config::BuildingTemplate& mortar = Building("mortar-1");
  const auto& allowed = mortar.buildingUpgradePath()->maximumPerCastleLevel;
  // Picks the last entry of the list: with five entries the castle level is 4, and allowed[4]
  // equals allowed.back(). There is then no higher castle in the list that would allow more.
  player.World().castleLevel = static_cast<int32_t>(allowed.size()) - 1;

  // Evaluates anew on each call, so the same check can follow the changes to resources and
  // buildings.
  const auto check = [&] { return Requirements::EvalBuilding({player.user, &mortar}); };
  EXPECT_FALSE(check().passed);
  EXPECT_TRUE(check().IsCostRelatedRequirementOnly());
  // Hands out exactly the price, which is enough.
  for (const config::Resource& cost : mortar.costs)
    player.user.resources.Set(cost.type, cost.amount);
  EXPECT_TRUE(check().passed);

  // Uses up the limit. From here on the reason isn't the cost, and the message changes with it.
  for (int32_t i = 0; i < allowed.back(); ++i) player.World().Build(mortar);
  EXPECT_FALSE(check().passed);
  EXPECT_FALSE(check().IsCostRelatedRequirementOnly());
  EXPECT_EQ(check().GetShortMessage(), "You have reached your limit");
  EXPECT_EQ(Act(mortar), "cancelled") << "no castle would help";

  player.context.skipBuildingRequirements = true;
  // The limit is still reached; the switch in the context alone turns the answer around.
  EXPECT_EQ(Act(mortar), "success");
}

TEST_F(BuildingRequirements, PointToTheCastleThatIsTooSmall) {
  player.World().castleLevel = 1;
  // Keeps the number of the castle, because the hint is expected to point at that very building.
  const int32_t castle = player.World().Build(Building("castle-1"));
  EXPECT_EQ(Act(Building("wall-3")), "unmet");
  // Stops the test if there is no dialog, since the next lines read the first one.
  ASSERT_EQ(ui.dialogs.size(), 1u);
  EXPECT_EQ(ui.dialogs[0].title, "Level 3 castle required");
  // The dialog shows the castle that is needed, not the one that stands there.
  EXPECT_EQ(ui.dialogs[0].building->id, "castle-3");
  EXPECT_EQ(ui.events, Events{"point to " + std::to_string(castle)});
}

TEST_F(BuildingRequirements, OfferToFinishTheNextWorkForAFreeBuilder) {
  player.World().builders = player.World().buildersInUse = 2;
  // The price to skip equals the seconds left, so the amount paid tells which work was chosen. The
  // second building is due first, in 30 seconds.
  for (const int32_t seconds : {90, 30, 60}) {
    player.World().Build(Building("mortar-1"));
    HomeBuilding& building = player.World().buildings.back();
    building.workInProgress = true;
    building.workFinishTime = player.now + std::chrono::seconds(seconds);
    building.skipWorkCost = seconds;
  }
  // Notes the building instead of charging for it, so the player's premium resource changes only
  // where the test sets it.
  struct Skips : PlayerActions {
    std::vector<int32_t> skipped;
    void PayToSkipBuildingWork(UserProfile&, int32_t building, const std::string&) override {
      skipped.push_back(building);
    }
  };
  auto actions = std::make_unique<Skips>();
  // Taken before the pointer is moved away. The object itself stays where it is, so the reference
  // is good while the context owns it.
  const std::vector<int32_t>& skipped = actions->skipped;
  player.context.ports.actions = std::move(actions);

  config::FreeBuilderRequirement requirement;
  const auto act = [&] {
    Outcome outcome;
    const auto predicate = player.context.Predicates().Create(&requirement);
    Requirements::Eval(predicate, {player.user}).Act(outcome.Done());
    return outcome.text;
  };
  EXPECT_EQ(act(), "unmet") << "the player can't pay";
  EXPECT_TRUE(skipped.empty());
  // Exactly the price of the work that is due first; the others cost 60 and 90.
  player.user.resources.Set(ResourceType::Premium, 30);
  EXPECT_EQ(act(), "success");
  EXPECT_EQ(skipped, std::vector<int32_t>{2});

  // Lets the work become free while the dialog is open, before the answer can be given.
  struct Ponders : RecordingUi {
    explicit Ponders(HomeBuilding& building) : next(building) {}
    void ShowRequirement(const RequirementDialogData& dialog,
                         std::function<void(bool)> answer) override {
      next.skipWorkCost = 0;
      RecordingUi::ShowRequirement(dialog, std::move(answer));
    }
    HomeBuilding& next;
  };
  // With nothing to pay with, success depends on the price being looked at again after the answer:
  // 30 when asked, 0 when answered.
  player.user.resources.Set(ResourceType::Premium, 0);
  // Index 1 is the building with number 2, the one due first.
  player.context.ports.ui = std::make_unique<Ponders>(player.World().buildings.at(1));
  EXPECT_EQ(act(), "success") << "it is due by now";

  player.World().builders = 3;
  EXPECT_TRUE(Requirements::Eval(&requirement, {player.user}));
  // As a signed 32-bit number this would be -1, and the one free builder would meet it.
  requirement.numberOfBuilders = 0xFFFFFFFF;
  EXPECT_FALSE(Requirements::Eval(&requirement, {player.user}));
}

// Buildings of one kind, counted without regard to the selector.
TEST_F(BuildingRequirements, CountBuildings) {
  config::BuildingRequirement requirement;
  requirement.selector.Ensure();
  const auto holds = [&] { return Requirements::Eval(&requirement, {player.user}); };
  EXPECT_FALSE(holds());
  player.World().Build(Building("mortar-1"));
  EXPECT_TRUE(holds());
  requirement.quantityRequired = config::IntRange{2, 3};
  EXPECT_FALSE(holds());
  player.World().Build(Building("mortar-1"));
  EXPECT_TRUE(holds());
  // Makes five, which is more than the upper bound of 3.
  for (int i = 0; i < 3; ++i) player.World().Build(Building("mortar-1"));
  EXPECT_FALSE(holds());

  requirement.onCanvas = true;
  EXPECT_FALSE(holds()) << "no world is shown";
  // Says 2 where the profile has five buildings, so the requirement of 2 to 3 holds only if the
  // shown world was asked.
  struct TwoBuildings final : RequirementWorld {
    float GetVariable(std::string_view) const override { return 0; }
    std::optional<int32_t> AttackerMana() const override { return {}; }
    std::optional<int32_t> TroopCount(bool) const override { return {}; }
    int32_t CountBuildings(const config::BuildingSelector&) const override { return 2; }
  } shown;
  player.context.ports.shownWorld = &shown;
  EXPECT_TRUE(holds());
}

TEST_F(BuildingRequirements, StopCountingWhenItIsDecided) {
  for (int i = 0; i < 120; ++i) player.World().Build(Building("mortar-1"));
  // There are 120 mortars. Without a range the first one decides. With 2 to 3 counting ends at 4,
  // one past the bound, and with 2 to 98 at 99. An upper bound of 99 doesn't limit anything, so
  // the second building settles it. With 130 to 200 nothing is decided early and all 120 are
  // counted.
  const struct {
    veskel::Box<config::IntRange> quantity;
    bool holds;
    int32_t progress;
  } cases[] = {{{}, true, 1},
               {config::IntRange{2, 3}, false, 4},
               {config::IntRange{2, 98}, false, 99},
               {config::IntRange{2, 99}, true, 2},
               {config::IntRange{130, 200}, false, 120}};
  config::BuildingRequirement requirement;
  for (const auto& [quantity, holds, progress] : cases) {
    requirement.quantityRequired = quantity;
    EXPECT_EQ(Requirements::Eval(&requirement, {player.user}), holds) << progress;
    EXPECT_EQ(player.context.Predicates().Create(&requirement)->GetCurrentProgress({player.user}),
              progress);
  }
}

TEST_F(BuildingRequirements, KnowABuildingByItsLine) {
  const config::RequirementTemplate* isTower = DemoGame().GetRequirementById("is-tower");
  // The level is of no importance here, as the requirement goes by the line. A wall, a troop and a
  // missing target fail alike below.
  EXPECT_TRUE(Requirements::Eval(isTower, {player.user, &Building("mortar-2")}));
  EXPECT_FALSE(Requirements::Eval(isTower, {player.user, &Building("wall-1")}));
  EXPECT_FALSE(Requirements::Eval(isTower, {player.user, &DemoGame().troops.front()}));
  EXPECT_FALSE(Requirements::Eval(isTower, {player.user}));
}

TEST_F(BuildingRequirements, AskForTheLowestWorkshopThatWillDo) {
  // The first takes warriors to level 4, the second further.
  const config::TroopTemplate* vanguard = DemoGame().GetTroopById("lum-vanguard-3");
  ASSERT_TRUE(vanguard);
  const auto predicate = Requirements::GetTroopPredicate(*vanguard, player.user, false, true);
  ASSERT_TRUE(predicate);
  const auto* record = veskel::As<config::BuildingRequirement>(predicate->Template());
  ASSERT_TRUE(record);
  // Both workshops share this path, so the lower bound of the level range below is what tells the
  // first from the second.
  EXPECT_EQ(record->selector->upgradePath(), Building("workshop-1").buildingUpgradePath());
  EXPECT_EQ(record->selector->levelRange->min, 1);
}

}  // namespace
}  // namespace vorn
