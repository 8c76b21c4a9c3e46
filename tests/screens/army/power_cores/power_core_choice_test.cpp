/*
 * Tests what is offered for the power core that a choice shows, and at what price, and how cores
 * are picked for a fusion. The fixture gives cores to the user and assigns them through the model;
 * a choice is then made from that state, either for a troop or for a category of cores. Tapping a
 * core shows it or, during a fusion, picks it. When the model changes behind a choice that is
 * already open, the fusion test calls Update before it looks again.
 */
#include "screens/army/power_cores/selector/power_core_choice.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/reward.h"
#include "records/record.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using Action = PowerCoreChoice::Action;

class PowerCoreChoosing : public testing::Test, public UiScene {
 protected:
  // The core is fetched from the user's own store after it was added, so the pointer can be
  // compared with what a choice shows.
  static std::shared_ptr<PowerCore> Give(const std::string& id, const std::string& kind) {
    config::PowerCoreReward reward;
    reward.powerCoreTemplate_id = kind;
    reward.powerCoreIds = {id};
    veskel::Link(reward, Data().Root());
    User().PowerCores().AddCore(reward);
    return User().PowerCores().FindPowerCoreFromId(id);
  }
  static void Assign(const PowerCore& core, const std::string& line) {
    User().PowerCores().AssignCoreToTroop(core.Id(), line);
  }
  // The choice is for one level of the troop, while cores are assigned to its whole line: a core
  // given to "lum-vanguard" is found for "lum-vanguard-2".
  static PowerCoreChoice ForVanguard() {
    return {User(), *Data().GetTroopById("lum-vanguard-2"), 0};
  }
  static const PowerCoreCategory& Category(bool isTroop) {
    return *User().PowerCores().GetNonSpecialPowerCoreCategoryKeys(isTroop).front();
  }
  // Every id is followed by a space, the last one too, so expected texts end with one.
  static std::string IdsOf(const PowerCoreList& cores) {
    std::string ids;
    for (const auto& core : cores) ids += core->Id() + " ";
    return ids;
  }
  // Looks at the first cost only; an offer without costs counts as 0.
  static int32_t PriceOf(const PowerCoreChoice::Offer& offer) {
    return offer.costs.empty() ? 0 : offer.costs.front().amount;
  }
};

// A whetstone costs 200 to equip and 100 to take off.
TEST_F(PowerCoreChoosing, OffersWhatFitsTheCoreAndItsCarrier) {
  const auto mine = Give("mine", "whetstone"), other = Give("other", "whetstone");
  // The carriers of "mine" and "other", then what is offered for "other" and its price. A swap
  // takes off what is in the way and equips the new core: 100 + 200 = 300, and another 100 if the
  // new one must first leave the beacon, which makes 400.
  const std::tuple<const char*, const char*, Action, int32_t> cases[] = {
      {"", "", Action::kEquip, 200},
      {"", "lum-beacon", Action::kUnequip, 100},  // from the beacon
      {"lum-vanguard", "", Action::kSwap, 300},
      {"lum-vanguard", "lum-beacon", Action::kSwap, 400}};
  for (const auto& [carrierOfMine, carrierOfOther, action, price] : cases) {
    // Both carriers are set in each round, so no row depends on the one before, and the choice is
    // made only after that.
    Assign(*mine, carrierOfMine);
    Assign(*other, carrierOfOther);
    PowerCoreChoice choice = ForVanguard();
    // Where the vanguard already carries "mine", the choice opens with it and offers to take it
    // off, before the other core is tapped.
    if (*carrierOfMine) {
      EXPECT_EQ(choice.Shown(), mine);
      EXPECT_EQ(choice.GetOffer().action, Action::kUnequip);
    }
    choice.Tap(other);
    EXPECT_EQ(choice.GetOffer().action, action) << carrierOfMine << '/' << carrierOfOther;
    EXPECT_EQ(PriceOf(choice.GetOffer()), price);
  }
}

