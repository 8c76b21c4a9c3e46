/*
 * Shows bars in a test scene, sets their values and reads the result from the sprites and labels.
 * The bars are a single one with two fills, an animated one and a row of chunks.
 */
#include <gtest/gtest.h>

#include "engine/widgets/sprites/sprite.h"
#include "ui/bars/bar_symbol.h"
#include "ui/bars/progress_bar_chunker.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(BarSymbol, FillsAreSharesOfOneCap) {
  UiScene scene;
  auto& bar = *scene.Show(R"(<use template="ui/parts/titled_bar"/>)").Get<BarSymbol>();
  const auto share = [&](const char* fill) {
    // A fill that is switched off counts as -1, which tells it from one that is shown but empty.
    return scene.Object(fill).IsActive() ? scene.Get<Sprite>(fill).FillAmount() : -1;
  };

  bar.SetSecondaryValue(1500, 2000);
  // The cap of 2000 set with the secondary value holds here too: 1000 fills half. Zero and less
  // hide the fill, and 9000 fills it only to 1, though the label still says 9,000.
  for (const auto& [value, expected] : {std::pair{1000.f, 0.5f}, {0, -1}, {-5, -1}, {9000, 1}}) {
    bar.SetValue(value);
    EXPECT_EQ(share("fill"), expected) << value;
  }
  EXPECT_EQ(scene.TextOf("valueLabel"), "9,000");
  EXPECT_EQ(share("secondaryFill"), 0.75f);

  bar.SetValueString("half");
  bar.SetValue(3000, 6000);
  // The new cap counts for both fills: 1500 of 6000.
  EXPECT_EQ(share("secondaryFill"), 0.25f);
  EXPECT_EQ(scene.TextOf("valueLabel"), "half");
}

TEST(BarSymbol, ASetValueEndsTheAnimation) {
  UiScene scene;
  auto& bar = *scene.Show(R"(<use template="ui/parts/bar" cap="10"/>)").Get<BarSymbol>();
  bar.AnimateValue(10, 1);
  scene.RunSeconds(0.3f);
  EXPECT_GT(bar.Value(), 0);
  EXPECT_LT(bar.Value(), 10);
  bar.SetValue(2);
  // Long enough for the animation to have reached 10 if it were still running.
  scene.RunSeconds(1);
  EXPECT_EQ(bar.Value(), 2);
}

TEST(ProgressBarChunker, ShowsDoneCurrentAndPendingChunks) {
  UiScene scene;
  SceneObject& row = scene.Show(R"(<use template="ui/parts/chunked_bar" width="300"/>)");
  // Draws the row as text: # is done, > current, . pending. The same row is set up again and
  // again, so chunks left over from before would show.
  const auto after = [&](int32_t current, int32_t total) {
    row.Get<ProgressBarChunker>()->Setup(current, total);
    std::string picture;
    for (const BarSymbol* bar : row.GetAllInChildren<BarSymbol>()) {
      picture += bar->Value() > 0 ? '#' : bar->SecondaryValue() > 0 ? '>' : '.';
    }
    return picture;
  };
  EXPECT_EQ(after(2, 4), "##>.");
  // Each of the 4 chunks gives up 3 for a gap: 288 / 4 = 72.
  EXPECT_EQ(scene.Get("firstBar").Width(), (300 - 3 * 4) / 4);
  EXPECT_EQ(after(0, 2), ">.");
  EXPECT_EQ(after(0, 0), "");
  EXPECT_EQ(after(5, 5), "#####");
}

}  // namespace
}  // namespace vorn
