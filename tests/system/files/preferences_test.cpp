#include "system/files/preferences.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/logging/captured_log.h"
#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

TEST(Preferences, KeepWhatWasSaved) {
  TemporaryFolder folder;
  Preferences preferences(folder);
  preferences.SetInt("lowest", std::numeric_limits<int32_t>::min());
  preferences.SetFloat("whole", 2);
  preferences.SetFloat("tenth", 0.1f);
  preferences.SetFloat("endless", std::numeric_limits<float>::infinity());
  preferences.SetString("text", "Señor \"x\"\n\xff");
  preferences.SetInt("gone", 1);
  preferences.DeleteKey("gone");
  preferences.Save();
  preferences.SetInt("late", 1);

  const Preferences next(folder);
  EXPECT_EQ(next.GetInt("lowest"), std::numeric_limits<int32_t>::min());
  EXPECT_EQ(next.GetFloat("whole"), 2);
  EXPECT_EQ(next.GetFloat("tenth"), 0.1f);
  EXPECT_EQ(next.GetString("text"), "Señor \"x\"\n\uFFFD");
  EXPECT_FALSE(next.HasKey("gone"));
  EXPECT_FALSE(next.HasKey("late"));
}

TEST(Preferences, GiveTheFallbackForAMissingKeyAndAnotherType) {
  TemporaryFolder folder;
  Preferences preferences(folder);
  preferences.SetString("text", "7");
  EXPECT_EQ(preferences.GetInt("text", 3), 3);
  EXPECT_EQ(preferences.GetFloat("none", 1.5f), 1.5f);
  EXPECT_EQ(preferences.GetString("none", "x"), "x");
}

TEST(Preferences, StartEmptyWhenTheFileIsDamagedAndKeepIt) {
  TemporaryFolder folder;
  const CapturedLog log;
  for (const char* text : {"{\"a\": 1,", ""}) {
    folder.Write("Preferences.json", text);
    Preferences preferences(folder);
    EXPECT_FALSE(preferences.HasKey("a"));
    preferences.SetInt("b", 1);
    preferences.Save();
  }
  EXPECT_EQ(folder.Read("Preferences.json.unreadable-1"), "{\"a\": 1,");
  EXPECT_EQ(folder.Read("Preferences.json.unreadable-2"), "");
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_EQ(log.Lines()[0].find("Warn persist: Failed to load preferences:"), 0u);
}

TEST(Preferences, AFileThatCannotBeReadStaysAndTheProgramDoesNotStartWithoutIt) {
  TemporaryFolder folder;
  const Preferences all(folder);
  folder.Write("Identity.json/file", "");  // not even root can read that folder as a file
  EXPECT_THROW(Preferences(folder, "Identity.json", all), std::system_error);
  folder.SetAside("Identity.json");
  EXPECT_TRUE(folder.Has("Identity.json/file"));
}

TEST(Preferences, AFileOfItsOwnOutlastsTheOneInWhichItsKeysOnceWere) {
  TemporaryFolder folder;
  Preferences all(folder);
  all.SetString("token", "old");
  all.SetString("name", "Ada");
  all.Save();
  Preferences identity(folder, "Identity.json", all);
  EXPECT_EQ(identity.GetString("token"), "old");
  identity.SetString("token", "new");
  identity.Save();

  folder.Write("Preferences.json", "");
  const Preferences damaged(folder);
  const Preferences next(folder, "Identity.json", damaged);
  EXPECT_EQ(next.GetString("token"), "new");
  EXPECT_EQ(next.GetString("name"), "");
}

}  // namespace
}  // namespace vorn
