// A scrolling list of any length, of which only the cells in and near the view exist. Those that
// leave it wait in a pool and are filled again for the entries that come.
//
//   <use id="offers" template="ui/parts/table" cell="ui/shop/offer_cell" empty="shop-sold-out"/>
//   offers_->Populate(offers, [](OfferCell& cell, const Offer& offer) { cell.Show(offer); });
//
// The table owns the list and the fill, and calls that in later frames: capture no local by
// reference. A fill may append to the list, but not otherwise change it or fill the table anew.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "ui/tables/qv_ui_grid_base.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class QVPooledUITable : public QVUIGridBase {
 public:
  Handle<const ObjectTemplate> header;  // of a section
  bool keepInvisible = false;           // a cell, once made, stays with its entry
  bool generateAllCellsFromStart = false;

  // ---- Each of these shows its list from the beginning; the cells come in the late frame ----
  // `fill(cell, item)`, where the cell is a component, a SceneObject or a CellSlot; see CellOf.
  // Keep the result to change the list later.
  template <class Item, class Fill>
  std::shared_ptr<QVTableScalablePopulator<Item>> Populate(std::vector<Item> items, Fill fill) {
    auto populator = std::make_shared<QVTableScalablePopulator<Item>>(
        std::move(items), [fill = std::move(fill)](CellSlot& slot, const Item& item) {
          std::invoke(fill, slot.TakeFor<Fill>(), item);
        });
    SetPopulator(populator);
    return populator;
  }

  // `fillHeader(header, section)`, and `fillRow(cell, item)` or `fillRow(cell, item, section,
  // row)`.
  template <class Item, class FillHeader, class FillRow>
  void PopulateSections(std::vector<std::vector<Item>> sections, FillHeader fillHeader,
                        FillRow fillRow);

  // For entries that the screen keeps itself.
  void Populate(int32_t count, std::function<void(CellSlot&)> fill);

  void RemoveAll() override;  // and it forgets the list

  // ---- The present cells ----
  int32_t NumberOfCells() const override { return populator_ ? populator_->Count() : 0; }
  void UpdateCells();  // makes those that are due now; every late frame does
  void Refresh();      // the same, after all have been filled again where they are
  void PrePopulateCells(int32_t count);  // makes the first so many ahead of their time
  Event<> visibleCellsChanged;           // after the change; see Cells()

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  friend CellSlot;
  friend QVTablePopulatorInterface;

  struct PresentCell {
    int32_t position;
    Handle<SceneObject> object;
    Handle<const ObjectTemplate> from;
  };

  void OnLateFrame() override { UpdateCells(); }
  std::vector<SceneObject*> CellObjects() const override;
  void ScrollToCell(int32_t position, float point, float strength) override;

  const ObjectTemplate& HeaderTemplate() const;
  void SetPopulator(std::shared_ptr<QVTablePopulatorInterface> populator);
  void ChangeCells(const std::function<void()>& work);
  void ExpectIdle() const;
  void ShiftPositions();
  void RestartAt(int32_t position);

  void Cover();
  void JumpIfFar();
  bool GrowInto(Span region);
  void GrowAtEnd();
  void GrowAtBeginning();
  void DropOutside(Span region);
  void DropBeyondList();
  bool KeepsAllCells() const { return keepInvisible || generateAllCellsFromStart; }

  Span RegionAt(float scrolled) const;
  float StepOf(const PresentCell& present) const;
  float EndCursor() const;
  void SetStart(float start);
  void EstimateBounds();

  bool FillCell(size_t place, int32_t position);
  SceneObject& TakeCell(size_t place, const ObjectTemplate& from);
  SceneObject& PooledInstance(const ObjectTemplate& from);
  void Release(PresentCell& present);

  float customPopulateRegionBounding_ = 0;  // [units] beyond the view, both ends together
  bool canPool_ = true;

  std::shared_ptr<QVTablePopulatorInterface> populator_;
  // The positions from `first_` to before `end_` have been filled; some may have taken no cell.
  std::deque<PresentCell> cells_;
  int32_t first_ = 0, end_ = 0;
  float start_ = 0;        // [units] along the list, of the first present cell
  float averageStep_ = 1;  // [units] from one entry to the next, for those that aren't present
  bool tweening_ = false;
  bool changing_ = false, cellsChanged_ = false;

  std::map<Handle<const ObjectTemplate>, std::deque<Handle<SceneObject>>> pools_;
  Handle<SceneObject> idle_;  // inactive, and the parent of all that is in a pool
};

template <class Item, class FillHeader, class FillRow>
void QVPooledUITable::PopulateSections(std::vector<std::vector<Item>> sections,
                                       FillHeader fillHeader, FillRow fillRow) {
  std::vector<int32_t> rowCounts;
  for (const auto& rows : sections) rowCounts.push_back(static_cast<int32_t>(rows.size()));
  auto onHeader = [this, fill = std::move(fillHeader)](CellSlot& slot, int32_t section) {
    constexpr bool kChooses = std::same_as<CellOf<FillHeader>, CellSlot>;
    std::invoke(fill, slot.TakeFor<FillHeader>(kChooses ? nullptr : &HeaderTemplate()), section);
  };
  auto onRow = [all = std::move(sections), fill = std::move(fillRow)](
                   CellSlot& slot, int32_t section, int32_t row) {
    if constexpr (std::invocable<const FillRow&, CellOf<FillRow>&, const Item&>) {
      std::invoke(fill, slot.TakeFor<FillRow>(), all[section][row]);
    } else {
      std::invoke(fill, slot.TakeFor<FillRow>(), all[section][row], section, row);
    }
  };
  SetPopulator(
      std::make_shared<QVTableSectionsPopulator>(rowCounts, std::move(onHeader), std::move(onRow)));
}

}  // namespace vorn
