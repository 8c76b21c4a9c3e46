// A random pick among items with weights: an item comes up as often as its weight is part of the
// sum of all.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <utility>
#include <vector>

namespace vorn {

template <class T>
class DropTable {
 public:
  // `weight(item)` is a whole number; one below 0 counts as 0.
  template <class Items, class Weight>
  DropTable(const Items& items, Weight weight) {
    int64_t sum = 0;
    for (const T& item : items) {
      sum = std::min<int64_t>(sum + std::max<int64_t>(weight(item), 0), INT32_MAX);
      entries_.push_back({item, static_cast<int32_t>(sum)});
    }
  }

  // `draw(0, n)` gives a whole number from 0 to n - 1, all equally likely. The result is nullptr if
  // there are no items, and the last one, without a draw, if all weights are 0.
  template <class Draw>
  const T* Evaluate(Draw draw) const {
    if (entries_.empty()) return nullptr;
    const int32_t total = entries_.back().weightSoFar;
    if (total == 0) return &entries_.back().item;
    const int32_t drawn = draw(0, total);
    const auto picked = std::upper_bound(
        entries_.begin(), entries_.end(), drawn,
        [](int32_t number, const Entry& entry) { return number < entry.weightSoFar; });
    return &picked->item;
  }

 private:
  struct Entry {
    T item;
    int32_t weightSoFar;  // of this item and all before it
  };

  std::vector<Entry> entries_;
};

template <class Items, class Weight>
DropTable(const Items& items, Weight weight)
    -> DropTable<std::decay_t<decltype(*std::begin(items))>>;

}  // namespace vorn
