/*
 * Runs the amount symbol in a whole UI session, in the shapes its templates give it: a price set
 * from outside, a purse that follows the user's resources, and pips for small amounts. Each test
 * shows one template, changes the symbol or the user, lets frames pass where an animation or a
 * refresh needs them, and reads back what is visible.
 */
#include "ui/symbols/resource_amount_symbol.h"

#include <gtest/gtest.h>

#include "config/language/resource_texts.h"
#include "engine/widgets/sprites/sprite.h"
#include "foundation/text/letter_case.h"
#include "ui/bars/bar_symbol.h"
#include "ui/support/ui_scene.h"
#include "ui/symbols/resource_looks.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

using config::ResourceType;

class SymbolScene : public UiScene {
 public:
  // The text goes in right after "template=", so it must bring its own quotes and may go on with
  // further attributes, such as cap='100'.
  explicit SymbolScene(const std::string& use, const SessionOptions& options = {})
      : UiScene(options),
        symbol(*Show("<use place='center' template=" + use + "/>").Get<ResourceAmountSymbol>()) {
    RunFrames(2);
  }

  // Empty for what is hidden.
  std::string Shown(std::string_view label = "amountLabel") const {
    return Object(label).IsActiveInHierarchy() ? TextOf(label) : "";
  }
  std::string Icon() const {
    return Object("icon").IsActive() ? Get<Sprite>("icon").SpriteName() : "";
  }

  ResourceAmountSymbol& symbol;
};

TEST(ResourceAmountSymbol, EveryResourceHasItsIconAndItsName) {
  SymbolScene scene("'ui/parts/price'");
  for (const auto& member : config::kResourceTypeType.members) {
    const auto type = static_cast<ResourceType>(member.value);
    // These two are not held to an icon or a name; a resource added to the enum is tested without
    // a change here.
    if (type == ResourceType::NA || type == ResourceType::Custom) continue;
    scene.symbol.Set(type, 5);
    EXPECT_EQ(scene.Icon(), ToLower(member.name));
    EXPECT_TRUE(Lang::HasTran(GetResourceNameId(type))) << member.name;
  }
}

TEST(ResourceAmountSymbol, APriceReplacesWhateverWasShown) {
  SymbolScene scene("'ui/parts/price'");
  config::ChestReward reward;
  reward.chestId_id = "copper-crystal";
  reward.quantity = 3;
  veskel::Link(reward, Data().Root());
  const struct {
    std::function<void()> change;
    const char *icon, *text;
  } kCases[] = {
      {[&] { scene.symbol.SetChest(&reward); }, "chest", "Copper Crystal x3"},
      {[&] { scene.symbol.SetLabel("soon"); }, "gold", "soon"},
      {[&] { scene.symbol.Hide(); }, "", ""},
      {[&] { scene.symbol.Set(ResourceType::NA, 0); }, "", ""},
  };
  // The rounds build on each other: SetLabel leaves the icon alone, so the "gold" expected with
  // "soon" is from the price set at the end of the round before.
  for (const auto& each : kCases) {
    each.change();
    EXPECT_EQ(scene.Icon(), each.icon);
    EXPECT_EQ(scene.Shown(), each.text);
    // Far more than the user can store.
    scene.symbol.SetCost({ResourceType::Gold, 9'000'000});
    scene.RunFrames();
    EXPECT_EQ(scene.Icon() + " " + scene.Shown(), "gold 9,000,000");
  }
}

TEST(ResourceAmountSymbol, APriceInShardsShowsThoseOwned) {
  SymbolScene scene("'ui/parts/price'");
  scene.symbol.Set(ResourceType::Shard2Star, 10);
  EXPECT_EQ(scene.Shown(), "0/10");
  // No frame runs between the gain and the check, so the label has to follow at once.
  User().resources.Add(ResourceType::Shard2Star, 3);
  EXPECT_EQ(scene.Shown(), "3/10");
}

TEST(ResourceAmountSymbol, CountingStopsAtTheCapAndTheBarGetsItsColourBack) {
  SymbolScene scene("'ui/parts/purse' auto='false' cap='100'");
  const BarSymbol& bar = scene.Get<BarSymbol>("amountBar");
  scene.symbol.SetAmount(150, Animated::kYes);
  scene.RunFrames(3);
  EXPECT_LT(bar.Value(), 100);
  EXPECT_EQ(bar.FillColor(), kWhite);
  scene.RunSeconds(2);
  EXPECT_EQ(scene.Shown(), "100");
  EXPECT_EQ(bar.FillColor(), GetResourceColor(ResourceType::Gold));

  scene.symbol.SetAmount(10, Animated::kYes);
  // This comes while the count to 10 is running and must end it, or the bar would stay white.
  // Without animation the label shows the full 150, while Amount() stops at the cap of 100.
  scene.symbol.SetAmount(150);
  scene.RunSeconds(2);
  EXPECT_EQ(scene.Shown(), "150");
  EXPECT_EQ(scene.symbol.Amount(), 100);
  EXPECT_EQ(bar.FillColor(), GetResourceColor(ResourceType::Gold));
}

