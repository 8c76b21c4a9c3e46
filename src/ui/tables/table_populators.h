// What feeds a QVPooledUITable: a list, and the way from one of its entries to a cell.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

#include "engine/templates/object_template.h"
#include "ui/tables/cell_types.h"

namespace vorn {

class QVPooledUITable;

// The place of one entry. A fill that takes this, and not a cell, chooses the template itself; if
// it takes none, the entry has no cell and no room.
class CellSlot {
 public:
  int32_t Index() const { return index_; }  // of the entry in its list

  // A cell of that template, or of the table's own. It may have shown another entry before, so
  // set all that any entry sets.
  template <class Cell = SceneObject>
  Cell& Take(const ObjectTemplate& from) {
    return AsCell<Cell>(TakeObject(&from));
  }
  template <class Cell = SceneObject>
  Cell& Take() {
    return AsCell<Cell>(TakeObject(nullptr));
  }

  // What `fill` wants as its first argument.
  template <class Fill>
  CellOf<Fill>& TakeFor(const ObjectTemplate* from = nullptr) {
    if constexpr (std::same_as<CellOf<Fill>, CellSlot>) {
      return *this;
    } else {
      return AsCell<CellOf<Fill>>(TakeObject(from));
    }
  }

  CellSlot(const CellSlot&) = delete;

 private:
  friend QVPooledUITable;
  CellSlot(QVPooledUITable& table, size_t place, int32_t index)
      : table_(table), place_(place), index_(index) {}
  SceneObject& TakeObject(const ObjectTemplate* from);

  QVPooledUITable& table_;
  size_t place_;  // among the table's present cells
  int32_t index_;
  bool taken_ = false;
};

class QVTablePopulatorInterface {
 public:
  virtual ~QVTablePopulatorInterface() = default;
  virtual int32_t Count() const = 0;
  virtual void PopulateCell(CellSlot& slot) = 0;

 protected:
  // For a list that changes. Once the table has been filled anew, these tell nobody.
  enum class Side { kBeginning, kEnd };
  void Insert(Side side, const std::function<void()>& change);
  void Change(const std::function<void()>& change);

 private:
  friend QVPooledUITable;
  Handle<QVPooledUITable> table_;
};

// A list that may change while it is shown. The table and the screen share it.
template <class Item>
class QVTableScalablePopulator : public QVTablePopulatorInterface {
 public:
  using Handler = std::function<void(CellSlot&, const Item&)>;
  QVTableScalablePopulator(std::vector<Item> items, Handler handler)
      : items_(Moved(items)), handler_(std::move(handler)) {}

  const std::deque<Item>& Items() const { return items_; }

  // With all three, what the player is looking at stays where it is.
  void Append(Item item) {
    Insert(Side::kEnd, [&] { items_.push_back(std::move(item)); });
  }
  void InsertAtBeginning(Item item) {
    Insert(Side::kBeginning, [&] { items_.push_front(std::move(item)); });
  }
  void Replace(std::vector<Item> items) {  // and the present cells are filled again
    Change([&] { items_ = Moved(items); });
  }

 private:
  static std::deque<Item> Moved(std::vector<Item>& items) {
    return {std::make_move_iterator(items.begin()), std::make_move_iterator(items.end())};
  }
  int32_t Count() const override { return static_cast<int32_t>(items_.size()); }
  void PopulateCell(CellSlot& slot) override { handler_(slot, items_[slot.Index()]); }

  std::deque<Item> items_;  // a fill may append while it holds one
  Handler handler_;
};

// Sections that each have a header and then their rows, which may be none.
class QVTableSectionsPopulator : public QVTablePopulatorInterface {
 public:
  using SectionHandler = std::function<void(CellSlot&, int32_t section)>;
  using RowHandler = std::function<void(CellSlot&, int32_t section, int32_t row)>;
  QVTableSectionsPopulator(const std::vector<int32_t>& rowCounts, SectionHandler sectionHandler,
                           RowHandler rowHandler);

 private:
  int32_t Count() const override { return starts_.back(); }
  void PopulateCell(CellSlot& slot) override;

  std::vector<int32_t> starts_{0};  // the index of each header, and the end
  SectionHandler sectionHandler_;
  RowHandler rowHandler_;
};

}  // namespace vorn
