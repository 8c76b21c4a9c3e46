/*
 * Cuts the troops it is given into the rows of a pooled table and fills those rows on demand. Show
 * comes first: it stores the fill callback, hands the rows to the table and keeps the populator
 * that Replace and ScrollTo work on. Each time the table wants a row, FillRow turns it into a
 * heading or into cells, and the callback decides what a cell shows. CutIntoRows also stores the
 * total, the side and the front cell's asset, which FillRow reads later, so these always belong to
 * the latest list.
 */
#include "screens/army/troops/selector/troop_selector_grid.h"

#include <algorithm>
#include <string>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// ---- A row ----

int32_t TroopSelectorGridSection::MaxSlotCount() const {
  // Counts the children of the row object, so AddSection can ask the row's template without having
  // a live row.
  return static_cast<int32_t>(Object().Children().size());
}

TroopSelectorGridItem& TroopSelectorGridSection::GetItem(const ObjectTemplate& from, int32_t slot) {
  slots_.resize(MaxSlotCount());
  Slot& wanted = slots_[slot];
  // A cell made from another template can't be reused, so it is destroyed first. The same template
  // keeps its cell, and the caller merely fills it anew.
  if (wanted.from != &from) ClearItem(slot);
  if (!wanted.item) {
    wanted = {.from = &from, .item = &UIUtils::AddChild(*Object().Children()[slot], from)};
  }
  return AsCell<TroopSelectorGridItem>(*wanted.item);
}

void TroopSelectorGridSection::ClearItem(int32_t slot) {
  slots_.resize(MaxSlotCount());
  // The object goes at once and the slot is emptied with it, so GetItem builds a new cell the next
  // time this place is needed.
  if (slots_[slot].item) slots_[slot].item->DestroyNow();
  slots_[slot] = {};
}

REGISTER_COMPONENT(TroopSelectorGridSection);

// ---- A heading ----

void TroopSelectorGridHeader::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("ownedPanel", ownedPanel_);
  settings.Require("missingPanel", missingPanel_);
  settings.Add("counterLabel", counterLabel_);
  settings.Add("missingWhyLabel", missingWhyLabel_);
}

// Sets both panels, as ShowMissing does, so that nothing stays from an earlier use of the same
// heading.
void TroopSelectorGridHeader::ShowOwned(int32_t troopCount, int32_t maxTroopCount) {
  ownedPanel_->SetActive(true);
  missingPanel_->SetActive(false);
  PopulateUtil::Populate(counterLabel_, Lang::Tran("count-of-max-collected",
                                                   {{"count", std::to_string(troopCount)},
                                                    {"max", std::to_string(maxTroopCount)}},
                                                   "[count]/[max] Collected"));
}

void TroopSelectorGridHeader::ShowMissing(bool isOwnSide) {
  ownedPanel_->SetActive(false);
  missingPanel_->SetActive(true);
  PopulateUtil::Tran(missingWhyLabel_, isOwnSide ? "troops-missing-why" : "troops-missing-rivals");
}

REGISTER_COMPONENT(TroopSelectorGridHeader);

// ---- All of them ----

void TroopSelectorGrid::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("grid", grid_);
}

void TroopSelectorGrid::Show(const TroopGridSections& troops, FillItem fill) {
  // FillRow calls this for each cell, so it has to be in place before the table gets its rows.
  fill_ = std::move(fill);
  grid_->keepInvisible = true;  // a picture is dear to take again
  rows_ = grid_->Populate(CutIntoRows(troops),
                          [this](CellSlot& slot, const Row& row) { FillRow(slot, row); });
  // An earlier Show may still be preloading; its routine is stopped before a new one starts. An
  // inactive grid starts none.
  StopRoutines();
  if (Object().IsActiveInHierarchy()) Start(DelayedPrePool());
}

void TroopSelectorGrid::Replace(const TroopGridSections& troops) {
  rows_->Replace(CutIntoRows(troops));
}

void TroopSelectorGrid::Refresh() {
  grid_->Refresh();
}