TEST(ResourceAmountSymbol, APurseFollowsTheUserAndHisStores) {
  SymbolScene scene(
      "'ui/parts/purse' resource='alloy' tooltipCTAEnabled='true' opensOnTap='false'");
  const TooltipAnchor& tooltip = *scene.symbol.Object().Get<TooltipAnchor>();
  int32_t cap = 2000;
  User().resources.capOf = [&](ResourceType) { return cap; };
  User().resources.Set(ResourceType::Alloy, 1500);
  scene.RunSeconds(1);
  EXPECT_EQ(scene.Shown(), "1,500");
  EXPECT_TRUE(tooltip.ctaEnabled);

  User().resources.Add(ResourceType::Alloy, 900);
  for (const char* text : {"2,000", "Full", "2,000"}) {
    scene.RunSeconds(1.5f);
    // The two labels take turns, and a hidden one reads as empty, so the joined text also proves
    // that just one is shown. The checks fall at 1.5, 4.5 and 7.5 seconds.
    EXPECT_EQ(scene.Shown() + scene.Shown("fullLabel"), text);
    scene.RunSeconds(1.5f);
  }
  EXPECT_EQ(tooltip.tooltipKey, "resource-alloy-full");
  EXPECT_FALSE(tooltip.ctaEnabled);

  cap = 8000;
  // The second tap comes while the first one's text is still up and has to prolong it: 4 seconds
  // later both numbers are there, after 1.5 more just the amount.
  for (int tap = 0; tap < 2; ++tap) {
    scene.hand.Tap(scene.symbol.Object());
    scene.RunSeconds(4);
    EXPECT_EQ(scene.Shown() + scene.Shown("fullLabel"), "2,000/8,000");
  }
  scene.RunSeconds(1.5f);
  EXPECT_EQ(scene.Shown(), "2,000");
}

TEST(ResourceAmountSymbol, APurseOfWhatIsNotYetKnownAppearsWithTheFirstGain) {
  const auto hideHonour = [](config::GameConfig& game) {
    auto& entry = game.globals->resBarVisibility.emplace_back();
    entry.type = ResourceType::Honour;
    entry.requirement_id = "never";
  };
  SymbolScene scene("'ui/parts/purse' resource='honour'", {.editConfig = hideHonour});
  EXPECT_FALSE(scene.symbol.Object().IsActive());
  User().resources.Add(ResourceType::Honour, 7);
  scene.RunSeconds(1);
  EXPECT_EQ(scene.Shown(), "7");

  scene.symbol.SetType(ResourceType::Morale);  // without a war
  EXPECT_FALSE(scene.symbol.Object().IsActive());
}

TEST(ResourceAmountSymbol, APurseOutlivesItsSession) {
  SymbolScene scene("'ui/parts/purse'");
  User().resources.Set(ResourceType::Gold, 12);
  // The purse has had no frame to show the 12 yet, so it has to get there without the session.
  scene.session->Destroy();
  scene.RunSeconds(1);
  EXPECT_EQ(scene.Shown(), "12");
}

TEST(CounterPips, StandForSmallAmountsAndComeBackAsTheyWere) {
  SymbolScene scene("'ui/parts/pips'");
  // Gives one character for each active place: '.' for a spent pip, 'o' for one at full size and
  // opacity, '*' for one in motion. The label follows, so 5 gives "o5", a single pip with the
  // number beside it.
  const auto after = [&](int32_t amount, Animated animated) {
    scene.symbol.SetAmount(amount, animated);
    scene.RunFrames(4);
    std::string picture;
    for (const char* place : {"a", "b", "c"}) {
      const SceneObject& pip = *scene.Object(place).FindChild("pip");
      const bool isAtRest = pip.LocalScale().x == 1 && pip.Get<Widget>()->Alpha() == 1;
      if (scene.Object(place).IsActive()) picture += !pip.IsActive() ? '.' : isAtRest ? 'o' : '*';
    }
    return picture + scene.Shown();
  };
  EXPECT_EQ(after(5, Animated::kNo), "o5");
  EXPECT_EQ(after(2, Animated::kNo), "oo.");
  EXPECT_EQ(after(1, Animated::kYes), "o*.");
  // The second pip is caught halfway out and must turn round, while the third is just coming in.
  EXPECT_EQ(after(3, Animated::kYes), "o**");  // while the second is still being spent
  scene.RunSeconds(1);
  EXPECT_EQ(after(0, Animated::kYes), "***");
  scene.RunSeconds(1);
  EXPECT_EQ(after(2, Animated::kNo), "oo.");
}

}  // namespace
}  // namespace vorn
