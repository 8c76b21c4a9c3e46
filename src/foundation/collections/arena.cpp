/*
 * Runs the recorded destructors and adds a block when the current one is full.
 */
#include "foundation/collections/arena.h"

#include <algorithm>
#include <stdexcept>

namespace vorn {

// The Ending records lie in the blocks, which are freed only after this body, with blocks_.
Arena::~Arena() {
  for (const Ending* ending = last_; ending; ending = ending->previous) {
    ending->destroy(ending->object);
  }
}

void Arena::AddBlock(size_t atLeast) {
  const size_t size = std::max(atLeast, kBlockSize);
  if (bytesReserved_ + size > limit_) throw std::length_error("The memory limit was reached.");
  next_ = blocks_.emplace_back(std::make_unique_for_overwrite<std::byte[]>(size)).get();
  left_ = size;
  bytesReserved_ += size;
}

}  // namespace vorn
