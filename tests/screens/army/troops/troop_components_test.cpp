/*
 * Builds small troop widgets from markup in a UiScene, feeds them troop data and compares the
 * text, visibility, sprites and colours that come out. Experience reaches the user through
 * GiveVanguardXp; the widgets take their values in Setup or follow the user's troops while frames
 * run. Where a widget picks up a change by itself, the test runs frames first and reads the scene
 * after that.
 */
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/sprites/sprite.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"
#include "records/record.h"
#include "screens/army/troops/base_troop_component.h"
#include "screens/army/troops/troop_detail_component.h"
#include "screens/army/troops/troop_status_enabler.h"
#include "screens/army/troops/troop_xp_gain.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// The path is given as an id, and Link runs over the reward with the config root before the troops
// receive it. A failed ASSERT_TRUE leaves only this helper, so the calling test would go on.
void GiveVanguardXp(int32_t xp) {
  config::AdminTroopXpReward reward;
  reward.troopUpgradePath_id = "lum-vanguard";
  reward.xp = xp;
  veskel::Link(reward, Data().Root());
  ASSERT_TRUE(User().Troops().AddXpTroopXpReward(reward));
}

// Without cumulative a rating shows its own object: 2 gives "two". With it the lower ones show
// too: 2 gives "onetwo", and 6 still gives those two. A rating of 6 without cumulative has no
// object of its own and falls back to starsTile.
TEST(TroopStars, ShowsTheObjectsOfTheRatingOrElseTheStrip) {
  const struct {
    bool cumulative;
    int32_t stars;
    bool locked;
    std::string shown, border;
    Color color;
  } cases[] = {
      {false, 2, false, "two", "disc", kWhite},   {true, 2, false, "onetwo", "disc", kWhite},
      {true, 6, false, "onetwo", "disc", kWhite}, {false, 6, false, "starsTile", "disc", kWhite},
      {false, 1, false, "one", "chip", kBlack},   {false, 1, true, "one", "lock", kBlack},
      {false, 0, false, "", "plate", kWhite}};
  UiScene scene;
  for (const auto& [cumulative, stars, locked, shown, border, color] : cases) {
    SceneObject& row = scene.Show(std::string(R"(<row><TroopStarComponent cumulative=")") +
                                  (cumulative ? "true" : "false") + R"(" showOneStar="one"
            showTwoStar="two" starColors="#000000, #ffffff" borderSprites="chip, disc" lockedBorderSprite="lock"/>
        <widget id="one"/><widget id="two"/><sprite id="starsTile" sprite="star"/><sprite id="border" sprite="plate"/>
      </row>)");
    // The lists are read by rating, and the last entry serves all higher ones: 1 star takes chip
    // and black, 2 and 6 take disc and white. A lock changes the border but not the colour. With 0
    // stars the border keeps the plate from the markup.
    row.Get<TroopStarComponent>()->SetStars(stars, locked);
    std::string seen;
    for (const char* id : {"one", "two", "starsTile"}) {
      if (scene.Get(id).IsActiveAndEnabled()) seen += id;
    }
    EXPECT_EQ(seen, shown) << stars;
    EXPECT_EQ(scene.Get<Sprite>("border").SpriteName(), border) << stars;
    EXPECT_EQ(scene.Get("starsTile").GetColor(), color) << stars;
    // The strip gets its width even while it is hidden: 2 stars make 64.
    EXPECT_EQ(scene.Get("starsTile").Width(), 32 * stars);
    // The next case uses the same ids, so this row has to be gone before they are looked up again.
    row.DestroyNow();
  }
}

TEST(TroopStatus, ShowsItsObjectWhenAllConditionsHold) {
  using enum TroopState;
  UiScene scene;
  SceneObject& mark = scene.Show(
      R"(<widget><TroopStatusEnabler with="unlocked, isNew" without="isOnDefense" selected="true"/></widget>)");
  // All flags in "with" must be set, none in "without", and the selection must match; a further
  // flag such as Maximum does no harm. The first case lacks IsNew, the third isn't selected, and
  // the fourth is on defence.
  const std::tuple<TroopState, bool, bool> cases[] = {
      {Unlocked, true, false},
      {Unlocked | IsNew | Maximum, true, true},
      {Unlocked | IsNew, false, false},
      {Unlocked | IsNew | IsOnDefense, true, false}};
  for (const auto& [state, selected, shown] : cases) {
    mark.Get<TroopStatusEnabler>()->Setup(state, selected);
    EXPECT_EQ(mark.IsActive(), shown);
  }
}

