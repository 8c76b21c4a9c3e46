/*
 * Checks that the dialog leads through its gains by itself and stops at the last one, but stays
 * where the player has tapped.
 */
#include "screens/shop/rewards/consolidated_reward_dialog.h"

#include <gtest/gtest.h>

#include "records/config/reward.h"
#include "ui/buttons/button_symbol.h"
#include "ui/support/ui_scene.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

TEST(Gains, GoOnByThemselvesUnlessThePlayerTakesThemInHand) {
  config::CurrencyReward gold;
  gold.resource = config::Resource{config::ResourceType::Gold, 1500};
  const std::vector<RewardData> gains{
      {.baseReward = &gold}, {.troopXp = {.troopId = "lum-beacon-1", .xpEarned = 40}}, {&gold}};
  // With -1 nothing is tapped and the dialog ends at index 2. Tapping dot 0 goes back from 1 to 0,
  // and five more seconds don't move it.
  for (const auto& [tapped, atLast] : {std::pair{-1, 2}, {0, 0}}) {
    UiScene scene;
    auto* dialog = ConsolidatedRewardDialog::Show(gains);
    const auto dots = dialog->Object().GetInChildren<QVUIGrid>()->Cells<ButtonSymbol>();
    // The dot of the gain on show is the one that can't be clicked.
    const auto shown = [&dots] {
      return std::ranges::find(dots, false, &ButtonSymbol::IsClickable) - dots.begin();
    };
    scene.RunSeconds(1);
    EXPECT_EQ(shown(), 0);
    scene.RunSeconds(2);
    EXPECT_EQ(shown(), 1);
    if (tapped >= 0) scene.hand.Tap(dots[tapped]->Object());
    scene.RunSeconds(5);
    EXPECT_EQ(shown(), atLast);
  }
}

}  // namespace
}  // namespace vorn
