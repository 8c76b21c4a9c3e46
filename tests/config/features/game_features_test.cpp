/*
 * Checks that GameFeatures can be stored, loaded, changed by name and described. AllTunables()
 * gives a member pointer for each tunable, so the round trip covers them without naming them. The
 * stored form is JSON under a preference key, and a load either applies as a whole or leaves the
 * features alone.
 */
#include "config/features/game_features.h"

#include <gtest/gtest.h>

#include "records/config/game.h"
#include "system/files/preferences.h"
#include "system/files/temporary_folder.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

class GameFeaturesTest : public testing::Test {
 protected:
  GameFeaturesTest() {
    // The receiver has no captures, so the count is static. It carries over from test to test, and
    // a test that checks it has to set it to zero first.
    SetEngineLogReceiver([](auto type, auto, auto) { errors += type == EngineLogType::Error; });
  }
  // The receiver is global and would otherwise stay in place after the test.
  ~GameFeaturesTest() override { SetEngineLogReceiver(nullptr); }

  static inline int errors = 0;
  TemporaryFolder folder;
  Preferences preferences{folder};
  GameFeatures features;
};

TEST_F(GameFeaturesTest, ComeBackAsTheyWereStored) {
  for (const Tunable& tunable : AllTunables()) {
    std::visit(
        [this](auto member) {
          auto& value = features.*member;
          using Value = std::decay_t<decltype(value)>;
          if constexpr (std::is_same_v<Value, bool>) value = !value;
          if constexpr (std::is_same_v<Value, int32_t>) value -= 1'000'000'007;
          // Dividing by three gives a float with no short decimal form, so the comparison after
          // loading fails if the stored text loses precision.
          if constexpr (std::is_same_v<Value, float>) value = value / 3 - 0.1f;
          if constexpr (std::is_same_v<Value, Vector3>) value = {value.y / 3, -value.x, 0.1f};
          if constexpr (std::is_same_v<Value, BooleanOrDontCare>) value = BooleanOrDontCare::False;
        },
        tunable.member);
  }
  features.Save(preferences);
  // The next Preferences reads the folder itself, so the values have to be written out first.
  preferences.Save();

  const Preferences next(folder);
  GameFeatures loaded;
  EXPECT_TRUE(loaded.Load(next));
  EXPECT_EQ(loaded, features);
  // Nothing was saved under this name, and the default set doesn't stand in for it.
  EXPECT_FALSE(loaded.Load(next, "A"));
  GameFeatures::Delete(preferences);
  EXPECT_FALSE(loaded.Load(preferences));
}

TEST_F(GameFeaturesTest, KeepWhatIsNotStored) {
  // Not the default value, so the test can tell a field that was kept from one that was reset.
  features.Battle_WallRepathfindRange = 9;
  GameFeatures expected = features;
  preferences.SetString("FeatureFlags_DEFAULT", R"({"Battle_EndDelay": 2.5, "Gone": [1]})");
  EXPECT_TRUE(features.Load(preferences));
  expected.Battle_EndDelay = 2.5f;
  EXPECT_EQ(features, expected);
}

TEST_F(GameFeaturesTest, StayAsTheyAreWhenTheStoredOnesAreDamaged) {
  features.Battle_EndDelay = 4;
  const GameFeatures before = features;
  // Cut-off JSON, no object, a text for a number, two coordinates for three, and an unknown enum
  // name. Each logs exactly one error.
  for (const char* text :
       {"{", "null", R"({"Battle_EndDelay": "long"})", R"({"Camera_ExtentsBattle": [1, 2]})",
        R"({"Display_HighWaterLOD": "Perhaps"})"}) {
    errors = 0;
    preferences.SetString("FeatureFlags_DEFAULT", text);
    EXPECT_FALSE(features.Load(preferences)) << text;
    EXPECT_EQ(features, before) << text;
    EXPECT_EQ(errors, 1) << text;
  }
}

TEST_F(GameFeaturesTest, AreChangedByAPrototypeByName) {
  config::PrototypeConfig prototype;
  // Names and values are case-sensitive, and a number must use up its whole text, so "2.5x"
  // changes nothing. The vector stays as it is too. The last entry shows that those that fail
  // don't stop the ones after them.
  prototype.extensions = {{"Features_Analytics", "False"},
                          {"battle_EndDelay", "9"},
                          {"Battle_EndDelay", "soon"},
                          {"Battle_EndDelay", "2.5x"},
                          {"Camera_ExtentsBattle", "1,2,3"},
                          {"Display_HighWaterLOD", "true"},
                          {"Display_HighShadowsLOD", "True"},
                          {"Features_OverrideTutorialGroup", "-4"},
                          {"Battle_EndDelay", "2"}};
  features.ProcessProtoConfig(prototype);
  GameFeatures expected;
  expected.Features_Analytics = false;
  expected.Display_HighShadowsLOD = BooleanOrDontCare::True;
  expected.Features_OverrideTutorialGroup = -4;
  expected.Battle_EndDelay = 2;
  EXPECT_EQ(features, expected);
}

TEST_F(GameFeaturesTest, TellWhatIsNotAsUsual) {
  // A changed vector isn't reported.
  features.Camera_ExtentsBattle.x = 1;
  EXPECT_EQ(features.DescribeChanges(GameFeatures::Defaults()), "");
  features.Display_HighWaterLOD = BooleanOrDontCare::True;
  features.Battle_EndDelay = 2.25f;
  features.Show_PowerLevels = false;
  EXPECT_EQ(features.DescribeChanges(GameFeatures::Defaults()),
            "Feature Flags are non default:\n"
            "Battle_EndDelay is 2.25 instead of 1.5\n"
            "Display_HighWaterLOD is True instead of DontCare\n"
            "Show_PowerLevels is False instead of True\n");
}

}  // namespace
}  // namespace vorn
