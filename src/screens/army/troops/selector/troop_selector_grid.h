// The troops of the selector, in sections that are cut into the rows of a table. It knows nothing
// of what a cell shows; scripts point at the cells by their keys, "troopgrid0" and so on.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"
#include "model/army/troops/troop_roster.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class Label;
class QVPooledUITable;
class TroopSelectorGridItem;

// The row's places, which are its children. Each keeps its cell for as long as that fits.
class TroopSelectorGridSection : public Component {
 public:
  int32_t MaxSlotCount() const;
  TroopSelectorGridItem& GetItem(const ObjectTemplate& from, int32_t slot);
  void ClearItem(int32_t slot);

 private:
  struct Slot {
    Handle<const ObjectTemplate> from;
    Handle<SceneObject> item;
  };
  std::vector<Slot> slots_;
};

// The heading of a section.
class TroopSelectorGridHeader : public Component {
 public:
  void ShowOwned(int32_t troopCount, int32_t maxTroopCount);
  void ShowMissing(bool isOwnSide);

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> ownedPanel_, missingPanel_;
  Handle<Label> counterLabel_, missingWhyLabel_;
};

struct TroopGridSections {
  TroopList owned, missing;
  const config::MavelAsset* front = nullptr;  // the cell for no troop, before the first
  bool isOwnSide = true;                      // the player's
  bool showHeaders = true;
};

class TroopSelectorGrid : public Component {
 public:
  using FillItem = std::function<void(TroopSelectorGridItem&, const config::TroopTemplate*)>;

  void Show(const TroopGridSections& troops, FillItem fill);  // from the beginning
  void Replace(const TroopGridSections& troops);              // where the player is
  void Refresh();                                             // the cells that there are
  void ScrollTo(const config::TroopTemplate& troop, float strength);

  void Declare(Settings& settings) override;

 private:
  struct Row {
    bool isHeader = false;
    bool isOwned = true;
    int32_t first = 0;  // the index of its first troop; of a header, how many there are
    TroopList troops;   // null for the cell before them
  };

  std::vector<Row> CutIntoRows(const TroopGridSections& troops);
  void AddSection(std::vector<Row>& rows, const TroopList& troops, bool isOwned, bool hasFront);
  void FillRow(CellSlot& slot, const Row& row);
  FrameRoutine DelayedPrePool();

  Handle<QVPooledUITable> grid_;

  std::shared_ptr<QVTableScalablePopulator<Row>> rows_;
  int32_t troopCount_ = 0;  // of both sections
  const config::MavelAsset* front_ = nullptr;
  bool isOwnSide_ = true;
  FillItem fill_;
};

}  // namespace vorn
