/*
 * Runs the game at home and asks for three voice lines in turn, repeating each request until
 * PostVOEvent returns true.
 */
#include <gtest/gtest.h>

#include "app/support/played_game.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"

namespace vorn {
namespace {

TEST(Voices, OfThePlayersSideSpeakOnceTheyAreFetched) {
  PlayedGame game;
  ASSERT_TRUE(game.RunUntilHome());
  for (const char* line : {"battle_button", "battle_victory", "castle_upgraded"}) {
    EXPECT_TRUE(game.RunUntil([line] { return Service<Sound>().PostVOEvent(line); })) << line;
  }
}

}  // namespace
}  // namespace vorn
