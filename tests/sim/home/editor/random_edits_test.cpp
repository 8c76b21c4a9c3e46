#include <fmt/core.h>
#include <gtest/gtest.h>

#include <functional>
#include <random>

#include "foundation/logging/captured_log.h"
#include "sim/home/editor/edited_home.h"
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
    layout += Standing(10 + i, "wall-1", 14 + 2 * i, 17) + Standing(20 + i, "fence-1", 14 + i, 19);
  }
  return layout;
}

// Taps at random, in any order that the screen allows and in some that it doesn't.
class RandomPlayer {
 public:
  explicit RandomPlayer(EditedHome& home, uint32_t seed)
      : home_(home), editor_(home.Editor()), mover_(editor_.Mover()), random_(seed) {}

  void Step() {
    editor_.StartEditMode();
    const std::function<void()> steps[] = {
        [&] { editor_.Selection().Select(AnyBuilding()); },
        [&] { editor_.Selection().AddSelection(AnyBuilding()); },
        [&] { editor_.Reselect(editor_.Selection().Only()); },
        [&] {
          Drag(Vector3{Number(-3, 3), Number(-3, 3), 0});
        },
        [&] {
          Drag(Vector3{Number(-3, 3), Number(-3, 3), 0});
        },
        [&] {
          Drag(Vector3{Number(-30, 30), Number(-30, 30), 0});
        },
        [&] { DragOntoAnother(); },
        [&] { mover_.StopMoving(); },
        [&] { OneIn(2) ? mover_.RotateLeft() : mover_.RotateRight(); },
        [&] { PutAside(); },
        [&] { TakeOut(); },
        [&] { editor_.StartPlacement(AnyKind(), TilePosition::Truncated(AnyPoint())); },
        [&] { BuyOrUpgrade(); },
        [&] { home_.Tick(OneIn(3) ? 12 : 1); },
        [&] { Finish(); },
    };
    steps[random_() % std::size(steps)]();
  }

  void Finish() {
    if (OneIn(2)) {
      editor_.CommitEditMode();
    } else if (OneIn(2)) {
      EXPECT_TRUE(editor_.AutoResolveAndCommit());
    } else {
      EXPECT_TRUE(editor_.CancelEditMode());
    }
  }

 private:
  bool OneIn(uint32_t count) { return random_() % count == 0; }
  float Number(int min, int max) {
    return static_cast<float>(min + static_cast<int>(random_() % (max - min + 1)));
  }
  Vector3 AnyPoint() { return {Number(12, 28), Number(12, 28), 0}; }
  const config::BuildingTemplate& AnyKind() { return home_.Kind(OneIn(2) ? "wall-1" : "mortar-1"); }
  TileEntity* AnyBuilding() {  // null when it is put aside
    return home_.At(static_cast<int32_t>(
        std::next(home_.known.begin(), static_cast<int>(random_() % home_.known.size()))->first));
  }

  void Drag(Vector3 by) {
    mover_.StartMoving({});
    mover_.UpdateMoving(by);
    if (!OneIn(4)) mover_.StopMoving();
  }

  void DragOntoAnother() {
    mover_.StopMoving();
    TileEntity* dragged = AnyBuilding();
    const TileEntity* other = AnyBuilding();
    if (!dragged || !other) return;
    editor_.Selection().SetSelections({&dragged, 1});
    Drag(ToVector3(ToVector2(other->CenterPosition() - dragged->CenterPosition())));
  }

  void PutAside() {
    EditorInventory& inventory = editor_.Inventory();
    OneIn(8) ? inventory.MoveAllToInventory() : inventory.MoveSelectionToInventory();
  }

  void TakeOut() {
    const auto& items = home_.Editing().InventoryItems();
    if (items.empty()) return;
    const config::BuildingTemplate& kind = home_.Kind(items[random_() % items.size()].entityId);
    const Vector3 point = AnyPoint();
    EXPECT_TRUE(editor_.Inventory().PlaceInventoryBuildingOnCanvas(kind, point, OneIn(2)));
  }

  void BuyOrUpgrade() {
    home_.Refill();
    if (editor_.CanBuildMore()) return editor_.BuildMore();
    if (editor_.CanBatchUpgrade()) return editor_.PerformBatchUpgrade();
    home_.Select({10, 11, 12});
  }

  EditedHome& home_;
  WorldEditor& editor_;
  BuildingMover& mover_;
  std::mt19937 random_;
};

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
    RandomPlayer player(home, seed);
    for (int step = 0; step < 1000 && !HasFailure(); ++step) {
      SCOPED_TRACE(fmt::format("seed {}, step {}", seed, step));
      player.Step();
      if (home.Editing().Active()) continue;
      EXPECT_EQ(home.Standings(), home.known);
      ExpectSoundBase(home);
    }
    bought += home.known.size() - atFirst;
    reports += home.reports;
  }
  EXPECT_GT(bought, 100u);
  EXPECT_GT(reports, 500);
}

}  // namespace
}  // namespace vorn
