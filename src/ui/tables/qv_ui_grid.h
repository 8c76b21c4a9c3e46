// A short list whose cells are all made at once, and live until the next fill. It goes on any box,
// or comes with a scroll view as ui/parts/grid:
//
//   <row id="loot"><QVUIGrid cell="ui/battle/hud/loot_cell"/></row>
//   loot_->Populate(rewards, [](LootCell& cell, const Reward& reward) { cell.Show(reward); });
#pragma once

#include <functional>
#include <ranges>
#include <vector>

#include "ui/tables/qv_ui_grid_base.h"

namespace vorn {

class QVUIGrid : public QVUIGridBase {
 public:
  // `fill(cell, item)` has run for every item when this returns; see CellOf.
  template <class Fill>
  void Populate(std::ranges::input_range auto&& items, Fill fill) {
    RemoveAll();
    for (auto&& item : items) std::invoke(fill, Add<CellOf<Fill>>(), item);
    ShowEmptyNote(cells_.empty());
  }

  // One more, after the others.
  template <class Cell = SceneObject>
  Cell& Add() {
    return Add<Cell>(CellTemplate());
  }
  template <class Cell = SceneObject>
  Cell& Add(const ObjectTemplate& from) {
    return AsCell<Cell>(AddCell(from));
  }

  int32_t NumberOfCells() const override { return static_cast<int32_t>(cells_.size()); }
  void RemoveAll() override;  // it stays scrolled, as far as the next cells reach

 private:
  void OnLateFrame() override;
  SceneObject& AddCell(const ObjectTemplate& from);
  std::vector<SceneObject*> CellObjects() const override;
  void ScrollToCell(int32_t position, float point, float strength) override;

  std::vector<Handle<SceneObject>> cells_;  // by index
  bool changed_ = false;
};

}  // namespace vorn
