/*
 * Tests the shop as the player walks through it at home: from the overview into a category, on to
 * placing a building, and back. Open and TapAndWait lead forward, and GoBack closes whatever is on
 * top. Where the player has got to is read from the top dialog, from the tracking string of the
 * context or from the highlighted key. The fixture adds small categories to the game data, each
 * made for a certain case.
 */
#include "screens/shop/shop_dialog.h"

#include "records/config/action.h"
#include "records/record.h"
#include "screens/shop/shop_scene.h"
#include "screens/shop/store_direction.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/space/placement.h"
#include "ui/curtain/transition.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

class ShopAtHome : public ShopScene {
 protected:
  // "vast" needs 60 by 60 tiles, for which the base has no room, "gilded" costs more premium
  // currency than the player has, and "post" fits nearly anywhere. "shut" hangs on a requirement
  // that fails.
  ShopAtHome()
      : ShopScene(R"(
      buildings { id: "vast" width: 60 height: 60 base_entity { level: 2 } }
      buildings { id: "gilded" width: 1 height: 1
                  base_entity { level: 2 costs { type: ResourceType_Premium amount: 5000 } } }
      buildings { id: "post" width: 1 height: 1 base_entity { level: 2 } }
      shopCategories { id: "odd" items { building_id: "vast" } items { building_id: "gilded" }
                       items { building_id: "post" } }
      shopCategories { id: "shut" requirement_id: "never" }
      shopCategories { id: "free" items { chest_id: "daily-supply-drop" itemId: "daily"
                                          scheduledCoolDownInHours: 24 } }
      shopCategories { id: "pair" groupItems { items { chest_id: "buy-copper-crystal" }
                                               items { chest_id: "buy-silver-crystal" } } })") {
    ShowHome();
  }

  // The half second here and in the helpers below lets dialogs open or close before the next step
  // looks at them.
  void Open(std::string_view category) {
    ShopDialog::Show()->OpenCategory(Category(category));
    RunSeconds(0.5f);
  }
  void TapAndWait(std::string_view name) {
    Tap(name);
    RunSeconds(0.5f);
  }
  void GoBack() {
    ui.CloseCurrentDialog();
    RunSeconds(0.5f);
  }
  static std::string Place() { return Session::Instance().Context().GetContextTrackingString(); }
  // An empty string means that nothing is highlighted. Of several active keys only the first is
  // seen.
  static std::string PointedAt() {
    const auto& keys = HighlightsManager::Find()->ActiveKeys();
    return keys.empty() ? "" : keys.front();
  }
};

TEST_F(ShopAtHome, StaysOpenWhenThereIsNoRoomForABuilding) {
  Open("odd");
  TapAndWait("vast");
  EXPECT_EQ(DialogOnTop(), "BasicDialog");
  // Closes the message first and then the category, so both layers beneath are shown to have
  // survived.
  GoBack();
  EXPECT_EQ(Place(), "InShopContext_odd");
  GoBack();
  EXPECT_EQ(DialogOnTop(), "ShopDialog");
}

// Also on a crowded base, where the next place with room all around is far away.
TEST_F(ShopAtHome, ProposesAPlaceInSight) {
  const config::BuildingTemplate& wall = *Data().GetBuildingById("wall-1");
  // Puts up to 100 walls at 5, 8, 11 and so on to 32 in both directions, skipping spots that are
  // taken. Gaps remain between them, but no wide clearing.
  for (int32_t x = 5; x < 33; x += 3) {
    for (int32_t y = 5; y < 33; y += 3) {
      if (CanPlaceBuildingAt(World(), {x, y}, GetSize(wall))) {
        AddEntity(&wall, {static_cast<float>(x), static_cast<float>(y)});
      }
    }
  }
  RunFrames(2);
  // The view centres on a point amid the walls. The proposed place must lie less than 5 from it,
  // even if that means standing close to a wall.
  LookAt(Vector2{12, 12}, 20);
  RunFrames();
  Open("odd");
  TapAndWait("post");
  const TileEntity* post = FindWorldEditor(User())->PlacingEntity();
  ASSERT_TRUE(post);
  EXPECT_LT(Distance(ToVector2(post->CenterPosition()), {12, 12}), 5);
}

// The remedy for premium currency answers before its dialog opens.
TEST_F(ShopAtHome, LeavesNoHalfOfItBehindARemedyThatLeadsElsewhere) {
  Open("odd");
  TapAndWait("gilded");
  EXPECT_EQ(DialogOnTop(), "RequirementDialog");
  // Closing the remedy must leave an empty screen: neither the shop nor its category may still lie
  // beneath it.
  GoBack();
  EXPECT_EQ(DialogOnTop(), "");
}