TEST(TroopXp, CountsUpToWhatTheTroopHasOrSaysWhyNot) {
  UiScene scene;
  auto& row = *scene.Show(R"(<use template="ui/parts/troop_xp"/>)").Get<TroopXpGain>();
  scene.RunFrames();
  GiveVanguardXp(90);
  model::TroopExperienceEarnedTO earned;
  earned.troopId = "lum-vanguard-1";
  earned.xpEarned = 60;
  row.Setup(earned);
  // The count starts at what the troop had before the gain, 90 - 60 = 30, and Setup writes that
  // before a frame has run. The steps then shrink, from 12 to 10, as it nears 90.
  for (const std::string xp : {"30", "42", "52"}) {
    EXPECT_EQ(scene.TextOf("xpLabel"), "XP " + xp + "/100");
    scene.RunFrames();
  }
  scene.RunSeconds(1);
  EXPECT_EQ(scene.TextOf("xpLabel"), "XP 90/100");

  // Starts a new count and at once sets the row up for the highest level, so MAX has to replace a
  // count that is still running.
  row.Setup(earned);
  earned.troopId = Data().MaxTroopLevel("lum-vanguard")->id;
  row.Setup(earned);
  scene.RunFrames();
  EXPECT_EQ(scene.TextOf("xpLabel"), "MAX");
}

TEST(TroopStanding, SaysWhatMattersMost) {
  UiScene scene;
  auto& card = *scene
                    .Show(R"(<column><TroopDetailComponent/>
      <column id="portrait"><PortraitPanelSymbol/><label id="title"/></column>
      <label id="statusLabel"/><use id="progressBar" template="ui/parts/progress_bar"/></column>)")
                    .Get<TroopDetailComponent>();
  // The card is set up with an upgrade path, so the id of any level on that path leads to the same
  // card.
  const auto stands = [&](const char* troopId) {
    card.Setup(*Data().GetTroopById(troopId)->troopUpgradePath());
    scene.RunFrames(2);
    return scene.TextOf("title") + ": " + scene.TextOf("statusLabel");
  };
  EXPECT_EQ(stands("lum-kestrel-1"), "???: Not found yet");
  EXPECT_FALSE(scene.Object("progressBar").IsActive());

  EXPECT_EQ(stands("lum-vanguard-1"), "Vanguard: Ready for battle");
  GiveVanguardXp(100);  // it follows
  scene.RunFrames(2);
  EXPECT_EQ(scene.TextOf("statusLabel"), "Ready for a better weapon");
  // The assignment names level 2 while the card is reached through level 1; both lie on one path.
  // Guarding must win over the status that the experience gave.
  User().Troops().AssignTroopToBuilding(*Data().GetTroopById("lum-vanguard-2"), 7);
  EXPECT_EQ(stands("lum-vanguard-1"), "Vanguard: Guards an outpost");
}

TEST(TroopActions, AnUpgradeWaitsUntilTheUserCanAffordIt) {
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    // Replaces the whole price of level 2, so that 200 Alloy is all it costs whatever the config
    // says.
    Find(game.troops, [](const auto& troop) { return troop.id == "lum-vanguard-2"; })->costs = {
        config::Resource{config::ResourceType::Alloy, 200}};
  }});
  User().resources.Set(config::ResourceType::Alloy, 0);  // or the gift would raise the level
  GiveVanguardXp(100);
  scene.RunFrames(2);
  auto& control = scene.Show("<widget/>").Add<BaseTroopComponent>();
  control.Setup(Data().GetTroopById("lum-vanguard-1")->troopUpgradePath());
  // One short of the price, HandleUpgrade leaves the troop at level 1; with exactly 200 it goes
  // up. The balance is set anew in each round, so nothing carries over.
  for (const auto& [alloy, troopId] : {std::pair{199, "lum-vanguard-1"}, {200, "lum-vanguard-2"}}) {
    User().resources.Set(config::ResourceType::Alloy, alloy);
    control.HandleUpgrade();
    scene.RunFrames(2);
    EXPECT_EQ(control.GetOwnedTroop()->troopId, troopId);
  }
  // The price was taken once: 200 - 200 = 0.
  EXPECT_EQ(User().resources.Get(config::ResourceType::Alloy), 0);
}

}  // namespace
}  // namespace vorn
