/*
 * Lays out a list of items as rows of the pooled table on the same object. PopulateRows hands the
 * table a fill for its entries, first the leading cells and then the rows, and FillRow puts the
 * items' cells into a row when the table asks for it. Rows come back from the pool with their old
 * children, so each fill sets up all the cells again.
 */
#include "ui/tables/generic_selector_grid.h"

#include "engine/templates/settings.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/ui_utils.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

// A row, whose children are its slots.
class GenericSelectorGridSection : public Grid {};
REGISTER_COMPONENT(GenericSelectorGridSection);

void GenericSelectorGrid::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("item", item_);
  settings.Add("columns", columns_);
}

void GenericSelectorGrid::OnRead(Reading& /*reading*/) {
  if (!Object().Get<QVPooledUITable>()) throw Mistake("a selector grid needs a table");
  if (columns_ < 1) throw Mistake("a selector grid needs at least one column");
}

void GenericSelectorGrid::PopulateRows(int32_t count, ForItem fill, ForItem onSelected) {
  if (!item_) throw Mistake(Object().Path() + " doesn't say what its \"item\" is");
  const int32_t leadingCount = static_cast<int32_t>(leadingCells.size());
  // Rounds up: 11 items in 5 columns make 3 rows, and no items make none.
  const int32_t rows = (count + columns_ - 1) / columns_;
  // The fill owns a copy of the leading cells, so a later change to them counts from the next
  // PopulateRows on.
  Rows().Populate(leadingCount + rows, [=, this, leading = leadingCells](CellSlot& slot) {
    if (slot.Index() < leadingCount) return leading[slot.Index()](slot);
    FillRow(slot, (slot.Index() - leadingCount) * columns_, fill, onSelected);
  });
  count_ = count;
  leadingCount_ = leadingCount;
}

// A row keeps its items' cells, in the pool too.
void GenericSelectorGrid::FillRow(CellSlot& slot, int32_t first, const ForItem& fill,
                                  const ForItem& onSelected) {
  auto& section = slot.Take<GenericSelectorGridSection>();
  section.SetColumns(columns_);
  SceneObject& row = section.Object();
  for (int32_t column = 0; column < columns_; ++column) {
    const int32_t index = first + column;
    if (column == std::ssize(row.Children())) {
      // Of 11 items in 5 columns, the last row starts at 10 and stops here at column 1. If the row
      // already has a child there from an earlier use, that is switched off below instead.
      if (index >= count_) return;
      UIUtils::AddChild(row, *item_);
    }
    SceneObject& cell = *row.Children()[column];
    cell.SetActive(index < count_);
    if (index >= count_) continue;
    if (auto* button = cell.Get<ButtonSymbol>()) {
      // Set on each fill, because a reused cell may now stand for another index.
      button->ResetOnClick(cell, [=, &cell] {
        if (onSelected) onSelected(cell, index);
      });
    }
    fill(cell, index);
  }
}

std::vector<SceneObject*> GenericSelectorGrid::ItemObjects() const {
  std::vector<SceneObject*> objects;
  for (const auto* section : Rows().Cells<GenericSelectorGridSection>()) {
    for (const auto& cell : section->Object().Children()) {
      // Inactive children are left over from a fuller row and stand for no item.
      if (cell->IsActive()) objects.push_back(cell.get());
    }
  }
  return objects;
}

void GenericSelectorGrid::ScrollToItem(int32_t index, float strength) {
  if (index < 0 || index >= count_) return;
  // With 2 leading cells and 5 columns, item 12 is in entry 2 + 12 / 5 = 4.
  Rows().ScrollToIndex(leadingCount_ + index / columns_, strength);
}

REGISTER_COMPONENT(GenericSelectorGrid);

}  // namespace vorn
