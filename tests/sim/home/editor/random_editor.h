// A player who edits his home base at random.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "sim/home/test_home.h"

namespace vorn {

// Taps at random, in any order that the screen allows and in some that it doesn't.
class RandomEditor {
 public:
  using Chance = std::function<uint32_t()>;
  // Keeps references into the home, which must outlive the player. mover_ is taken from editor_,
  // so editor_ has to stay declared before it.
  RandomEditor(TestHome& home, Chance chance)
      : home_(home), editor_(home.Editor()), mover_(editor_.Mover()), random_(std::move(chance)) {}

  // False if the editor has ever failed at what it can always do.
  bool Step() {
    // Finish may have ended the edit in an earlier step.
    editor_.StartEditMode();
    // The draw is even over 15 entries, and the short drag stands there twice to come up in 2 of
    // 15. Adding or moving an entry changes what a given seed does.
    const std::function<void()> steps[] = {
        [&] { editor_.Selection().Select(AnyBuilding()); },
        [&] { editor_.Selection().AddSelection(AnyBuilding()); },
        [&] { editor_.Reselect(editor_.Selection().Only()); },
        [&] {
          // Braces fix the order of the two draws, x before y, so a seed gives the same drag with
          // any compiler. Arguments in parentheses would have no such order.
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
        [&] { StartPlacement(); },
        [&] { BuyOrUpgrade(); },
        [&] { home_.Tick(OneIn(3) ? 12 : 1); },
        [&] { Finish(); },
    };
    steps[random_() % std::size(steps)]();
    return !hasFailed_;
  }

 private:
  // Half of the calls commit, a quarter resolve and commit, a quarter cancel. A plain commit may
  // rightly refuse while something floats, so its outcome isn't taken for a failure.
  void Finish() {
    if (OneIn(2)) {
      editor_.CommitEditMode();
    } else if (OneIn(2)) {
      hasFailed_ |= !editor_.AutoResolveAndCommit();
    } else {
      hasFailed_ |= !editor_.CancelEditMode();
    }
  }

  bool OneIn(uint32_t count) { return random_() % count == 0; }
  float Number(int min, int max) {
    // Both ends are included: Number(-3, 3) takes the draw modulo 7, so a draw of 17 gives 3 and
    // then 0. The cast to int comes before min is added, since unsigned arithmetic would wrap
    // below zero.
    return static_cast<float>(min + static_cast<int>(random_() % (max - min + 1)));
  }
  Vector3 AnyPoint() { return {Number(12, 28), Number(12, 28), 0}; }
  TileEntity* AnyBuilding() {  // null when it is put aside
    // The written layout also lists what is put aside, but not a placeholder that isn't bought
    // yet.
    const auto entities = home_.user.World()->WriteLayout().entities;
    if (entities.empty()) return nullptr;
    return home_.At(static_cast<int32_t>(entities[random_() % entities.size()].id));
  }

  void Drag(Vector3 by) {
    mover_.StartMoving({});
    mover_.UpdateMoving(by);
    // One drag in four stays open, so that later steps also run in the middle of a move.
    if (!OneIn(4)) mover_.StopMoving();
  }

  void DragOntoAnother() {
    // Ends a drag that an earlier step left open before the selection is replaced.
    mover_.StopMoving();
    TileEntity* dragged = AnyBuilding();
    const TileEntity* other = AnyBuilding();
    if (!dragged || !other) return;
    editor_.Selection().SetSelections({&dragged, 1});
    // Centers are compared, so buildings of equal size come to lie exactly on each other, as a
    // swap needs. If both picks are the same building, the offset is zero.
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
    // The kind was picked from the inventory itself, so a refusal to place it counts as a failure.
    hasFailed_ |= !editor_.Inventory().PlaceInventoryBuildingOnCanvas(kind, point, OneIn(2));
  }

  void StartPlacement() {
    const auto* kind = home_.data->GetBuildingById(OneIn(2) ? "wall-1" : "mortar-1");
    if (kind) editor_.StartPlacement(*kind, TilePosition::Truncated(AnyPoint()));
  }

  void BuyOrUpgrade() {
    // Refilled first, so that a lack of money doesn't hold up the purchase. If nothing can be
    // built or upgraded, three walls of the crowded base are selected for a later step to use.
    home_.Refill();
    if (editor_.CanBuildMore()) return editor_.BuildMore();
    if (editor_.CanBatchUpgrade()) return editor_.PerformBatchUpgrade();
    home_.Select({10, 11, 12});
  }

  TestHome& home_;
  WorldEditor& editor_;
  BuildingMover& mover_;
  Chance random_;
  // Once set it stays set, so all later steps return false as well.
  bool hasFailed_ = false;
};

}  // namespace vorn
