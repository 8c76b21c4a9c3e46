/*
 * Checks what a portrait shows for quantities, troops, rewards, chests and a needed building. The
 * fixture is a UI scene itself and builds one column with the symbol and the widgets that it
 * fills. A test gives the symbol a template, lets frames run where a model or picture has to
 * arrive, and reads the widgets back by their ids. The last test goes through the requirement
 * dialog and so brings a scene of its own.
 */
#include "screens/shared/portraits/portrait_panel_symbol.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "foundation/text/number_text.h"
#include "records/record.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/requirements/requirement_dialog.h"
#include "ui/support/ui_scene.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

using config::ResourceType;

class PortraitPanel : public testing::Test, public UiScene {
 protected:
  bool Shows(std::string_view id) const { return Object(id).IsActiveInHierarchy(); }

  // One reward, as the config writes it.
  template <class Reward>
  void ShowReward(Reward reward, int32_t count) {
    // A reward built by hand names its troop by an id alone, so it is linked to the config before
    // the symbol gets it.
    veskel::Link(reward, Data().Root());
    symbol.SetTemplate(reward, count);
    RunFrames(3);
  }

  // UiScene is a base class and so is complete before this member, which is why Show can be called
  // in its initializer.
  PortraitPanelSymbol& symbol = *Show(R"(
      <column>
        <PortraitPanelSymbol/>
        <label id="title"/><label id="description"/><label id="levelLabel"/><label id="quantity"/>
        <scalingSprite id="picture" width="64" height="64"/>
        <cameraWidget id="model" width="64" height="64"/>
        <sprite id="classIcon"/>
        <use id="stars" template="ui/parts/stars"/>
        <use id="cost" template="ui/parts/price"/>
        <use id="costsButton" template="ui/parts/cost_button" text="button-ok"/>
      </column>)")
                                     .Get<PortraitPanelSymbol>();
};

TEST_F(PortraitPanel, TellsAQuantityFromTwoOn) {
  // A text that is given wins over the number, even at a quantity of 1, where the number alone
  // shows nothing. An empty expectation is met by a hidden label as well as by an empty one.
  const std::tuple<int32_t, std::string, std::string> cases[] = {
      {2, "", "x2"}, {1, "", ""}, {12345, "", "x12,345"}, {0, "", ""}, {1, "many", "many"}};
  for (const auto& [quantity, text, shown] : cases) {
    symbol.SetTemplateData({.quantity = quantity, .quantityStr = text});
    EXPECT_EQ(Shows("quantity") ? TextOf("quantity") : "", shown);
  }
  // A single Wall gets its x1 only when the last argument is true.
  EXPECT_EQ(AddXQuantityToString("Wall", 1, false, false), "Wall");
  EXPECT_EQ(AddXQuantityToString("Wall", 1, false, true), "Wall x1");
  EXPECT_EQ(AddXQuantityToString("Wall", 3, true, false), "3x Wall");
}

TEST_F(PortraitPanel, KeepsNothingOfWhatItShowedBefore) {
  const config::TroopTemplate& troop = *Data().GetTroopById("lum-vanguard-5");
  symbol.SetTemplate(troop, true);
  EXPECT_EQ(symbol.Object().name, troop.id);
  EXPECT_EQ(symbol.Template<config::TroopTemplate>(), &troop);
  EXPECT_EQ(TextOf("title"), "Vanguard");
  EXPECT_EQ(TextOf("levelLabel"), "245");
  EXPECT_EQ(Get<ResourceAmountSymbol>("cost").Amount(), 1600);
  EXPECT_TRUE(Shows("stars") && Shows("classIcon") && Shows("model") && !Shows("picture"));

  // The same symbol now goes from a troop to a currency, so whatever the troop switched on and
  // gold doesn't use has to be switched off again.
  config::CurrencyReward gold;
  gold.resource = config::Resource{ResourceType::Gold, 500};
  ShowReward(gold, 1);
  EXPECT_EQ(TextOf("title"), "500 Gold");
  EXPECT_EQ(Get<Sprite>("picture").SpriteName(), "gold");
  EXPECT_TRUE(Shows("picture") && !Get<Sprite>("picture").IsGrey());
  EXPECT_FALSE(Shows("stars") || Shows("classIcon") || Shows("model") || Shows("cost"));
  EXPECT_FALSE(symbol.Template<config::TroopTemplate>());
}

TEST_F(PortraitPanel, PicturesARewardedTroopByItsModelAndRefusesSparks) {
  config::TroopUnlockReward troop;
  troop.troopUpgradePath_id = "lum-beacon";
  ShowReward(troop, 1);
  EXPECT_TRUE(Get<Sprite>("picture").Data());

  // The refused reward is logged and changes nothing: the title is still that of the troop shown
  // before it.
  ShowReward(config::TroopSparkReward(), 1);
  EXPECT_TRUE(Logged("TroopSparkReward is deprecated"));
  EXPECT_EQ(TextOf("title"), "Beacon");
}

TEST_F(PortraitPanel, AChestCostsItsSalePriceInItsOwnResourceOrIsClaimed) {
  config::ShopChestItem item;
  item.cost = config::Resource{ResourceType::Premium, 100};
  liveconfig::TimeLimitedChest sale;
  sale.saleCost = config::Resource{ResourceType::Gold, 60};
  // The sale lends its amount but not its resource: 100 Premium with a sale at 60 Gold is shown as
  // 60 Premium.
  symbol.SetTemplate(item, &sale, nullptr);
  EXPECT_EQ(Get<ResourceAmountSymbol>("cost").Type(), ResourceType::Premium);
  EXPECT_EQ(Get<ResourceAmountSymbol>("cost").Amount(), 60);

  // With no sale and a price of 0 there is nothing to pay, so the button turns to Claim.
  item.cost->amount = 0;
  symbol.SetTemplate(item, nullptr, nullptr);
  EXPECT_EQ(symbol.CostsButton()->Use(), MultiCostButton::ButtonUse::Claim);
}

TEST(RequirementPortrait, TheDialogShowsTheBuildingThatIsNeeded) {
  UiScene scene({}, ConnectPortraits);
  RequirementDialog::Show({.building = Data().BuildingLevels("castle").back()}, {});
  scene.RunFrames(2);
  // The building appears as a rendered model, so the widget has a texture and the flat image is
  // off.
  EXPECT_TRUE(scene.Get<QVUICameraWidget>("model").GetTexture());
  EXPECT_FALSE(scene.Object("image").IsActive());
}

}  // namespace
}  // namespace vorn
