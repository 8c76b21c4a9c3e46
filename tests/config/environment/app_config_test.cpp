/*
 * Checks how an AppConfig turns a package of environments and a stored preference into one
 * selected server, and how config entries are then matched against that server. The fixture builds
 * the package in memory, and Load() writes it to a temporary folder before constructing the
 * AppConfig, so a test has to edit the package first. The preferences outlive each AppConfig,
 * which lets a second Load() stand for a later start with a changed package.
 */
#include "config/environment/app_config.h"

#include <gtest/gtest.h>

#include "config/environment/environment_values.h"
#include "foundation/codec/wire_error.h"
#include "foundation/logging/captured_log.h"
#include "records/config/values.h"
#include "records/record.h"
#include "system/files/preferences.h"
#include "system/files/temporary_folder.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

constexpr const char* kPreference = "EnvironmentPrefs.environment";

class AppConfigTest : public testing::Test {
 protected:
  AppConfigTest() {
    package.defaultEnvironment = "live";
    AddEnvironment("live", "public", 1);
    AddEnvironment("test", "", 2);
  }

  void AddEnvironment(std::string name, std::string group, int32_t port) {
    auto& environment = package.environments.emplace_back();
    environment.name = std::move(name);
    environment.group = std::move(group);
    environment.port = port;
  }

  AppConfig Load() {
    resources.Write("appConfig", veskel::ToBytes(package));
    return AppConfig(resources, preferences);
  }

  appconfig::AppConfigProto package;
  TemporaryFolder resources;
  TemporaryFolder data;
  Preferences preferences{data};
  CapturedLog log;
};

TEST_F(AppConfigTest, IsOnTheDefaultServerUntilThePlayerChoosesAKnownOne) {
  AppConfig app = Load();
  EXPECT_EQ(app.Selected().port, 1);
  // Falling back to the default server stores nothing. The key appears only once the player has
  // chosen.
  EXPECT_FALSE(preferences.HasKey(kPreference));
  app.SetEnvironment("test");
  EXPECT_EQ(app.Selected().port, 2);
  // A second Preferences on the same folder sees what was written there, not what the first one
  // holds in memory.
  EXPECT_EQ(Preferences(data).GetString(kPreference), "test");

  package.environments.pop_back();
  // "test" is still stored but no longer packaged. Environment() keeps the old name, while the
  // selection falls back to port 1 and the stored name becomes "live".
  AppConfig updated = Load();
  EXPECT_EQ(updated.Environment(), "test");
  EXPECT_EQ(updated.Selected().port, 1);
  EXPECT_EQ(Preferences(data).GetString(kPreference), "live");
}

TEST_F(AppConfigTest, KeepsTheFirstServerOfAName) {
  AddEnvironment("", "", 3);
  AddEnvironment("live", "", 4);
  // Static, so that the lambda can write to it without a capture.
  static std::string logged;
  SetEngineLogReceiver([](auto, std::string_view message, auto) { logged = message; });
  AppConfig app = Load();
  SetEngineLogReceiver(nullptr);
  EXPECT_EQ(logged, "EnvConfig for live already in configs list");
  // Of the four entries, the nameless one and the second "live" are dropped.
  ASSERT_EQ(app.environments.size(), 2u);
  EXPECT_EQ(app.Selected().port, 1);

  app.environments[0].port = 9;
  EXPECT_EQ(app.Selected().port, 9);
  SetEngineLogReceiver([](auto, auto, auto) {});
  // Refresh() builds the list from the package again, so the port edited to 9 goes back to 1.
  app.Refresh();
  SetEngineLogReceiver(nullptr);
  EXPECT_EQ(app.Selected().port, 1);
}

TEST_F(AppConfigTest, CopesWithoutAPackageButNotWithADamagedOne) {
  {
    AppConfig app(resources, preferences);
    EXPECT_EQ(app.Selected().name, "");
  }
  resources.Write("appConfig", "\xff");
  EXPECT_THROW(AppConfig(resources, preferences), veskel::WireError);
}

TEST_F(AppConfigTest, ResolvesAValueToTheEntryThatFitsBest) {
  using config::DevicePlatform;
  const auto entry = [](std::string value, std::string environment, std::string group = {},
                        std::string build = {}, DevicePlatform platform = {}) {
    config::EnvironmentString result;
    result.value = std::move(value);
    result.environment = std::move(environment);
    result.envGroup = std::move(group);
    result.buildEnv = std::move(build);
    result.platform = platform;
    return result;
  };
  // The selected server is "live" in group "public". An entry that names something else is out,
  // however well the rest fits; among the others the one that names more wins, and the earlier one
  // wins a tie.
  const struct {
    std::vector<config::EnvironmentString> entries;
    const char* result;
  } cases[] = {
      {{}, "default"},
      {{entry("any", ""), entry("live", "live")}, "live"},
      {{entry("live", "live"), entry("any", "")}, "live"},
      {{entry("first", "live"), entry("second", "live")}, "first"},
      {{entry("test", "test"), entry("live in another group", "live", "staff")}, "default"},
      {{entry("of another build", "", "", "test")}, "default"},
      {{entry("iOS", "", "", "", DevicePlatform::IOS)}, "default"},
      {{entry("live", "live"), entry("closest", "live", "public", "live", DevicePlatform::Android),
        entry("close", "live", "public", "live")},
       "closest"},
  };
  AppConfig app = Load();
  for (const auto& [entries, result] : cases) EXPECT_EQ(Resolve(entries, "default"), result);

  // Where the server has no group, an entry without one fits it.
  app.SetEnvironment("test");
  EXPECT_EQ(MatchesEnv("", "", DevicePlatform::UnknownPlatform, ""), 2);
}

}  // namespace
}  // namespace vorn
