/*
 * Tests the carousel of the shop, which shows live offers and crystals in turn.
 * CollectShopHighlights gives the list in its order; the widget shows one highlight at a time,
 * moves on by the clock and drops what has ended or been withdrawn. Nothing is shown unless the
 * switch "faction-confirmed" is set, so the tests call Permit before ShowCarousel.
 */
#include "screens/shop/shop_highlights.h"

#include <algorithm>
#include <chrono>

#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_info.h"
#include "screens/shop/shop_scene.h"

namespace vorn {
namespace {

class ShopCarousel : public ShopScene {
 protected:
  using ShopScene::ShopScene;

  // Headline and bundle name share the label "name", so one lookup tells what is on show, whether
  // crystal or offer. The widget "off" stands in when the switch is not set.
  void ShowCarousel() {
    Show(R"(<column width="400">
              <widget id="off"/>
              <column>
                <ShopHighlightedDialogItem enabledSwitchId="faction-confirmed"
                                           enableIfNotPermitted="off" switchTimeInSeconds="2"
                                           headline="name" bundleName="name"/>
                <label id="name"/><widget id="highlightDetails"/>
                <use id="open" template="ui/parts/button" onClick="OnButtonClick"/>
              </column>
            </column>)");
  }
  static void Permit(bool permitted) {
    User().Info().SetSwitch("faction-confirmed", permitted, /*sendToServer=*/false);
  }
};

class ShopCarouselWithCrystals : public ShopCarousel {
 protected:
  // The same crystal is advertised to two factions, and only the player's own may count: the round
  // below has a single turn of five seconds.
  ShopCarouselWithCrystals()
      : ShopCarousel(R"(
      shopChestHighlights { id: "theirs" chestId_id: "buy-copper-crystal"
                            factionDetails { faction_id: "vorthane" headline: "shop-army" } }
      shopChestHighlights { id: "ours" chestId_id: "buy-copper-crystal" secondsInterval: 5
                            factionDetails { faction_id: "lumarch" headline: "shop-walls" } })") {}
};

TEST_F(ShopCarouselWithCrystals, ShowsEachForItsOwnTimeAndThenTheFirstAgain) {
  Permit(true);
  PublishLiveOffers();
  const auto highlights = CollectShopHighlights();
  ASSERT_EQ(highlights.size(), 4u);
  ShowCarousel();
  // Half a second in, the samples below fall between the changes and not upon them.
  RunSeconds(0.5f);

  std::string shown;  // in each second
  // One round takes 2 + 2 + 6 + 5 = 15 seconds, so 17 samples also catch the return to the first.
  // The 2 is the widget's own switchTimeInSeconds, and the 5 is the secondsInterval of "ours".
  for (int second = 0; second < 17; ++second, RunSeconds(1)) {
    const auto found = std::ranges::find(highlights, TextOf("name"), &ShopHighlightObject::name);
    shown += std::to_string(found - highlights.begin());
    EXPECT_EQ(IsShown("highlightDetails"), found->IsCrystal());
  }
  EXPECT_EQ(shown, "00112222223333300");
}

TEST_F(ShopCarouselWithCrystals, HoldsNothingForMoneyWherePurchasesAreOff) {
  PublishLiveOffers();
  Online().Context().device.resolve = [](const auto&) { return true; };
  const auto highlights = CollectShopHighlights();
  // Without this check an empty list would satisfy all_of as well.
  EXPECT_FALSE(highlights.empty());
  EXPECT_TRUE(std::ranges::all_of(highlights, &ShopHighlightObject::IsCrystal));
}

class ShopCarouselWithRecommendation : public ShopCarousel {
 protected:
  ShopCarouselWithRecommendation()
      : ShopCarousel(R"(machineLearningConfig { requirement_id: "is-lumarch" })") {}
};

TEST_F(ShopCarouselWithRecommendation, HasATimelinesOfferUntilThatHasCome) {
  User().Timelines().PopulateFromTO(
      {{"first-days", UserTimeline::Status::InProgress, "offer-newcomer",
        DateTimeToUnixMs(Online().Context().Now())}});
  User().RecommendedBundles().SetBundleIdFromServer("unknown", 0);  // so it asks for another
  // While a recommendation is awaited, the timeline's offer leaves the list for home but takes the
  // first place in the carousel.
  EXPECT_TRUE(CollectOffers().empty()) << "at home it makes room";
  EXPECT_FALSE(CollectShopHighlights().at(0).IsCrystal());
}

TEST_F(ShopCarousel, DropsWhatHasEnded) {
  using namespace std::chrono_literals;
  Permit(true);
  PublishLiveOffers();
  ShowCarousel();
  // The name is taken before the clock moves, as the list would no longer hold the first offer
  // afterwards.
  const std::string second = CollectShopHighlights().at(1).name;
  Pass(3 * 24h);
  RunFrames(2);
  EXPECT_EQ(TextOf("name"), second);
  // With the 3 days before, this makes 8, by which time the second offer has ended too.
  Pass(5 * 24h);
  RunFrames(2);
  EXPECT_EQ(TextOf("name"), "Silver Crystal") << "that one stays";
}

TEST_F(ShopCarousel, DropsWhatWasWithdrawnWhenItIsTapped) {
  Permit(true);
  PublishLiveOffers();
  ShowCarousel();
  WithdrawLiveOffers();
  // The carousel still holds the offers when it is tapped. It must open no dialog for one that is
  // gone, and pass over the other as well to reach the crystal.
  Tap("open");
  EXPECT_EQ(DialogOnTop(), "");
  EXPECT_EQ(TextOf("name"), "Silver Crystal");
}

TEST_F(ShopCarousel, ShowsNoOfferWithoutItsSwitch) {
  Permit(false);
  PublishLiveOffers();
  ShowCarousel();
  // Offers are live here, so it is the switch alone that keeps the carousel empty.
  EXPECT_TRUE(IsShown("off"));
  EXPECT_EQ(TextOf("name"), "");
}

}  // namespace
}  // namespace vorn
