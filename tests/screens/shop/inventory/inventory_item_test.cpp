/*
 * Tests the use of stashed currency rewards, both by calling Use on the items that
 * GetStashedCurrencies builds and by clicking in the inventory dialog. Stash fills the player's
 * inventory, and the results are read from a newly built list.
 */
#include "screens/shop/inventory/inventory_item.h"

#include <gtest/gtest.h>

#include "model/rewards/user_inventory.h"
#include "screens/shop/inventory/inventory_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;

void Stash(ResourceType type, int32_t amount) {
  config::CurrencyReward reward;
  reward.resource = config::Resource{.type = type, .amount = amount};
  User().Inventory().Add(reward);
}

TEST(InventoryItem, IsUsedWithoutAQuestionIfNothingIsLost) {
  UiScene scene;
  const int32_t cap = User().resources.GetCap(ResourceType::Gold);
  // Fills the gold exactly to its cap, so not one unit would be lost.
  Stash(ResourceType::Gold, cap - User().resources.Get(ResourceType::Gold));
  Stash(ResourceType::Premium, 1'000'000);
  // A chest is no currency, so the list below still holds two items.
  User().Inventory().Add(config::ChestReward());

  const std::vector<InventoryItem> items = GetStashedCurrencies();
  ASSERT_EQ(items.size(), 2u);
  for (const InventoryItem& item : items) item.Use();

  EXPECT_FALSE(scene.ui.HasDialog());
  EXPECT_TRUE(GetStashedCurrencies().empty());
  EXPECT_EQ(User().resources.Get(ResourceType::Gold), cap);
}

TEST(InventoryItem, TellsWhatWouldBeLost) {
  const struct {
    int32_t room;
    const char* says;
  } cases[] = {{200, "get 200 and lose 300."}, {-50, "get 0 and lose 500."}};
  for (const auto& c : cases) {
    UiScene scene;
    // With room for 200, a stash of 500 loses 300. With -50 he is over the cap already, and the
    // gain reads 0, not -50.
    const int32_t cap = User().resources.Get(ResourceType::Gold) + c.room;
    User().resources.capOf = [cap](ResourceType) { return cap; };
    Stash(ResourceType::Gold, 500);

    GetStashedCurrencies().at(0).Use();

    EXPECT_TRUE(scene.TextOf("body").ends_with(c.says)) << scene.TextOf("body");
    // The question alone uses nothing up.
    EXPECT_EQ(GetStashedCurrencies().size(), 1u);
  }
}

TEST(InventoryItem, IsNotUsedByTheSecondHalfOfADoubleClick) {
  UiScene scene;
  Stash(ResourceType::Premium, 7);
  Stash(ResourceType::Premium, 7);
  Stash(ResourceType::Gold, 1);
  InventoryDialog::Show();
  scene.RunSeconds(1);

  scene.hand.MoveTo(scene.Object("useButton"));
  // Three rewards in two entries: the first two clicks use both 7s, and the rest, with the hand
  // unmoved, must spare the gold.
  for (const int left : {2, 1, 1, 1}) {  // of the same he may use all at once
    scene.hand.Press();
    scene.hand.Release();
    scene.RunFrames();
    int count = 0;
    for (const InventoryItem& item : GetStashedCurrencies()) count += item.count;
    EXPECT_EQ(count, left);
  }
}

}  // namespace
}  // namespace vorn
