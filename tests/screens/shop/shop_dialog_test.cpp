#include "screens/shop/shop_dialog.h"

#include "screens/shop/shop_scene.h"
#include "screens/shop/store_direction.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "ui/curtain/transition.h"
#include "ui/highlights/highlights_manager.h"

namespace vorn {
namespace {

class ShopAtHome : public ShopScene {
 protected:
  ShopAtHome()
      : ShopScene(R"(
      buildings { id: "vast" width: 60 height: 60 base_entity { level: 2 } }
      buildings { id: "gilded" width: 1 height: 1
                  base_entity { level: 2 costs { type: ResourceType_Premium amount: 5000 } } }
      shopCategories { id: "odd" items { building_id: "vast" } items { building_id: "gilded" } }
      shopCategories { id: "shut" requirement_id: "never" })") {
    ShowHome();
  }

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
  static std::string PointedAt() {
    const auto& keys = HighlightsManager::Find()->ActiveKeys();
    return keys.empty() ? "" : keys.front();
  }
};

TEST_F(ShopAtHome, StaysOpenWhenThereIsNoRoomForABuilding) {
  Open("odd");
  TapAndWait("vast");
  EXPECT_EQ(DialogOnTop(), "BasicDialog");
  GoBack();
  EXPECT_EQ(Place(), "InShopContext_odd");
  GoBack();
  EXPECT_EQ(DialogOnTop(), "ShopDialog");
}

// The remedy for premium currency answers before its dialog opens.
TEST_F(ShopAtHome, LeavesNoHalfOfItBehindARemedyThatLeadsElsewhere) {
  Open("odd");
  TapAndWait("gilded");
  EXPECT_EQ(DialogOnTop(), "RequirementDialog");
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

TEST_F(ShopAtHome, OpensNoCategoryWhoseRequirementFails) {
  ShopDialog::Show();
  RunSeconds(0.5f);
  TapAndWait("shut");
  EXPECT_EQ(DialogOnTop(), "ShopDialog");
}

TEST_F(ShopAtHome, MakesOnlyALongCategoryBehindTheCurtain) {
  ShopDialog::ShowCategory(Category("economy"));
  EXPECT_EQ(Place(), "InShopContext_economy");
  ui.CloseAllDialogs();
  RunSeconds(0.5f);

  ShopDialog::ShowCategory(Category("defences"));
  RunUntil([&] { return DialogOnTop() == "ShopCategoryDialog"; }, 5);
  EXPECT_EQ(Transition::State(), TransitionState::FadedIn);
  RunUntil([] { return !Transition::Transitioning(); }, 5);
}

TEST_F(ShopAtHome, PointsTheWayToABuildingUntilHeHasIt) {
  session->Keep<StoreDirection>(*session).Run(*Data().GetBuildingById("mine-1"));
  EXPECT_EQ(PointedAt(), "shop");
  Open("walls");
  EXPECT_EQ(PointedAt(), "close");
  GoBack();
  EXPECT_EQ(PointedAt(), "defences");
  TapAndWait("defences");
  EXPECT_EQ(PointedAt(), "mine-1");

  TapAndWait("mine-1");
  EXPECT_EQ(PointedAt(), "shop") << "it is not his before he confirms";
  FindWorldEditor(User())->CommitEditMode();
  Open("defences");
  EXPECT_EQ(PointedAt(), "");
}

}  // namespace
}  // namespace vorn
