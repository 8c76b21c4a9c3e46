// Keeps a few widgets in step with a list, at once; for many there are grids and tables. Both call
// `fill(Cell&, item)` for each item.
#pragma once

#include <cstddef>
#include <ranges>
#include <vector>

#include "engine/templates/object_template.h"
#include "engine/widgets/ui_utils.h"

namespace vorn::ContentFiller {

// Uses the cells that there are, makes more from the template, and destroys those left over.
template <class Cell, std::ranges::range Items, class Fill>
void ContentFill(SceneObject& parent, const ObjectTemplate& cellTemplate,
                 std::vector<Handle<Cell>>& cells, const Items& items, Fill fill) {
  size_t used = 0;
  for (const auto& item : items) {
    if (used == cells.size()) {
      cells.emplace_back(UIUtils::AddChild(parent, cellTemplate).template Get<Cell>());
    }
    fill(*cells[used++], item);
  }
  for (; cells.size() > used; cells.pop_back()) {
    cells.back()->Object().SetActive(false);  // it takes no room while it waits for its end
    cells.back()->Object().Destroy();
  }
}

// For cells that the template has: those left over are hidden, and items left over passed over.
template <class Cell, std::ranges::range Items, class Fill>
void ContentActivate(const std::vector<Handle<Cell>>& cells, const Items& items, Fill fill) {
  auto item = std::ranges::begin(items);
  for (const Handle<Cell>& cell : cells) {
    const bool isNeeded = item != std::ranges::end(items);
    cell->Object().SetActive(isNeeded);
    if (isNeeded) fill(*cell, *item++);
  }
}

}  // namespace vorn::ContentFiller
