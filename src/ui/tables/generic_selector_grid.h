// Any number of things to choose from, cut into the rows of a QVPooledUITable on the same object.
//
//   <use id="avatars" template="ui/parts/selector_grid" item="ui/player/avatars/cell" columns="5"/>
//
//   avatars_->Populate(avatars, [](AvatarCell& cell, const Avatar& one) { cell.Show(one); },
//                      [this](AvatarCell&, const Avatar& one) { Choose(one); });
//
// An item is tapped by the ButtonSymbol on its root. What the table says of fills holds here too.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

class GenericSelectorGrid : public Component {
 public:
  // What the next fills put before the rows, each a cell of the table: a heading, a hint.
  std::vector<std::function<void(CellSlot&)>> leadingCells;

  template <class Item, class Fill>
  void Populate(
      std::vector<Item> items, Fill fill,
      std::type_identity_t<std::function<void(CellOf<Fill>&, const Item&)>> onSelected = {}) {
    const auto list = std::make_shared<const std::vector<Item>>(std::move(items));
    const auto byIndex = [&list](auto use) {
      return [list, use](SceneObject& cell, int32_t index) {
        std::invoke(use, AsCell<CellOf<Fill>>(cell), (*list)[index]);
      };
    };
    PopulateRows(static_cast<int32_t>(list->size()), byIndex(std::move(fill)),
                 onSelected ? ForItem(byIndex(std::move(onSelected))) : nullptr);
  }

  // The items' cells that exist now.
  template <class Cell>
  std::vector<Cell*> Cells() const {
    std::vector<Cell*> cells;
    for (SceneObject* object : ItemObjects()) cells.push_back(&AsCell<Cell>(*object));
    return cells;
  }
  void Refresh() { Rows().Refresh(); }  // fills them again: after the choice has changed
  void ScrollToItem(int32_t index, float strength = QVUIGridBase::kBrisk);
  QVPooledUITable& Rows() const { return *Object().Get<QVPooledUITable>(); }

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  using ForItem = std::function<void(SceneObject& cell, int32_t index)>;

  void PopulateRows(int32_t count, ForItem fill, ForItem onSelected);
  void FillRow(CellSlot& slot, int32_t first, const ForItem& fill, const ForItem& onSelected);
  std::vector<SceneObject*> ItemObjects() const;

  Handle<const ObjectTemplate> item_;
  int32_t columns_ = 1;
  int32_t count_ = 0, leadingCount_ = 0;
};

}  // namespace vorn
