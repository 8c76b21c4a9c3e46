/*
 * Checks the predicates on troops, combiners, power cores, boosts and troop stories, mostly
 * against a small demo army. Plain yes or no questions go through tables: each entry fills a fresh
 * record, Make links it to the demo game, and Check compares the answer of Requirements::Eval with
 * the expected one. Where the count, the message or the watcher matters, a test creates a
 * predicate from the army's context and asks it directly. Several tests keep that one predicate
 * while the army changes, so they also cover what it remembers between calls.
 */
#include "model/requirements/army_predicates.h"

#include <gtest/gtest.h>

#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/demo_army.h"
#include "model/profile/player_info.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_boosts.h"
#include "records/config/requirement.h"
#include "records/record.h"

namespace vorn {
namespace {

// Linking comes last, because the ids that fill writes have to be in the record by then. A generic
// lambda gives the compiler nothing to deduce Requirement from, so callers that pass one have to
// name the type.
template <class Requirement>
Requirement Make(void (*fill)(Requirement&)) {
  Requirement requirement;
  fill(requirement);
  veskel::Link(requirement, DemoGame().Root());
  return requirement;
}

// One row of a table. As fill is a plain function pointer, the lambdas in the rows can't capture
// anything; whatever a row needs has to be written inside it.
template <class Requirement>
struct ArmyCase {
  const char* what;
  bool holds;
  void (*fill)(Requirement&);
};

// Makes a new record for each row, so a range set in one row can't leak into the next. Requirement
// has to be named by callers that write the rows in place, since it can't be deduced from nested
// braces.
template <class Requirement>
void Check(std::initializer_list<ArmyCase<Requirement>> cases, const RequirementContext& context) {
  for (const auto& [what, holds, fill] : cases) {
    const auto requirement = Make(fill);
    EXPECT_EQ(Requirements::Eval(&requirement, context), holds) << what;
  }
}

// GoogleTest constructs the fixture anew for each test, so troops set in one test are gone in the
// next.
class ArmyRequirements : public ::testing::Test {
 protected:
  DemoArmy army_;
};

TEST_F(ArmyRequirements, CountTroops) {
  using Troops = config::TroopRequirement;
  // The number at the end is the level, and level 0 means locked. That makes three unlocked troops
  // and a locked one, which the quantities below rely on.
  army_.SetTroops({"lum-vanguard-3", "lum-vanguard-prime-1", "lum-beacon-1", "lum-mender-0"});
  Check<Troops>(
      {
          {"one at all", true, [](Troops&) {}},
          {"three", true,
           [](Troops& r) {
             // Without a level range the locked troop is left out, so the count is 3, just enough
             // for 3 to 9.
             r.quantityRequired = config::IntRange{3, 9};
           }},
          {"four, but one is locked", false,
           [](Troops& r) {
             r.quantityRequired = config::IntRange{4, 9};
           }},
          {"four, locked or not", true,
           [](Troops& r) {
             r.quantityRequired = config::IntRange{4, 9};
             // A level range that starts at 0 lets lum-mender-0 in. The count becomes 4, and the
             // same quantity that failed in the row before now holds.
             r.levelRangeRequired = config::IntRange{0, 9};
           }},
          {"not so many", false,
           [](Troops& r) {
             // The upper bound matters too: three unlocked troops are more than 2.
             r.quantityRequired = config::IntRange{1, 2};
           }},
          {"level 3", true,
           [](Troops& r) {
             // Only lum-vanguard-3 fits, and one match is enough when no quantity is given.
             r.levelRangeRequired = config::IntRange{3, 3};
           }},
          {"level 4", false,
           [](Troops& r) {
             r.levelRangeRequired = config::IntRange{4, 9};
           }},
          {"three stars", true,
           [](Troops& r) {
             r.rarityStarRequired = config::IntRange{3, 3};
           }},
          {"level 3 with three stars", false,
           [](Troops& r) {
             // Both ranges have to fit the same troop. The rows above show that the army has a
             // troop with three stars and one at level 3, but these are two different troops, so
             // nothing is counted.
             r.rarityStarRequired = config::IntRange{3, 3};
             r.levelRangeRequired = config::IntRange{3, 9};
           }},
          {"a gunner", true, [](Troops& r) { r.troopClassRequired_id = "gunner"; }},
          {"a scout", false, [](Troops& r) { r.troopClassRequired_id = "scout"; }},
          {"the line", true, [](Troops& r) { r.specificTroopRequired_id = "lum-vanguard"; }},
          {"another line", false, [](Troops& r) { r.specificTroopRequired_id = "lum-prism"; }},
          {"the troop", true, [](Troops& r) { r.troopIdentityRequired_id = "lum-beacon"; }},
          {"its rival", false, [](Troops& r) { r.troopIdentityRequired_id = "vor-cinder"; }},
          {"its rival or the player's own", true,
           [](Troops& r) {
             r.troopIdentityRequired_id = "vor-cinder";
             // The rival alone failed in the row before. With resolveFaction the player's own
             // counterpart will do as well, and the army has it unlocked.
             r.resolveFaction = true;
           }},
      },
      {army_.user});
}

// The count is kept, so whatever may change it has to be noticed.
TEST_F(ArmyRequirements, CountTroopsAnewAfterAChange) {
  const auto twoScouts = Make<config::TroopRequirement>([](auto& r) {
    r.id = "two-scouts";
    r.troopClassRequired_id = "scout";
    r.quantityRequired = config::IntRange{2, 9};
  });
  const auto predicate = army_.context.Predicates().Create(&twoScouts);
  // Asks the same predicate each time and changes just the player, so a count kept from an earlier
  // call would show up here.
  const auto count = [&](PlayerProfile& player) { return predicate->GetCurrentProgress({player}); };

  // The shade is at level 0 and so not counted yet; the courier is the one scout.
  army_.SetTroops({"lum-courier-1", "vor-shade-0"});
  EXPECT_EQ(count(army_.user), 1);
  config::TroopUnlockReward reward;
  reward.troopUpgradePath_id = "vor-shade";
  reward.useTroopFaction = true;
  // The path is given by id, so the reward is linked before the troops get to see it.
  veskel::Link(reward, DemoGame().Root());
  army_.troops.UnlockTroop(reward);
  // The army changed through a reward this time, not through SetTroops, and the kept count of 1
  // has to give way to 2.
  EXPECT_EQ(count(army_.user), 2);

  // Returns the opponent as a temporary, which is destroyed at the end of the check that uses it.
  // That frees its memory for the next opponent; keeping the opponents in variables would take the
  // point out of the checks below.
  const auto makeOpponent = [&](std::vector<std::string> troops) {
    auto opponent = std::make_unique<PlayerProfile>(army_.context);
    model::TroopLevelsTO to;
    for (std::string& troop : troops) to.levels.emplace_back().troopId = std::move(troop);
    opponent->Troops().PopulateFromTroopsTO(to);
    return opponent;
  };
  // The next one is likely to lie where the last one did, and has had as many changes.
  EXPECT_EQ(count(*makeOpponent({"vor-shade-1"})), 1);
  // A count remembered by address and number of changes alone would still say 1 here, from the
  // opponent before.
  EXPECT_EQ(count(*makeOpponent({"vor-cinder-1"})), 0);
  // Counting for opponents in between must not spoil the answer for the user.
  EXPECT_EQ(count(army_.user), 2);
}

TEST_F(ArmyRequirements, TellWhatTroopsAreMissing) {
  const auto three = Make<config::TroopRequirement>([](auto& r) {
    // The lower bound is the goal: of 3 to 4 troops the message and GetGoalProgress both name 3.
    r.quantityRequired = config::IntRange{3, 4};
    r.troopIdentityRequired_id = "lum-vanguard";
  });
  const auto predicate = army_.context.Predicates().Create(&three);
  EXPECT_EQ(predicate->GetShortMessage({army_.user}), "Requires 3 [UserFaction]");
  EXPECT_EQ(predicate->GetGoalProgress(), 3);
  // The same troop three times over counts as three, so duplicates aren't merged.
  army_.SetTroops({"lum-vanguard-1", "lum-vanguard-1", "lum-vanguard-1"});
  EXPECT_EQ(predicate->GetShortMessage({army_.user}), "");
}

TEST_F(ArmyRequirements, TellTroopsApart) {
  using Is = config::IsTroopRequirement;
  // The rows live as long as this variable because they initialise it. Assigning another braced
  // list to it later would leave it pointing at rows that are gone.
  const std::initializer_list<ArmyCase<Is>> cases = {
      {"any", true, [](Is&) {}},
      {"its side", true,
       [](Is& r) {
         // One match in the list is enough; the vanguard is of the second side named.
         r.troopFaction_id = {"vorthane", "lumarch"};
       }},
      {"its class", true, [](Is& r) { r.troopClass_id = {"warrior"}; }},
      {"its name", true, [](Is& r) { r.troopIdentity_id = {"lum-vanguard"}; }},
      {"another class", false,
       [](Is& r) {
         r.troopClass_id = {"gunner", "scout"};
       }},
      {"its name, but another side", false,
       [](Is& r) {
         // Different fields have to hold together: the name fits, the side doesn't, and the answer
         // is no.
         r.troopIdentity_id = {"lum-vanguard"};
         r.troopFaction_id = {"vorthane"};
       }},
  };
  // The troop to judge is the second part of the context. The player's army plays no part in it.
  Check<Is>(cases, {army_.user, Troop("lum-vanguard-1")});
  // Even a requirement without conditions wants a troop: a building fails it, and so does a
  // context without a target below.
  Check<Is>({{"a building", false, [](Is&) {}}},
            {army_.user, DemoGame().GetBuildingById("hangar-1")});
  Check<Is>({{"nothing", false, [](Is&) {}}}, {army_.user});
}

TEST_F(ArmyRequirements, WantCombinersThatAreUnlocked) {
  using Combiner = config::CombinerRequirement;
  model::PlayerTO to;
  to.profile.Ensure().faction = "lumarch";
  // A reference into the transfer object, so that unlocking the combiner further down changes what
  // the second player is filled from.
  model::CombinerLevelTO& zenith = to.combinerLevels.Ensure().levels.emplace_back();
  zenith.combinerId = "lum-zenith";
  zenith.starRank = 2;
  zenith.level = 2;
  const std::initializer_list<ArmyCase<Combiner>> cases = {
      {"any", true, [](Combiner&) {}},
      {"level 2", true,
       [](Combiner& r) {
         r.levelRangeRequired = config::IntRange{2, 5};
       }},
      {"level 3", false,
       [](Combiner& r) {
         r.levelRangeRequired = config::IntRange{3, 5};
       }},
      {"two stars", true,
       [](Combiner& r) {
         r.rarityStarRequired = config::IntRange{2, 2};
       }},
      {"three stars", false,
       [](Combiner& r) {
         r.rarityStarRequired = config::IntRange{3, 9};
       }},
      {"this one", true, [](Combiner& r) { r.CombinerIdentityRequired_id = "lum-zenith"; }},
      {"its rival", true, [](Combiner& r) { r.CombinerIdentityRequired_id = "vor-nadir"; }},
      {"its rival and no other", false,
       [](Combiner& r) {
         // For a lumarch player the rival's name is met by lum-zenith, as the row before shows.
         // Setting factionSpecific takes that exchange away.
         r.CombinerIdentityRequired_id = "vor-nadir";
         r.factionSpecific = true;
       }},
  };
  DemoPlayer unlocking;
  unlocking.user.PopulateFromTO(to, false);
  // Stars and a level aren't enough: until playerHasUnlocked is set, the combiner doesn't meet
  // even a requirement without conditions.
  Check<Combiner>({{"one in the making", false, [](Combiner&) {}}}, {unlocking.user});
  zenith.playerHasUnlocked = true;
  // A second player is filled from the changed object, so nothing of the first filling can affect
  // the answers.
  DemoPlayer player;
  player.user.PopulateFromTO(to, false);
  Check<Combiner>(cases, {player.user});
}

TEST_F(ArmyRequirements, CountPowerCores) {
  using Cores = config::PowerCoreRequirement;
  using config::BooleanOrDontCare;
  model::PowerCoreLevelsTO to;
  // Has to agree with the number of kinds below, as the loop reads one for each core.
  to.levels.resize(3);
  const char* kinds[] = {"whetstone", "whetstone", "rehearsal"};
  for (size_t i = 0; i < to.levels.size(); ++i) {
    to.levels[i].powerCoreId = std::to_string(i);
    to.levels[i].powerCoreTemplateId = kinds[i];
  }
  to.levels[0].powerCoreLevel = 2;
  to.levels[0].assignedTroopUpgradePathId = "lum-vanguard";
  army_.user.PowerCores().PopulateFromPowerCoresTO(to);
  // Core 0 is a whetstone at level 2 in use on a troop; cores 1 and 2 lie about. Unless isEquipped
  // says otherwise, only cores that lie about are counted, hence 2 is met and 3 is not.
  const std::initializer_list<ArmyCase<Cores>> cases = {
      {"none", true, [](Cores&) {}},
      {"two that lie about", true, [](Cores& r) { r.count = 2; }},
      {"three that lie about", false, [](Cores& r) { r.count = 3; }},
      {"three", true,
       [](Cores& r) {
         r.count = 3;
         r.isEquipped = BooleanOrDontCare::DontCare;
       }},
      {"two of a kind", true,
       [](Cores& r) {
         r.count = 2;
         r.powerCoreIds_id = {"whetstone"};
         // One of the two whetstones is in use, so without DontCare the count would stop at 1.
         r.isEquipped = BooleanOrDontCare::DontCare;
       }},
      {"one in use at level 2", true,
       [](Cores& r) {
         r.count = 1;
         r.minLevel = 2;
         r.isEquipped = BooleanOrDontCare::True;
       }},
      {"one at level 3", false,
       [](Cores& r) {
         r.count = 1;
         r.minLevel = 3;
         r.isEquipped = BooleanOrDontCare::DontCare;
       }},
  };
  Check<Cores>(cases, {army_.user});
}

TEST_F(ArmyRequirements, WantABoost) {
  const config::BattleBoostRequirement requirement;
  const auto predicate = army_.context.Predicates().Create(&requirement);
  // Declared before the watch, so that it is still there for the callback until the watch is
  // destroyed.
  int32_t rechecks = 0;
  RequirementWatch watch;
  predicate->Watch(
      army_.user, [&] { ++rechecks; }, watch);
  EXPECT_FALSE(predicate->Evaluate({army_.user}));
  army_.user.Boosts().AddBoost("sunfall", 1);
  EXPECT_TRUE(predicate->Evaluate({army_.user}));
  // Adding the boost calls the watcher once; the two evaluations don't call it.
  EXPECT_EQ(rechecks, 1);
}

// A story of two troops, the second on the other side.
TEST_F(ArmyRequirements, TellAStoryOnceForEachTroop) {
  const KeysAsTexts texts(WrittenTexts({{"tale_V", "So it was."}}));
  const auto ownVanguard =
      Make<config::TroopRequirement>([](auto& r) { r.troopIdentityRequired_id = "lum-vanguard"; });
  const auto ownMarauder =
      Make<config::TroopRequirement>([](auto& r) { r.troopIdentityRequired_id = "vor-marauder"; });
  config::TroopStoryElement story;
  story.storySeenSwitch_id = "tutorialfinished";
  story.dialogueScript.Ensure().dialogue = "tale";
  veskel::Link(story, DemoGame().Root());
  UserProfile& user = army_.user;

  EXPECT_TRUE(ShouldShowStory(user, ownVanguard, story));
  EXPECT_FALSE(ShouldShowStory(user, ownMarauder, story));
  army_.SetTroops({"lum-vanguard-1", "vor-marauder-1"});
  // The same story appears for the second troop once the marauder is unlocked.
  EXPECT_TRUE(ShouldShowStory(user, ownMarauder, story));

  EXPECT_EQ(GetStoryText(user, ownVanguard, story).key, "tale");
  const StoryText ofTheOther = GetStoryText(user, ownMarauder, story);
  // For the troop of the other side the key gets a suffix, and the result says that it did.
  EXPECT_EQ(ofTheOther.key, "tale_V");
  EXPECT_TRUE(ofTheOther.isOfAlternateFaction);

  EXPECT_EQ(GetStorySeenSwitch(user, ownVanguard, story), "tutorialfinished");
  // The switch gets the suffix too, so each of the two troops remembers on its own whether its
  // story was seen.
  EXPECT_EQ(GetStorySeenSwitch(user, ownMarauder, story), "tutorialfinished_V");
  // Sets the plain switch alone: the vanguard's story is over, the marauder's is still to come.
  user.Info().SetSwitch("tutorialfinished", true, false);
  EXPECT_FALSE(ShouldShowStory(user, ownVanguard, story));
  EXPECT_TRUE(ShouldShowStory(user, ownMarauder, story));
}

}  // namespace
}  // namespace vorn
