/*
 * Looks up numbers by a dotted path that starts in the profile or the config, and checks that a
 * path leading nowhere gives 0 and one warning that tells where it failed.
 */
#include "model/profile/value_by_path.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/context/demo_player.h"

namespace vorn {
namespace {

TEST(ValueByPath, ReadsTheProfileAndTheConfigAndLogsWhatLeadsNowhere) {
  DemoPlayer player;
  player.user.SetNameId(42);
  const struct {
    const char* path;
    float value;
    std::string warning;
  } cases[] = {{"PROFILE.profile.nameId", 42},
               {"CONFIG.globals.minPlayerName", float(DemoGame().Globals().minPlayerName)},
               {"CONFIG.troops.lum-beacon-3.level", 3},
               {"CONFIG.troops.nobody.level", 0, " path failure at 2 nobody"},
               {"CONFIG.globals.minPlayerName.", 0, " path failure at 3 "},
               {"CONFIG.troops", 0, " is not IConvertible"},
               {"globals.minPlayerName", 0, " invalid path root"}};
  for (const auto& [path, value, warning] : cases) {
    // A new log for each path keeps the first line from being that of an earlier case.
    const CapturedLog log;
    EXPECT_EQ(GetValueByPath(player.user, path), value) << path;
    const std::vector<std::string> lines = log.Lines();
    EXPECT_EQ(lines.empty() ? "" : lines[0],
              warning.empty() ? "" : "Warn config: " + (path + warning));
  }
}

}  // namespace
}  // namespace vorn
