/*
 * Puts small symbols on screen, feeds them through setters, a formula or the user's data, and
 * compares the texts, active flags and sizes that result. Symbols that read their value by
 * themselves need a frame, or a second of counting, before the check, while LabelSymbol and
 * MaxLevelLabel are checked as soon as a setter returns.
 */
#include <gtest/gtest.h>

#include "engine/widgets/text/label.h"
#include "model/events/user_event_points.h"
#include "model/rewards/user_records.h"
#include "ui/support/ui_scene.h"
#include "ui/symbols/content_filler.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/inline_icon_symbol.h"
#include "ui/symbols/label_symbol.h"
#include "ui/symbols/max_level_label.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Of all labels that are shown.
std::string TextsOn(const SceneObject& object) {
  std::string texts;
  // Hidden labels are passed over, and the texts are joined without a separator, in the order of
  // the tree.
  for (const Label* label : object.GetAllInChildren<Label>()) texts += label->Text();
  return texts;
}

TEST(RoosterSymbol, CountsUpToItsCap) {
  UiScene scene;
  SceneObject& badge = scene.Show(R"(<use template="ui/parts/badge" refreshEveryFrame="true"/>)");
  int32_t count = 0;
  badge.Get<RoosterSymbol>()->SetRoosterFormula([&] { return count; });
  // The formula reads count by reference, so the next frames pick up each new value. Ten is past
  // what the badge spells out and becomes "!", while 0 and -1 hide it.
  for (const auto& [next, text] : {std::pair{9, "9"}, {0, ""}, {10, "!"}, {-1, ""}}) {
    count = next;
    scene.RunFrames(2);
    EXPECT_EQ(scene.TextOf("countLabel"), text);
    EXPECT_EQ(scene.Object("rooster").IsActive(), count > 0);
  }
}

TEST(ShieldExpirySymbol, TellsNeverRunningAndExpiredApart) {
  UiScene scene;
  const SceneObject& shield = scene.Show(R"(<use template="ui/parts/shield_time"/>)");
  const auto after = [&](TimeSpan span) {
    scene.Pass(span);
    scene.RunFrames();
    return TextsOn(shield);
  };
  EXPECT_EQ(after(0s), "");
  for (int shields = 0; shields < 2; ++shields) {
    // The half second keeps the time left clear of a full second, so that the frames on the way do
    // not tip the text: 2h 30m 10.5s less 100 minutes reads "50m 10s".
    User().Records().shieldExpiryTime = Online().Context().Now() + 150min + 10'500ms;
    EXPECT_EQ(after(0s), "2h 30m");
    EXPECT_EQ(after(100min), "50m 10s");
    EXPECT_EQ(after(1s), "50m 9s");
    EXPECT_EQ(after(1h), "No shield");
  }
}

TEST(EventPointsAmountSymbol, CountsTheUsersPoints) {
  UiScene scene;
  const SceneObject& points = scene.Show(R"(<use template="ui/parts/event_points" auto="true"/>)");
  scene.RunFrames();
  User().EventPoints().SetPoints(1200);
  // No frame has run since the points came, so the count has not begun.
  EXPECT_EQ(TextsOn(points), "0");
  scene.RunSeconds(1);
  EXPECT_EQ(TextsOn(points), "1,200");
}

TEST(MaxLevelLabel, MarksTheHighestLevel) {
  UiScene scene;
  auto& level = *scene.Show(R"(<use template="ui/parts/level"/>)").Get<MaxLevelLabel>();
  const SceneObject& star = scene.Object("showOnMaxLevel");
  level.SetLevel(5);
  EXPECT_EQ(TextsOn(level.Object()), "Lv 5");
  EXPECT_FALSE(star.IsActive());
  level.SetMax(5);
  EXPECT_TRUE(star.IsActive());
  level.SetShouldShowMax(false);
  EXPECT_FALSE(star.IsActive());
}

TEST(InlineIconSymbol, WhatIsEmptyTakesNoRoom) {
  UiScene scene;
  SceneObject& row = scene.Show(R"(<use template="ui/parts/inline_icon" icon="gold"/>)");
  row.Get<InlineIconSymbol>()->Set("Pay", "", "now");
  // Without an icon a single gap of 6 is left between the labels, not two around an empty place.
  EXPECT_EQ(scene.RectOf("rightLabel").x - scene.RectOf("leftLabel").Max().x, 6);
  row.Get<InlineIconSymbol>()->Set("alloy", "now");
  EXPECT_EQ(row.Get<Widget>()->Width(), 28 + 6 + scene.Get("rightLabel").Width());
}

TEST(LabelSymbol, ABackgroundIsThereOnlyForAText) {
  UiScene scene;
  // The empty first entry of backgrounds means that label a has none; the ribbon belongs to label
  // b.
  SceneObject& group = scene.Show(R"(
    <row><LabelSymbol labels="a, b" backgrounds=", ribbon"/>
      <label id="a" text="button-free" upperCase="true"/><row id="ribbon"><label id="b"/></row>
    </row>)");
  auto& labels = *group.Get<LabelSymbol>();
  labels.SetText("", 1);
  // There is no third label, so this must do nothing.
  labels.SetText("beyond", 2);
  EXPECT_FALSE(scene.Object("ribbon").IsActive());
  labels.SetText("!", 1);
  EXPECT_EQ(TextsOn(group), "FREE!");
}

TEST(FactionSpecificComponent, TakesTheUsersFactionUnlessItIsGivenOne) {
  UiScene scene({.faction = "vorthane"});
  for (const std::string decider : {"userProfile", "canvasWorld", "shuttle"}) {
    for (const bool isGiven : {false, true}) {
      SceneObject& emblem =
          scene.Show("<use template='ui/parts/emblem' decideFaction='" + decider + "'/>");
      // The choice comes before the first frame and must outlast what the decider would pick in
      // it.
      if (isGiven) emblem.Get<FactionSpecificComponent>()->SetForFaction(Factions::Lumarch);
      scene.RunFrames();
      EXPECT_EQ(emblem.FindChild("lumarch")->IsActive(), isGiven) << decider;
      EXPECT_EQ(emblem.FindChild("vorthane")->IsActive(), !isGiven) << decider;
    }
  }
}

TEST(ContentFiller, KeepsCellsInStepWithItems) {
  UiScene scene;
  SceneObject& row = scene.Show("<row/>");
  const ObjectTemplate& cell = scene.WriteTemplate("<label/>");
  std::vector<Handle<Label>> cells;
  const auto write = [](Label& label, char letter) { label.SetText({letter}); };

  // The lengths grow, drop to nothing and grow again, so cells are added, removed and filled anew.
  for (const std::string letters : {"abc", "defgh", "", "ij", "klm"}) {
    ContentFiller::ContentFill(row, cell, cells, letters, write);
    EXPECT_EQ(TextsOn(row), letters);
  }
  scene.RunFrames();
  EXPECT_EQ(row.Children().size(), 3u);
  for (const std::string letters : {"a", "bcdef", ""}) {
    // ContentActivate makes no cells: with the three left from "klm", "bcdef" shows as "bcd".
    ContentFiller::ContentActivate(cells, letters, write);
    EXPECT_EQ(TextsOn(row), letters.substr(0, 3));
  }
}

}  // namespace
}  // namespace vorn