TEST_F(PowerCoreChoosing, TheArmouryEquipsTroopsAndOnlyUnequipsBuildings) {
  EXPECT_EQ(PowerCoreChoice(User(), Category(true)).GetOffer().action, Action::kFindInCrystals);
  Give("stone", "whetstone");
  EXPECT_EQ(PriceOf(PowerCoreChoice(User(), Category(true)).GetOffer()), 200);

  const auto keystone = Give("key", "keystone");
  // A core for buildings cannot be equipped from here: until a building has it there is no action,
  // just the word that it is given at the building. Once it is assigned, it can be taken off.
  EXPECT_EQ(PowerCoreChoice(User(), Category(false)).GetOffer().action, Action::kNone);
  EXPECT_TRUE(PowerCoreChoice(User(), Category(false)).IsGivenAtBuilding());
  User().PowerCores().AssignCoreToBuilding("key", 7);
  EXPECT_FALSE(PowerCoreChoice(User(), Category(false)).IsGivenAtBuilding());
  EXPECT_EQ(PowerCoreChoice(User(), Category(false)).GetOffer().action, Action::kUnequip);

  PowerCoreChoice collection(User(), *User().PowerCores().GetSpecialPowerCoreCategory());
  const PowerCoreList kinds = collection.Offered();
  // Stops the test if the list is not as expected, since its last element is used below. The user
  // has neither of these cores yet: the collection offers kinds as well.
  ASSERT_EQ(IdsOf(kinds), "lamp-oil long-wick ");
  EXPECT_EQ(collection.GetOffer().action, Action::kFindInCrystals);
  collection.Tap(kinds.back());
  EXPECT_EQ(collection.GetOffer().action, Action::kComingSoon);
  const auto oil = Give("oil", "lamp-oil");
  Assign(*oil, "lum-vanguard");
  // A new choice opens with the core that the user now has and a troop carries.
  EXPECT_EQ(PowerCoreChoice(User(), *User().PowerCores().GetSpecialPowerCoreCategory()).Shown(),
            oil);
}

// A whetstone gives 50, and takes 100 to the second and 200 to the third level, its last.
TEST_F(PowerCoreChoosing, PicksCoresToBeFusedUntilTheyAreEnough) {
  const auto target = Give("target", "whetstone");
  PowerCoreList others;
  for (const char* id : {"a", "b", "c", "d", "e", "f", "g"})
    others.push_back(Give(id, "whetstone"));
  // This core is left out of what is offered for the fusion, as the list below shows, while the
  // target itself stays in it.
  const auto unique = Give("unique", "second-chance");
  PowerCoreChoice choice = ForVanguard();
  choice.Tap(target);
  choice.ToggleFusion();
  EXPECT_EQ(IdsOf(choice.Offered()), "a b c d e f g target ");
  EXPECT_TRUE(choice.LookOf(*target).isFusionTarget);
  EXPECT_EQ(choice.GetOffer().action, Action::kNone);

  choice.Tap(others[0]);
  EXPECT_EQ(PriceOf(choice.GetOffer()), 150);  // half of the next level
  // A second tap takes the core out again, so the six taps below start from none.
  choice.Tap(others[0]);
  EXPECT_FALSE(choice.LookOf(*others[0]).isSelected);
  // Both levels take 100 + 200 = 300 together, which is six cores of 50. With the sixth the
  // maximum is reached, and the seventh tap is refused.
  for (int32_t i = 0; i < 6; ++i) EXPECT_TRUE(choice.Tap(others[i]));
  EXPECT_TRUE(choice.GetFusion().reachesMaximum);
  EXPECT_FALSE(choice.Tap(others[6]));

  // Those that he has lost meanwhile are no longer picked, and without its target there is no
  // fusion.
  const std::string lost[] = {"a"};
  User().PowerCores().DeleteCores(lost);
  // A core that a troop carries does not stay picked either. So of the six from a to f, a is gone
  // and b is in use, which leaves c to f; g was never picked.
  Assign(*others[1], "lum-beacon");
  choice.Update();
  EXPECT_EQ(IdsOf(choice.GetFusion().cores), "c d e f ");
  const std::string gone[] = {"target"};
  User().PowerCores().DeleteCores(gone);
  choice.Update();
  EXPECT_FALSE(choice.IsFusing());
  // With the target gone the choice falls back to showing a single core, and passes over b, which
  // the beacon carries.
  EXPECT_EQ(choice.Shown()->Id(), "c");
}

TEST_F(PowerCoreChoosing, DropsACoreWhoseTimeIsUp) {
  const auto fireworks = Give("fireworks", "fireworks"), target = Give("target", "whetstone");
  Assign(*fireworks, "lum-vanguard");  // its time runs from then on
  // Taken off again, because a core that is carried would not stay picked for the fusion.
  Assign(*fireworks, "");
  PowerCoreChoice choice = ForVanguard();
  choice.Tap(target);
  choice.ToggleFusion();
  choice.Tap(fireworks);
  RunSeconds(1);
  EXPECT_EQ(choice.GetFusion().cores.size(), 1u);
}

}  // namespace
}  // namespace vorn