std::vector<TroopSelectorGrid::Row> TroopSelectorGrid::CutIntoRows(
    const TroopGridSections& troops) {
  // Taken before the early return, so that an empty list also replaces the old values. With 12
  // owned and 8 missing this is 20, and the heading reads 12/20.
  troopCount_ = static_cast<int32_t>(troops.owned.size() + troops.missing.size());
  isOwnSide_ = troops.isOwnSide;
  front_ = troops.front;
  std::vector<Row> rows;
  if (troopCount_ == 0) return rows;  // the grid says why
  // The owned heading is added even if he owns none of those listed, and then reads 0 of the
  // total. The missing section appears only if it has troops.
  AddSection(rows, troops.owned, /*isOwned=*/true, troops.front);
  if (!troops.missing.empty()) AddSection(rows, troops.missing, /*isOwned=*/false, false);
  if (!troops.showHeaders) std::erase_if(rows, [](const Row& row) { return row.isHeader; });
  return rows;
}

void TroopSelectorGrid::AddSection(std::vector<Row>& rows, const TroopList& troops, bool isOwned,
                                   bool hasFront) {
  const auto count = static_cast<int32_t>(troops.size());
  const int32_t slots = grid_->cell->Root().Get<TroopSelectorGridSection>()->MaxSlotCount();
  // A heading has no troops of its own, so `first` carries the section's count instead of an
  // index.
  rows.push_back({.isHeader = true, .isOwned = isOwned, .first = count});
  for (int32_t index = 0; index < count;) {
    Row row{.isOwned = isOwned, .first = index};
    // The null takes a place but no index. With 4 places and 6 troops, the first row holds null
    // and troops 0 to 2, and the second starts at `first` 3 with troops 3 to 5.
    if (hasFront && index == 0) row.troops.push_back(nullptr);
    while (index < count && std::ssize(row.troops) < slots) row.troops.push_back(troops[index++]);
    rows.push_back(std::move(row));
  }
}

void TroopSelectorGrid::FillRow(CellSlot& slot, const Row& row) {
  if (row.isHeader) {
    auto& header = slot.Take<TroopSelectorGridHeader>(*grid_->header);
    return row.isOwned ? header.ShowOwned(row.first, troopCount_) : header.ShowMissing(isOwnSide_);
  }
  const config::UIConfig& ui = Data().UIConfig();
  auto& section = slot.Take<TroopSelectorGridSection>();
  // Numbers the cells within their section, going on from the rows above; the missing ones start
  // again at 0.
  int32_t index = row.first;
  for (int32_t i = 0; i < section.MaxSlotCount(); ++i) {
    // A short last row must give up cells left from a fuller row that used this slot before.
    if (i >= std::ssize(row.troops)) {
      section.ClearItem(i);
      continue;
    }
    const config::TroopTemplate* troop = row.troops[i];
    const auto* from =
        Service<ResourceLoader>().Load<ObjectTemplate>(troop ? ui.troopGridItem() : front_);
    if (!from) continue;
    TroopSelectorGridItem& item = section.GetItem(*from, i);
    fill_(item, troop);
    if (!troop) continue;
    // The word depends on the troop's level, not on its section. Scripts look for these keys, so
    // changing the words or the numbering breaks them.
    const char* key = troop->level < 1 ? "troopgridlocked" : "troopgrid";
    HighlightsManager::SetHighlightKeyForObject(item.Object(), key + std::to_string(index++));
  }
}

// Matches by upgrade path, so a template of another level finds the same troop. Headings have no
// troops and the front cell is null, so neither can match.
void TroopSelectorGrid::ScrollTo(const config::TroopTemplate& troop, float strength) {
  const auto& rows = rows_->Items();
  const auto found = std::ranges::find_if(rows, [&troop](const Row& row) {
    return std::ranges::any_of(row.troops, [&troop](const config::TroopTemplate* each) {
      return each && each->troopUpgradePath_id == troop.troopUpgradePath_id;
    });
  });
  grid_->ScrollToIndex(static_cast<int32_t>(found - rows.begin()), strength);
}

// The rows that he may scroll to next, a few in each frame.
FrameRoutine TroopSelectorGrid::DelayedPrePool() {
  const int32_t count = Tunables().UI_TroopGridPreloadCount;
  const int32_t steps = std::max(1, Tunables().UI_TroopGridPreloadSteps);
  for (int32_t step = 1; step <= steps; ++step) {
    // Asks for a growing total, not for a share. With a count of 10 and 4 steps the totals are 2,
    // 5, 7 and 10; multiplying before dividing makes the last step reach the full count.
    grid_->PrePopulateCells(count * step / steps);
    co_await NextFrame();
  }
}

REGISTER_COMPONENT(TroopSelectorGrid);

}  // namespace vorn
