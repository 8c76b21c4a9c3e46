/*
 * Checks that preferences and persistent files outlast an engine, and that packaged resources stay
 * apart from them.
 */
#include "engine/engine.h"

#include <gtest/gtest.h>

#include "engine/files/temporary_folder.h"

namespace vorn {
namespace {

TEST(Engine, FindsItsDataAgainInTheNextRun) {
  TemporaryFolder folder;
  folder.Write("resources/appConfig", "packaged");
  {
    // The block ends this engine before the next one opens the same folders, so the values must
    // come from the disk.
    Engine engine(folder.PathOf("data"), folder.PathOf("resources"));
    engine.preferences.SetInt("DebugLogLevel", 1);
    engine.preferences.Save();
    engine.persistentData.Write("GameConfig.bytes", "cached");
  }
  const Engine engine(folder.PathOf("data"), folder.PathOf("resources"));
  EXPECT_EQ(engine.preferences.GetInt("DebugLogLevel"), 1);
  EXPECT_EQ(engine.persistentData.Read("GameConfig.bytes"), "cached");
  EXPECT_EQ(engine.packagedResources.Read("appConfig"), "packaged");
  EXPECT_EQ(engine.packagedResources.Read("GameConfig.bytes"), std::nullopt);
}

}  // namespace
}  // namespace vorn
