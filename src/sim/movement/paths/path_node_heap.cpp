#include "sim/movement/paths/path_node_heap.h"

#include <algorithm>

namespace vorn {

// The node may be in any slots, and those past the end hold keys of long ago: all are renewed
// first.
void PathNodeHeap::SiftByOldIndex(PathNodeId node) {
  const size_t index = indexes_[node];
  for (size_t i = 0; i < std::max(size_, index + 1); ++i) slots_[i].key = keys_[slots_[i].node];

  const Slot slot = slots_[index];
  if (const size_t above = MakeRoomAbove(index, slot.key); above != index) Place(slot, above);
  HeapifyDown(slots_[indexes_[node]], indexes_[node]);
}

}  // namespace vorn