TEST_F(ShopAtHome, LeadsToPremiumCurrencyOrSaysThatItSellsNone) {
  ShopDialog::ShowPremiumCategory();
  RunUntil([&] { return Place() == "InShopContext_diamonds"; }, 5);
  EXPECT_EQ(Place(), "InShopContext_diamonds");

  Online().Context().device.resolve = [](const auto&) { return true; };  // purchases are off
  ShopDialog::ShowPremiumCategory();
  RunFrames();
  EXPECT_EQ(TextOf("body"), "The shop sells no Diamonds at present.");
}

TEST_F(ShopAtHome, SaysWhenAFreeOfferComesBack) {
  Open("free");
  EXPECT_FALSE(IsShown("waiting"));
  TapAndWait("daily-supply-drop");
  // Leaves the category and opens it anew, so the waiting time must come from what the player has
  // bought and not from the old dialog.
  GoBack();
  Open("free");
  Pass(std::chrono::hours(2));
  RunFrames();
  EXPECT_TRUE(IsShown("waiting"));
  // Compares only the eight characters of "Back in ", as the time after them depends on how many
  // frames have run.
  EXPECT_EQ(TextOf("requirementLabel").substr(0, 8), "Back in ");
}

TEST_F(ShopAtHome, SellsEachOfferOfAGroup) {
  Open("pair");
  std::vector<std::string> prices;
  // The entry goes by the name of its first chest but has to hold the prices of both, in the order
  // of the group.
  for (const auto* price : Object("buy-copper-crystal").GetAllInChildren<ResourceAmountSymbol>()) {
    prices.push_back(std::to_string(price->Amount()));
  }
  EXPECT_EQ(prices, (std::vector<std::string>{"50", "200"}));
}

TEST_F(ShopAtHome, OpensNoCategoryWhoseRequirementFails) {
  ShopDialog::Show();
  RunSeconds(0.5f);
  TapAndWait("shut");
  EXPECT_EQ(DialogOnTop(), "ShopDialog");
}

TEST_F(ShopAtHome, MakesOnlyALongCategoryBehindTheCurtain) {
  ShopDialog::ShowCategory(Category("economy"));
  // No frame has run since the call, so a short category is there at once, without a transition.
  EXPECT_EQ(Place(), "InShopContext_economy");
  ui.CloseAllDialogs();
  RunSeconds(0.5f);

  ShopDialog::ShowCategory(Category("defences"));
  RunUntil([&] { return DialogOnTop() == "ShopCategoryDialog"; }, 5);
  // The long category has just appeared, and the curtain still covers the screen at that moment.
  EXPECT_EQ(Transition::State(), TransitionState::FadedIn);
  // Lets the curtain open fully, so that the test doesn't end in the middle of a transition.
  RunUntil([] { return !Transition::Transitioning(); }, 5);
}

TEST_F(ShopAtHome, PointsTheWayToABuildingUntilHeHasIt) {
  // Kept by the session, the direction outlives each dialog and points anew at every step: to the
  // shop, to the category, then to the building.
  session->Keep<StoreDirection>(*session).Run(*Data().GetBuildingById("mine-1"));
  EXPECT_EQ(PointedAt(), "shop");
  Open("walls");
  // The mine isn't sold among the walls, so the way leads out of this category first.
  EXPECT_EQ(PointedAt(), "close");
  GoBack();
  EXPECT_EQ(PointedAt(), "defences");
  TapAndWait("defences");
  EXPECT_EQ(PointedAt(), "mine-1");

  TapAndWait("mine-1");
  EXPECT_EQ(PointedAt(), "shop") << "it is not his before he confirms";
  // Only this makes the building his, and the direction ends with it.
  FindWorldEditor(User())->CommitEditMode();
  Open("defences");
  EXPECT_EQ(PointedAt(), "");
}

TEST_F(ShopAtHome, DoesntLeadToWhatHeMayHaveNoMoreOf) {
  session->Keep<StoreDirection>(*session);
  const auto pointedAtFor = [this](const std::string& building) {
    // Reads the action from text as the game's configuration would hold it, so the building is
    // found by its id when the script is linked.
    auto script = FromText<config::ActionItem>(
        "actions { [com.tavrin.vorn.config.storeDirectionAction] { building_id: '" + building +
        "' } }");
    veskel::Link(script, Data().Root());
    session->Actions().Run(script.actions);
    return PointedAt();
  };
  // The castle comes first on purpose: after the mortar a key would already be active, and an
  // empty answer would prove something else.
  EXPECT_EQ(pointedAtFor("castle-1"), "");
  EXPECT_EQ(pointedAtFor("mortar-1"), "shop");
}

}  // namespace
}  // namespace vorn
