/*
 * Checks the order in which SortTroops lists troops by power, stars, name and class. A selected
 * troop goes to the front whatever the order, and names are compared by the rules of the language.
 */
#include "model/army/troops/troop_sorting.h"

#include <gtest/gtest.h>

#include "model/army/troops/demo_army.h"

namespace vorn {
namespace {

TEST(TroopSorting, PutsTheSelectedTroopFirst) {
  const KeysAsTexts texts;
  DemoArmy army;
  // Power 155, 150, 90 and 85; stars 2, 3, 2 and 2.
  const TroopList troops = {Troop("lum-mender-1"), Troop("lum-vanguard-prime-1"),
                            Troop("lum-courier-1"), Troop("lum-beacon-3")};
  const auto sorted = [&](TroopSortType type, const char* selected) {
    return Ids(SortTroops(army.user, troops, type, Troop(selected)));
  };
  using Names = std::vector<std::string>;
  EXPECT_EQ(sorted(TroopSortType::Power, ""),
            Names({"lum-beacon-3", "lum-vanguard-prime-1", "lum-mender-1", "lum-courier-1"}));
  // The courier leads because it is selected, despite the lowest power. Then come three stars, and
  // the two troops with two stars are ordered by power, 155 before 90.
  EXPECT_EQ(sorted(TroopSortType::StarRating, "lum-courier-1"),
            Names({"lum-courier-1", "lum-vanguard-prime-1", "lum-beacon-3", "lum-mender-1"}));
  EXPECT_EQ(sorted(TroopSortType::Name_Alphabetical, ""),
            Names({"lum-beacon-3", "lum-courier-1", "lum-mender-1", "lum-vanguard-prime-1"}));
  // Gunner, healer, scout, warrior.
  EXPECT_EQ(sorted(TroopSortType::Class_Alphabetical, "lum-vanguard-prime-1"),
            Names({"lum-vanguard-prime-1", "lum-beacon-3", "lum-mender-1", "lum-courier-1"}));
}

TEST(TroopSorting, PutsNamesInTheOrderOfTheLanguage) {
  // Ü sorts like U, before W and Z. Comparing bytes would put it last, since its UTF-8 form starts
  // above the ASCII letters.
  const KeysAsTexts texts(WrittenTexts(
      {{"lum-beacon", "Zange"}, {"lum-courier", "Übermut"}, {"lum-mender", "Wehrgang"}}));
  DemoArmy army;
  const TroopList troops = {Troop("lum-beacon-3"), Troop("lum-courier-1"), Troop("lum-mender-1")};
  EXPECT_EQ(Ids(SortTroops(army.user, troops, TroopSortType::Name_Alphabetical, nullptr)),
            std::vector<std::string>({"lum-courier-1", "lum-mender-1", "lum-beacon-3"}));
}

}  // namespace
}  // namespace vorn
