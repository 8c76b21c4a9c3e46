/*
 * Checks the choices made on top of the loaded configs: the packaged copy as a fallback, the
 * village of a new player and the requirement for alliance members. The first and last go through
 * a Config over temporary folders, while the village is computed from plain data.
 */
#include "config/access/config.h"

#include <gtest/gtest.h>

#include "config/access/config_fixture.h"
#include "config/features/game_features.h"
#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

TEST(Config, FallsBackToThePackagedCopyForWhatTheGameConfigLacks) {
  ConfigFixture device;
  config::GameConfig packaged = GameVersion("packaged");
  packaged.mavelAssets.emplace_back().id = "logo";
  device.packaged.Write("gameconfig", veskel::ToBytes(packaged));
  Config config = device.Start();
  config.gameHandle.Set(GameVersion("new"));

  const auto find = [](const char* id) {
    return Config::GetSharedOrBaked(
        [id](const GameData& data) { return data.GetMavelAssetById(id); });
  };
  // Compares addresses, so the result must be the packaged element itself and not a copy.
  EXPECT_EQ(find("logo"), &Config::SharedBaked().mavelAssets[0]);
  EXPECT_EQ(find("icon"), nullptr);
}

// The config's group is 3. An override of 5 counts only with mocked comms and only because the
// level start-5-a exists; 6 has no level and falls back to start-3-a, as does -1.
TEST(Config, ChoosesTheVillageOfANewPlayer) {
  config::GameConfig game;
  game.globals.Ensure().abTestTrackerTutorialGroup = 3;
  game.campaignLevels.emplace_back().id = "start-5-a";
  const GameData data(game);
  const struct {
    int32_t overridden;
    bool mockedComms;
    const char* village;
  } cases[] = {
      {-1, true, "start-3-a"},
      {5, true, "start-5-a"},
      {5, false, "start-3-a"},
      {6, true, "start-3-a"},
  };
  const CapturedLog log;
  for (const auto& [overridden, mockedComms, village] : cases) {
    GameFeatures tunables;
    tunables.Features_OverrideTutorialGroup = overridden;
    EXPECT_EQ(GetDefaultVillageId(data, tunables, mockedComms), village) << overridden;
  }
}

TEST(GameConfigHandle, MakesUpTheInAllianceRequirementOnlyWhenTheConfigHasNone) {
  config::ProfileRequirement named;
  named.id = "named-member";
  // Asks for a name as well, so it doesn't pass for a plain membership requirement.
  named.hasAlliance = named.hasName = BooleanOrDontCare::True;
  named.hasFlag = BooleanOrDontCare::DontCare;
  config::ProfileRequirement member = named;
  member.id = "member";
  member.hasName = BooleanOrDontCare::DontCare;

  ConfigFixture device;
  Config config = device.Start();
  GameConfigHandle& handle = config.gameHandle;
  config::GameConfig game;
  game.requirements = {named};
  handle.Set(game);

  const CapturedLog log;
  const auto& made = handle.GetOrCreateInAllianceRequirement();
  // The same address twice: it is made once and then kept, and can be found by its id like those
  // of the config. Hence the single warning.
  EXPECT_EQ(&handle.GetOrCreateInAllianceRequirement(), &made);
  EXPECT_EQ(made.hasAlliance, BooleanOrDontCare::True);
  EXPECT_EQ(made.hasName, BooleanOrDontCare::DontCare);
  EXPECT_EQ(handle.GetRequirementById(made.id), &made);
  EXPECT_EQ(log.Lines(), std::vector<std::string>{"Warn config: Failed to find in-alliance "
                                                  "requirement, so made our own - " +
                                                  made.id});

  // Setting a config again makes the handle search anew, and now it finds the config's own.
  game.requirements = {named, member};
  handle.Set(game);
  EXPECT_EQ(handle.GetOrCreateInAllianceRequirement().id, "member");
}

}  // namespace
}  // namespace vorn
