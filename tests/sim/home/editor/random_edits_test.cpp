/*
 * Lets a random player edit a crowded base and checks, whenever an edit has ended, that the world,
 * its tiles and the server's record agree. Each seed starts with a new home, and the seed and step
 * in the trace tell where a run went wrong. The totals at the end guard against runs that pass
 * because hardly anything happened.
 */
#include <fmt/core.h>
#include <gtest/gtest.h>

#include <random>

#include "foundation/logging/captured_log.h"
#include "sim/home/editor/edited_home.h"
#include "sim/home/editor/random_editor.h"
#include "sim/world/space/placement.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Close together, so that most drags hit something.
std::string CrowdedBase() {
  std::string layout = Standing(1, "castle-5", 20, 20) + Standing(2, "boulder-1", 17, 22) +
                       Standing(3, "vault-3", 25, 20) + Standing(4, "drone-pad-1", 25, 25) +
                       Standing(5, "mortar-1", 14, 14) + Standing(6, "mortar-1", 17, 14) +
                       Standing(7, "bolt-tower-1", 20, 14) + Standing(8, "bolt-tower-1", 22, 14);
  for (int i = 0; i < 5; ++i) {
    // Walls get the ids 10 to 14 at x = 14, 16 and so on to 22, fences 20 to 24 at x = 14 to 18.
    // RandomEditor selects 10, 11 and 12 by number, so these must remain walls.
    layout += Standing(10 + i, "wall-1", 14 + 2 * i, 17) + Standing(20 + i, "fence-1", 14 + i, 19);
  }
  return layout;
}

// Each is on the ground, and is the building of all its tiles, which no two can be.
void ExpectSoundBase(EditedHome& home) {
  for (const auto& [id, corner] : home.Standings()) {
    const TileEntity& building = *home.At(static_cast<int32_t>(id));
    EXPECT_FALSE(building.Selectable()->Moving()) << id;
    EXPECT_EQ(building.CenterPosition().z, 0) << id;
    const TilePosition first = building.Position().Tile();
    const TileSize size = GetSize(building.Template());
    for (int32_t x = first.x; x < first.x + size.width; ++x) {
      for (int32_t y = first.y; y < first.y + size.height; ++y) {
        const TileContainer* tile = home.World().Tiles().GetBounded(x, y);
        // A fatal failure leaves just this function; the HasFailure checks in the test's loops
        // then end the run.
        ASSERT_TRUE(tile && tile->GetBuilding() == &building) << id << " at " << x << ", " << y;
      }
    }
  }
}

TEST(RandomEdits, LeaveABaseThatIsSoundWholeAndAsTheServerKnowsIt) {
  const CapturedLog log;
  size_t bought = 0;
  int reports = 0;
  for (uint32_t seed = 0; seed < 60 && !HasFailure(); ++seed) {
    EditedHome home(CrowdedBase());
    const size_t atFirst = home.known.size();
    RandomEditor player(home, std::mt19937(seed));
    for (int step = 0; step < 1000 && !HasFailure(); ++step) {
      SCOPED_TRACE(fmt::format("seed {}, step {}", seed, step));
      EXPECT_TRUE(player.Step());
      // During an edit buildings may float or be put aside, and the server needn't know of their
      // moves yet.
      if (home.Editing().Active()) continue;
      EXPECT_EQ(home.Standings(), home.known);
      ExpectSoundBase(home);
    }
    // known grows by purchases alone, because a reported move needs an id that is already in it.
    bought += home.known.size() - atFirst;
    reports += home.reports;
  }
  EXPECT_GT(bought, 100u);
  EXPECT_GT(reports, 500);
}

}  // namespace
}  // namespace vorn
