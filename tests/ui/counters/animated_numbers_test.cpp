/*
 * Lets labels animate from one number to another and looks at them in mid-course as well as at the
 * end. The tests set a value, run the scene for part of the animation and compare text, alpha,
 * size or colour. What they guard most is interruption: a change during another change, or an
 * owner that goes before the count is done.
 */
#include <gtest/gtest.h>

#include "engine/templates/setting_text.h"
#include "engine/widgets/text/label.h"
#include "ui/counters/change_emphasis_label.h"
#include "ui/counters/number_of_number_counter.h"
#include "ui/counters/number_ticker_label.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(NumberTickerLabel, CountsEvenlyAndShowsTheChangeForAWhile) {
  UiScene scene;
  auto& ticker = *scene.Show(R"(<use template="ui/parts/ticker"/>)").Get<NumberTickerLabel>();
  const Label& change = scene.Get<Label>("accompanyingLabel");

  ticker.SetValue(500, Animated::kYes);
  scene.RunSeconds(1);
  // Half of the way after one second, so the count from 0 takes about two seconds at an even pace.
  EXPECT_NEAR(std::stoi(scene.TextOf("targetLabel")), 250, 10);
  EXPECT_EQ(change.Text(), "+500");
  EXPECT_EQ(change.Alpha(), 1);
  scene.RunSeconds(1.1f);

  // The difference is taken from the last target: 400 - 500 = -100. It has to be fully visible a
  // second later, so the old fade may not go on working on the label.
  ticker.SetValue(400, Animated::kYes);  // while the first change fades out
  scene.RunSeconds(1);
  EXPECT_EQ(change.Text(), "-100");
  EXPECT_EQ(change.Alpha(), 1);
  scene.RunSeconds(2);
  EXPECT_EQ(scene.TextOf("targetLabel"), "400");
  EXPECT_EQ(change.Alpha(), 0);
}

TEST(NumberTickerLabel, IsColouredByItsShareOfTheDesiredValue) {
  // A share that equals a threshold already has the next colour: 500 of 1000 is 0.5 and gives
  // gold. A desired value of 0 has no share and leaves the colour of plain text. With a single
  // threshold the third colour is out of reach.
  const struct {
    std::string thresholds;
    int32_t desired, value;
    const char* colour;
  } kCases[] = {
      {"0.5, 0.9", 1000, 400, "bad"}, {"0.5, 0.9", 1000, 500, "gold"},
      {"0.5, 0.9", 1000, 950, "go"},  {"0.5, 0.9", 0, 950, "text"},
      {"0.5", 1000, 950, "gold"},
  };
  UiScene scene;
  for (const auto& each : kCases) {
    SceneObject& label = scene.Show(R"(<label><NumberTickerLabel colourRange="bad, gold, go" )"
                                    "valueRange='" +
                                    each.thresholds + "'/></label>");
    label.Get<NumberTickerLabel>()->SetDesiredValue(each.desired);
    label.Get<NumberTickerLabel>()->SetValue(each.value, Animated::kNo);
    EXPECT_EQ(label.Get<Label>()->GetColor(), Parsed<Color>(each.colour)) << each.value;
  }
}

TEST(NumberOfNumberCounter, CountsSlowlyAtFirstAndEndsWithItsOwner) {
  UiScene scene;
  Label& label = *scene.Show("<label/>").Get<Label>();
  {
    NumberOfNumberCounter counter(&label, 3, 1000);
    EXPECT_EQ(label.Text(), "3 of 1,000");
    counter.CountTo(10, 1);
    scene.RunSeconds(0.5f);
    // An even count would be past 6 by now, halfway from 3 to 10. When the counter leaves its
    // scope the count stops, and the label keeps the number it had.
    EXPECT_EQ(label.Text(), "4 of 1,000");
  }
  scene.RunSeconds(1);
  EXPECT_EQ(label.Text(), "4 of 1,000");
}

TEST(ChangeEmphasisLabel, ReturnsToItsLookAfterQuickChanges) {
  UiScene scene;
  SceneObject& object = scene.Show(R"(<label size="20"><ChangeEmphasisLabel/></label>)");
  const Label& label = *object.Get<Label>();
  const Color usual = label.GetColor();
  // The second change comes 0.3 seconds into the first, when the label is already altered. The
  // size to return to must still be the original 20, not one met on the way.
  for (const int32_t value : {50, 7}) {
    object.Get<ChangeEmphasisLabel>()->SetValue(value, Animated::kYes);
    scene.RunSeconds(0.3f);
  }
  scene.RunSeconds(0.7f);
  EXPECT_EQ(label.Text(), "7");
  EXPECT_EQ(label.FontSize(), 50);
  scene.RunSeconds(1.5f);
  EXPECT_EQ(label.FontSize(), 20);
  EXPECT_EQ(label.GetColor(), usual);
}

}  // namespace
}  // namespace vorn
