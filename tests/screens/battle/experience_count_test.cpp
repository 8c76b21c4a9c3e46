/*
 * Runs the experience count after a battle from a troop's state before it and checks where it
 * ends. Each case is played three times, once by jumping to the end and twice frame by frame with
 * a different hurry, and all three must agree on level, rest, top and level-up.
 */
#include "screens/battle/experience/experience_count.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// Watched or skipped, it ends where the troop really is.
TEST(ExperienceCount, EndsWhereTheTroopIsHoweverItGetsThere) {
  UiScene scene;
  const struct {
    std::string troopId;
    int32_t before, earned;
    std::string reached;
    int32_t experience;
    bool atTop, levelledUp;
  } cases[] = {{"lum-vanguard-3", 0, 80, "lum-vanguard-3", 80, false, false},
               {"lum-mote-1", 50, 50, "lum-mote-2", 0, false, true},
               {"lum-mote-1", 50, 95, "lum-mote-2", 45, false, true},
               // It already had enough for the next level, which the player couldn't pay.
               {"lum-mote-1", 200, 10, "lum-mote-2", 110, false, false},
               // The next level takes the workshop, or there is none.
               {"lum-vanguard-4", 20, 50, "lum-vanguard-4", 0, true, false},
               {"lum-vanguard-3", 50, 700, "lum-vanguard-4", 0, true, false},
               {"lum-vanguard-7", 0, 500, "lum-vanguard-7", 0, true, false},
               {"lum-mote-1", 50, 2000, "lum-mote-3", 0, true, true}};
  for (const auto& each : cases) {
    model::TroopLevelTO before;
    before.troopId = each.troopId;
    before.xp = each.before;
    for (const float hurry : {0.0f, 1.0f, 10.0f}) {
      SCOPED_TRACE(each.troopId + " + " + std::to_string(each.earned) + ", hurry " +
                   std::to_string(hurry));
      ExperienceCount count(Data(), before, each.earned);
      // Only the round without hurry jumps, and the loop should then find nothing left to count.
      bool levelledUp = hurry == 0 && count.JumpToEnd();
      int frames = 0;
      // The limit of 1000 keeps a count that never ends from hanging the test. Watched to its end,
      // it must take fewer than 200 frames, under 7 seconds at 30 a second.
      for (; count.IsCounting() && frames < 1000; ++frames) {
        // A level-up is reported in the step where it happens, so the steps have to be gathered.
        levelledUp |= count.Advance(1 / 30.0f, hurry);
      }
      EXPECT_LT(frames, 200);
      EXPECT_EQ(count.Level()->id, each.reached);
      EXPECT_EQ(count.Current(), each.experience);
      EXPECT_EQ(count.IsAtTop(), each.atTop);
      EXPECT_EQ(levelledUp, each.levelledUp);
    }
  }
}

}  // namespace
}  // namespace vorn
