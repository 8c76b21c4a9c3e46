/*
 * Leads each slot to the fill that suits its entry, and tells the table when its list changes. A
 * populator without a table just makes the change.
 */
#include "ui/tables/table_populators.h"

#include <algorithm>

#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

SceneObject& CellSlot::TakeObject(const ObjectTemplate* from) {
  taken_ = true;
  return table_.TakeCell(place_, from ? *from : table_.CellTemplate());
}

void QVTablePopulatorInterface::Insert(Side side, const std::function<void()>& change) {
  // The table shifts when an entry comes in ahead of the shown ones: at the beginning, or at the
  // end of an inverted list.
  if (table_ && (side == Side::kBeginning) != table_->inverted) table_->ShiftPositions();
  change();
}

void QVTablePopulatorInterface::Change(const std::function<void()>& change) {
  if (table_) table_->ExpectIdle();
  change();
  if (table_) table_->Refresh();
}

QVTableSectionsPopulator::QVTableSectionsPopulator(const std::vector<int32_t>& rowCounts,
                                                   SectionHandler sectionHandler,
                                                   RowHandler rowHandler)
    : sectionHandler_(std::move(sectionHandler)), rowHandler_(std::move(rowHandler)) {
  // Row counts of 2, 0 and 3 give the starts 0, 3, 4, 8.
  for (const int32_t rows : rowCounts) starts_.push_back(starts_.back() + 1 + rows);
}

void QVTableSectionsPopulator::PopulateCell(CellSlot& slot) {
  // With those starts, index 5 finds 8 and steps back to 4, which makes it section 2, row 0.
  const auto header = std::ranges::upper_bound(starts_, slot.Index()) - 1;
  const auto section = static_cast<int32_t>(header - starts_.begin());
  if (slot.Index() == *header) return sectionHandler_(slot, section);
  rowHandler_(slot, section, slot.Index() - *header - 1);
}

}  // namespace vorn
