/*
 * Tests a single cell of the shop in a small layout of its own: what it shows and what a tap does
 * for chests, scheduled gifts, sales, passing offers and groups. Fill sets the cell up with an
 * entry; the tests then move the clock or change the offers, and read the labels, the top dialog
 * and the tracked purchases. The same cell is filled again within a test, so leftovers of an
 * earlier entry would show.
 */
#include "screens/shop/shop_category_dialog_item.h"

#include <algorithm>
#include <chrono>
#include <vector>

#include "config/entities/troops.h"
#include "model/army/troops/player_troops.h"
#include "model/offers/user_timeline.h"
#include "model/offers/user_timelines.h"
#include "screens/shop/shop_scene.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

class ShopCell : public ShopScene {
 protected:
  ShopCell()
      : ShopScene(R"(
      shopCategories {
        id: "mixed" items { chest_id: "daily-supply-drop" itemId: "daily" scheduledCoolDownInHours: 24 }
        groupItems { items { chest_id: "buy-copper-crystal" } items { resourceBundle_id: "gold-half" } } })") {
    // The ids hold this layout together: itemButtons and costButton refer to the two cost buttons,
    // and the tests find labels and containers by the same names. Renaming one here breaks both
    // uses.
    SceneObject& dialog = ShowDialog(R"(
      <column id="portrait" width="400">
        <Panel style="dialogDepth"/>
        <BaseDialog/>
        <PortraitPanelSymbol/>
        <ShopCategoryDialogItem itemButtons="first, second"/>
        <use id="tap" template="ui/parts/button" onClick="OnButtonClick"/>
        <use id="first" template="ui/parts/cost_button" text="shop-title">
          <ShopCategoryDialogGroupButton costButton="first"/>
          <RequirementSymbol whenNotMet="requirementLabel"/>
        </use>
        <use id="second" template="ui/parts/cost_button">
          <ShopCategoryDialogGroupButton costButton="second"/>
        </use>
        <label id="description"/>
        <label id="requirementLabel"/>
        <widget id="saleBanner"/>
        <row id="countdownContainer"><use id="countdownClock" template="ui/parts/countdown"/></row>
        <row id="numberContainer"><label id="numberRemaining"/></row>
        <use id="bundleButton" template="ui/parts/button" text="shop-title"/>
      </column>)");
    dialog_ = dialog.Get<BaseDialog>();
    cell_ = dialog.Get<ShopCategoryDialogItem>();
    RunSeconds(0.5f);
  }

  void Fill(const config::ShopCategoryGroupItem& entry) {
    cell_->Setup(dialog_, entry, nullptr);
    RunFrames(2);
  }
  // Wraps a single item as a group of one, since the cell takes only groups.
  void Fill(const config::ShopCategoryItem& item) {
    config::ShopCategoryGroupItem entry;
    entry.items = {item};
    Fill(entry);
  }
  // Counts purchases by their tracking event, so a tap that buys nothing leaves the number as it
  // was.
  size_t ChestsBought() const { return std::ranges::count(tracked, "ig.buy", &TrackedEvent::name); }

  Handle<BaseDialog> dialog_;
  Handle<ShopCategoryDialogItem> cell_;
};

TEST_F(ShopCell, SaysWhenACrystalHoldsNoNewTroops) {
  // Tied to the order of the game data: the expected text belongs to the third item of this
  // category.
  const config::ShopCategoryItem& silver = Category("crystals").items[2];
  Fill(silver);
  EXPECT_TRUE(TextOf("description").starts_with("A three-star troop: 90%."));

  std::vector<const config::TroopTemplate*> all;
  for (const config::TroopTemplate& troop : Data().troops) {
    const config::FactionConfig* side = GetTroopFaction(&troop);
    // A troop may have no faction, hence the null check. Owning the first level of each lumarch
    // troop is enough for the crystal to hold nothing new.
    if (troop.level == 1 && side && side->id == "lumarch") all.push_back(&troop);
  }
  User().Troops().SetNewTroops(all, /*ensureFaction=*/true, /*techniqueLevel=*/1);
  Fill(silver);
  EXPECT_TRUE(TextOf("description").starts_with("You have all of these troops."));
}

TEST_F(ShopCell, GivesAScheduledChestOnceInItsCooldown) {
  Fill(Category("mixed").items[0]);
  EXPECT_FALSE(IsShown("requirementLabel"));
  Tap("tap");
  RunSeconds(2);
  EXPECT_EQ(ChestsBought(), 1u);

  // 24 hours less 90 minutes would be 22h 30m, but the two seconds run since the purchase bring it
  // just below, and the label rounds down to 22h 29m.
  Pass(90min);
  RunFrames();
  EXPECT_EQ(TextOf("requirementLabel"), "Back in 22h 29m");
  Tap("tap");
  EXPECT_EQ(ChestsBought(), 1u);

  // Together with the 90 minutes this makes 24h 30m, which is past the cooldown of 24 hours.
  Pass(23h);
  RunFrames();
  EXPECT_FALSE(IsShown("requirementLabel"));
  Tap("tap");
  EXPECT_EQ(ChestsBought(), 2u);
}

