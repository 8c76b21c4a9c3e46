// The open nodes of a search as a binary heap, the cheapest on top. How it breaks ties decides
// between paths of equal cost, and so is part of every recorded battle. So is one oddity: a node
// that Pop moves to the top and leaves there keeps its old index, and an Update of it then sifts
// whatever lies in that slot, even past the end. A node can thus end up in two slots, or in none.
#pragma once

#include <bit>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>

namespace vorn {

using PathNodeId = uint16_t;

class PathNodeHeap {
 public:
  explicit PathNodeHeap(size_t nodeCount)
      : slots_(std::make_unique_for_overwrite<Slot[]>(nodeCount)),
        keys_(std::make_unique_for_overwrite<Key[]>(nodeCount)),
        indexes_(std::make_unique_for_overwrite<PathNodeId[]>(nodeCount)) {}

  bool Empty() const { return size_ == 0; }
  void Clear() {
    size_ = 0;
    mayHoldTwice_ = false;
  }

  // Each node at most once between two clearings.
  void Insert(PathNodeId node, float cost) {
    const Slot slot{keys_[node] = ToKey(cost), node};
    Place(slot, MakeRoomAbove(size_++, slot.key));
  }

  // For a lower cost.
  void Update(PathNodeId node, float cost) {
    const Slot slot{keys_[node] = ToKey(cost), node};
    const size_t index = indexes_[node];
    if (index >= size_) mayHoldTwice_ = true;
    if (mayHoldTwice_ || slots_[index].node != node) [[unlikely]] {
      SiftByOldIndex(node);
    } else {
      Place(slot, MakeRoomAbove(index, slot.key));
    }
  }

  PathNodeId Pop() {
    const auto top = static_cast<PathNodeId>(slots_[0].node);
    const Slot last = slots_[--size_];
    slots_[0] = last;
    HeapifyDown(last, 0);
    return top;
  }

 private:
  // A whole number in the order of the costs, which compares faster than they do. NaN comes last.
  using Key = uint32_t;
  static Key ToKey(float cost) {
    constexpr Key kZero = 0x80000000;
    if (std::isnan(cost)) return std::numeric_limits<Key>::max();
    const Key magnitude = std::bit_cast<Key>(cost) & ~kZero;
    return cost < 0 ? kZero - magnitude : kZero + magnitude;
  }

  struct Slot {
    Key key;  // a copy of the node's, to save each comparison a look-up
    uint32_t node;
  };

  void Place(Slot slot, size_t index) {
    slots_[index] = slot;
    indexes_[slot.node] = static_cast<PathNodeId>(index);
  }

  // Moves the dearer ancestors of that slot one down, and gives the slot that is free then.
  size_t MakeRoomAbove(size_t index, Key key) {
    while (index > 0) {
      const size_t parent = (index - 1) / 2;
      if (key >= slots_[parent].key) break;
      Place(slots_[parent], index);
      index = parent;
    }
    return index;
  }

  void HeapifyDown(const Slot slot, const size_t start) {
    size_t index = start;
    for (size_t child = 2 * index + 1; child < size_; child = 2 * index + 1) {
      // Added rather than branched on: which child is cheaper cannot be predicted.
      if (child + 1 < size_) child += slots_[child + 1].key < slots_[child].key;
      if (slots_[child].key >= slot.key) break;
      Place(slots_[child], index);
      index = child;
    }
    if (index != start) Place(slot, index);
  }

  void SiftByOldIndex(PathNodeId node);

  std::unique_ptr<Slot[]> slots_;          // never cleared
  std::unique_ptr<Key[]> keys_;            // by node
  std::unique_ptr<PathNodeId[]> indexes_;  // by node: its slot, as last noted
  size_t size_ = 0;
  bool mayHoldTwice_ = false;
};

}  // namespace vorn
