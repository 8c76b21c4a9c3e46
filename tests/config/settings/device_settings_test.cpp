/*
 * Checks the settings kept on the device: which of them belong to an environment or a player, how
 * language and number format follow the system, and what survives into another run. The fixture
 * builds the settings over preferences in a temporary folder, and a second Preferences on that
 * folder plays the next run. The tests change LC_ALL and the number format of the whole process,
 * so the fixture puts both back.
 */
#include "config/settings/device_settings.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>

#include "config/access/config.h"
#include "config/environment/app_config.h"
#include "config/settings/unique_device.h"
#include "foundation/logging/captured_log.h"
#include "foundation/text/number_text.h"
#include "system/device/device_info.h"
#include "system/files/packaged_resources.h"
#include "system/files/preferences.h"
#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

class DeviceSettingsTest : public testing::Test {
 protected:
  ~DeviceSettingsTest() override {
    ::setenv("LC_ALL", locale.c_str(), 1);
    SetPlayerNumberFormat({});
  }

  // Read while the fixture is built, before a test changes the variable. An unset one is later put
  // back as empty, which POSIX treats as unset.
  const std::string locale = std::getenv("LC_ALL") ? std::getenv("LC_ALL") : "";
  CapturedLog log;
  TemporaryFolder folder;
  // The order of the members from here on matters: each is built from those above it, and they are
  // destroyed the other way round.
  Preferences preferences{folder};
  AppConfig app{PackagedResources(), preferences};
  Config config{{folder, PackagedResources()}, /*appVersionChanged=*/false};
  DeviceSettings settings{preferences, app, config};
};

TEST_F(DeviceSettingsTest, WhatBelongsToAnAccountIsKeptForEachServerAndPlayer) {
  settings.skipTutorial.Set(true);
  settings.registrationTimestamp.Set(1'700'000'000'000);
  settings.musicEnabled.Set(false);
  EXPECT_EQ(preferences.GetInt("env.local.TutorialSkip"), 1);
  // Milliseconds since 1970 don't fit 32 bits, so the time is kept as text.
  EXPECT_EQ(preferences.GetString("env.local.RegistrationTimestamp"), "1700000000000");

  app.SetEnvironment("live");
  EXPECT_FALSE(settings.skipTutorial.Get());
  // Music was turned off under the other environment, and it stays off: this setting belongs to
  // the device.
  EXPECT_FALSE(settings.musicEnabled.Get());
  preferences.SetString("env.live.RegistrationTimestamp", "12 o'clock");
  // Text that isn't wholly a number gives 0, not the 12 it starts with.
  EXPECT_EQ(settings.registrationTimestamp.Get(), 0);

  app.SetEnvironment("local");
  EXPECT_EQ(settings.registrationTimestamp.Get(), 1'700'000'000'000);

  settings.HasHeardOfWorkshop("ada").Set(true);
  EXPECT_TRUE(settings.HasHeardOfWorkshop("ada").Get());
  EXPECT_FALSE(settings.HasHeardOfWorkshop("bert").Get());
}

TEST_F(DeviceSettingsTest, TheFirstLanguageIsTheSystems) {
  const std::pair<const char*, const char*> cases[] = {
      {"de_AT.UTF-8@euro", "de"}, {"C.UTF-8", "en"}, {"zh_CN", "zh_CN"}, {"zh_SG", "zh_TW"}};
  for (const auto& [system, language] : cases) {
    ::setenv("LC_ALL", system, 1);
    // The language found first is remembered, so without this the later cases would get the answer
    // of the first.
    preferences.DeleteKey("Language");
    EXPECT_EQ(DeviceSettings(preferences, app, config).Language(), language);
  }
  ::setenv("LC_ALL", "fr_FR", 1);
  // The language stored by the last case holds, although the system now speaks French.
  EXPECT_EQ(settings.Language(), "zh_TW");
}

TEST_F(DeviceSettingsTest, NumbersFollowTheLanguageOrTheSystemsFormOfIt) {
  ::setenv("LC_ALL", "en_GB", 1);
  settings.SetLanguage("de");
  EXPECT_EQ(FormatGrouped(1234.5f, 1), "1.234,5");
  ::setenv("LC_ALL", "de_CH", 1);
  // The system now has a Swiss form of the chosen language, whose decimal sign is a point. The
  // change of LC_ALL is taken up by this call.
  settings.UpdateCulture();
  EXPECT_EQ(FormatFixed(1234.5f, 1), "1234.5");
}

TEST_F(DeviceSettingsTest, ASignInCountsOnlyWhereTheConfigAllowsItAndAChangeForgetsTheLoginMethod) {
  using userservice::LoginBy;
  config::GameConfig game;
  game.feature.Ensure().gameServicesLoginAndroid.emplace_back().value = true;
  config.gameHandle.Set(game);
  // The config allows just the Google Play login, so Facebook reads back as disabled.
  settings.SetSocialStatus(SocialService::Facebook, SocialStatus::LoginEnabled);
  EXPECT_EQ(settings.GetSocialStatus(SocialService::Facebook), SocialStatus::LoginDisabled);

  settings.SetAuthLoginBy(LoginBy::PELNO);
  // This leaves the status as it was, so the login method stays; the real change below resets it.
  settings.SetSocialStatus(SocialService::GooglePlay, SocialStatus::Unknown);
  EXPECT_EQ(settings.AuthLoginBy(), LoginBy::PELNO);
  settings.SetSocialStatus(SocialService::GooglePlay, SocialStatus::LoginEnabled);
  EXPECT_EQ(settings.AuthLoginBy(), LoginBy::UNKNOWN);
  EXPECT_EQ(settings.GetSocialStatus(SocialService::GooglePlay), SocialStatus::LoginEnabled);
}

TEST_F(DeviceSettingsTest, KeepsTheTenNewestUserNames) {
  // The eleventh name, k, pushes out a. The second c isn't added twice but moves to the end.
  for (const char name : std::string("abcdefghijkc")) settings.AddRecentUsername({name});
  EXPECT_EQ(Preferences(folder).GetString("RecentUsernames"), "b|d|e|f|g|h|i|j|k|c");
}

TEST_F(DeviceSettingsTest, KnowsWhetherThisVersionHasLoadedBefore) {
  EXPECT_FALSE(settings.WasPreviousSuccessfulLoadSameVersion());
  settings.MarkSuccessfulLoadVersion();
  EXPECT_TRUE(settings.WasPreviousSuccessfulLoadSameVersion());
  app.appVersion = "9.9.9";
  EXPECT_FALSE(settings.WasPreviousSuccessfulLoadSameVersion());
}

TEST_F(DeviceSettingsTest, TheDeviceKeepsItsIdAndTellsItsFreeSpace) {
  const std::string id = UniqueDevice(preferences, settings).Id();
  Preferences nextRun(folder);
  EXPECT_EQ(UniqueDevice(nextRun, settings).Id(), id);
  EXPECT_EQ(id.size(), 32u);

  EXPECT_GT(GetAvailableDiskSpaceBytes(folder.PathOf("")), 0);
  // Where the space can't be measured, a large fixed amount is reported, so the caller goes on as
  // if there were room.
  EXPECT_EQ(GetAvailableDiskSpaceBytes(folder.PathOf("missing")), 100'000'000'000);
}

}  // namespace
}  // namespace vorn