TEST_F(ShopCell, ChargesTheSalePriceAndTellsWhenTheSaleEnds) {
  // This is a copy, so the changed price takes effect only through ReceiveUpdate below.
  liveconfig::LiveConfig live = Online().Live().BakedConfig();
  liveconfig::TimeLimitedChest& sale = live.timeLimitedChests.at(1);
  // The amount alone is enough: the check below finds the 30 taken from the premium currency.
  sale.saleCost.Ensure().amount = 30;  // without a currency
  Republish(live, Online().Context().Now());
  Online().Live().ReceiveUpdate(live);
  RunFrames(2);

  config::ShopCategoryItem item;
  // Only the sale is named; its chest and both prices come from the live config.
  item.timeLimitedChestId = sale.id;
  Fill(item);
  EXPECT_TRUE(IsShown("saleBanner"));
  EXPECT_EQ(TextOf("originalPrice"), "[s]120[/s]");
  const int32_t before = User().resources.Get(config::ResourceType::Premium);
  Tap("first");
  constexpr int32_t kInMockedChest = 100;
  // The mocked chest pays out 100, so the balance rises by 70. At the full price of 120 it would
  // fall by 20.
  EXPECT_EQ(User().resources.Get(config::ResourceType::Premium), before - 30 + kInMockedChest);

  int refreshes = 0;
  cell_->onRefresh.Add(*cell_, [&refreshes] { ++refreshes; });
  Pass(8 * 24h);
  RunSeconds(3);
  // Three seconds of frames follow the end of the sale, so a refresh repeated in each frame would
  // count far more than one.
  EXPECT_EQ(refreshes, 1);
}

TEST_F(ShopCell, LeadsToAnOfferThatPassesOnlyWhileItStands) {
  PublishLiveOffers();
  UserTimeline& firstDays = *User().Timelines().GetTimelineById("first-days");
  const auto setStep = [&firstDays](UserTimeline::Status status) {
    firstDays.PopulateFromTO({"first-days", status, "offer-newcomer", Online().NowMs()});
  };
  // Names the dialog on top after a tap. "BaseDialog" is the one around the cell itself, so it
  // means that nothing was opened. An offer's dialog is closed again to clear the way for the next
  // tap.
  const auto tapGives = [this] {
    Tap("tap");
    const std::string answer = DialogOnTop();
    if (answer == "TimeLimitedBundleDialog") ui.CloseCurrentDialog();
    RunSeconds(3);
    return answer;
  };
  config::ShopCategoryItem live, ofTimeline;
  live.timeLimitedBundleId = "call-to-arms";
  ofTimeline.inAppPurchaseTimeline_id = "first-days";

  setStep(UserTimeline::Status::InProgress);
  Fill(live);
  EXPECT_EQ(tapGives(), "TimeLimitedBundleDialog");
  Fill(ofTimeline);
  EXPECT_EQ(tapGives(), "TimeLimitedBundleDialog");

  // The cell still holds the timeline's entry and isn't filled again, so it has to notice the new
  // status at the tap.
  setStep(UserTimeline::Status::Cooldown);
  EXPECT_EQ(tapGives(), "BaseDialog");
  Fill(live);
  // The clock passes the end of the offer only after Fill, again under a cell that is already set
  // up.
  Pass(8 * 24h);
  EXPECT_EQ(tapGives(), "BaseDialog");
}

TEST_F(ShopCell, KeepsNothingOfTheEntryBefore) {
  PublishLiveOffers();
  config::ShopCategoryItem bundle;
  bundle.timeLimitedBundleId = "call-to-arms";
  Fill(bundle);
  EXPECT_EQ(TextOf("numberRemaining"), "Only 3 left");
  EXPECT_TRUE(IsShown("numberContainer") && IsShown("countdownContainer") &&
              IsShown("bundleButton"));
  EXPECT_FALSE(IsShown("second"));

  // This pair has no stock, no countdown and no bundle, so whatever the bundle has switched on
  // must be switched off again.
  Fill(Category("mixed").groupItems[0]);
  EXPECT_FALSE(IsShown("numberContainer") || IsShown("countdownContainer") ||
               IsShown("bundleButton"));
  EXPECT_TRUE(IsShown("second"));
  Tap("second");
  EXPECT_EQ(DialogOnTop(), "BasicDialog") << "its own offer, which wants a confirmation";
  // The first button's crystal would have been bought here had the second button acted on the
  // wrong item.
  EXPECT_EQ(ChestsBought(), 0u);
}

}  // namespace
}  // namespace vorn
