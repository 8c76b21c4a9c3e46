/*
 * Checks how tunables are grouped, edited as numbers and stored, and then drives the screen that
 * edits them. TunableNumber reads and writes a named tunable inside the GameFeatures passed to it.
 * A value set directly stays in memory, Changed stores the one it names, and loading a preset
 * stores the whole set. The fixture reads the preferences into a fresh object to tell these apart.
 */
#include <gtest/gtest.h>

#include "devtools/tools/feature_flags_ui.h"
#include "devtools/tools/tunable_editing.h"
#include "engine/widgets/flaws.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// The name has to exist, as the result of the search is dereferenced unchecked.
const Tunable& Named(std::string_view name) {
  return *std::ranges::find(AllTunables(), name, &Tunable::name);
}

TEST(TunableEditing, GroupsByTheFirstWord) {
  EXPECT_EQ(CategoryOf("Deploy_EdgeWidth"), "Deploy");
  EXPECT_EQ(CategoryOf("DispatchMissionsEnabled"), "Dispatch");
  EXPECT_EQ(CategoryOf("alone"), "");
}

TEST(TunableEditing, StepsAndTypedNumbersStayWithinWhatTheTunableCanBe) {
  GameFeatures features;
  const TunableNumber whole(Named("Deploy_EdgeWidth"));
  EXPECT_TRUE(whole.Parse(features, "0"));
  EXPECT_TRUE(whole.Step(features, 5));
  EXPECT_TRUE(whole.Step(features, -100));
  EXPECT_EQ(whole.Text(features), "-95");
  for (const char* bad : {"", "x", "1.5", "7 "}) EXPECT_FALSE(whole.Parse(features, bad)) << bad;

  const TunableNumber fraction(Named("Battle_EndDelay"));
  // The steps are four powers of ten that follow the size of the value and ignore its sign: at 250
  // they begin with 1, at -0.04 with 0.001, and at zero with 0.01.
  const std::pair<const char*, std::array<double, 4>> cases[] = {
      {"0", {0.01, 0.1, 1, 10}}, {"250", {1, 10, 100, 1000}}, {"-0.04", {0.001, 0.01, 0.1, 1}}};
  for (const auto& [text, steps] : cases) {
    EXPECT_TRUE(fraction.Parse(features, text));
    for (size_t i = 0; i < steps.size(); ++i) {
      EXPECT_DOUBLE_EQ(fraction.Steps(features)[i], steps[i]) << text;
    }
  }
  EXPECT_TRUE(fraction.Parse(features, "0.35"));
  EXPECT_TRUE(fraction.Step(features, 0.1));
  EXPECT_EQ(fraction.Text(features), "0.45");
  // 1e39 is a well-formed number but exceeds the largest float, about 3.4e38.
  for (const char* bad : {"inf", "nan", "1e39"}) EXPECT_FALSE(fraction.Parse(features, bad)) << bad;
  const TunableNumber largest(Named("UI_BattleZoneScrollHideThreshold"));
  // A step that is refused leaves the value as it was.
  EXPECT_FALSE(largest.Step(features, largest.Steps(features).back()));
  EXPECT_EQ(largest.Text(features), largest.Text(GameFeatures::Defaults()));
}

class FeatureFlags : public testing::Test, public UiScene {
 protected:
  GameFeatures Stored() {
    GameFeatures stored;
    stored.Load(client.machine.preferences);
    return stored;
  }

  GameFeatures& tunables = client.tunables;
};

TEST_F(FeatureFlags, AChangeIsKeptAndWhatWasChangedForOnceIsNot) {
  FeatureFlagsUI& screen = FeatureFlagsUI::Create();
  EXPECT_EQ(&FeatureFlagsUI::Create(), &screen);
  for (const char* category :
       {"Hud", "SpaceBridge", "Separation", "Camera", "BuildingShake", "Battle"}) {
    screen.SwitchCategory(category);
    RunFrames(3);
    EXPECT_EQ(FindFlaws(ui.Object()), std::vector<std::string>()) << category;
  }

  // Set without a call of Changed, so storing the delay must not carry this one along.
  tunables.Battle_DefendersStartWithTechnique = !tunables.Battle_DefendersStartWithTechnique;
  tunables.Battle_EndDelay = 4;
  screen.Changed(Named("Battle_EndDelay"));
  EXPECT_EQ(Stored().Battle_EndDelay, 4);
  EXPECT_NE(Stored().Battle_DefendersStartWithTechnique,
            tunables.Battle_DefendersStartWithTechnique);

  Tap("saveA");
  tunables.Battle_EndDelay = 5;
  Tap("loadA");
  EXPECT_EQ(tunables.Battle_EndDelay, 4);
  EXPECT_TRUE(Stored() == tunables) << "the next start has them, too";
  Tap("loadB");
  EXPECT_EQ(TextOf("saveInfo"), "Preset B does not exist");
  Tap("reset");
  EXPECT_EQ(tunables.Battle_EndDelay, GameFeatures::Defaults().Battle_EndDelay);
  EXPECT_TRUE(tunables.Camera_BattleUseOffsets);  // the package's own value
  EXPECT_FALSE(GameFeatures().Load(client.machine.preferences));
}

}  // namespace
}  // namespace vorn
