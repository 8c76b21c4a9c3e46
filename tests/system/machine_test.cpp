#include "system/machine.h"

#include <gtest/gtest.h>

#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

TEST(Machine, FindsItsDataAgainInTheNextRun) {
  TemporaryFolder folder;
  folder.Write("resources/appConfig", "packaged");
  {
    Machine machine(folder.PathOf("data"), folder.PathOf("resources"));
    machine.preferences.SetInt("DebugLogLevel", 1);
    machine.preferences.Save();
    machine.persistentData.Write("GameConfig.bytes", "cached");
  }
  const Machine machine(folder.PathOf("data"), folder.PathOf("resources"));
  EXPECT_EQ(machine.preferences.GetInt("DebugLogLevel"), 1);
  EXPECT_EQ(machine.persistentData.Read("GameConfig.bytes"), "cached");
  EXPECT_EQ(machine.packagedResources.Read("appConfig"), "packaged");
  EXPECT_EQ(machine.packagedResources.Read("GameConfig.bytes"), std::nullopt);
}

}  // namespace
}  // namespace vorn
