// Which entities one search over the tiles has met, kept as a stamp on each rather than as a set. A
// search that starts inside another puts the outer one's stamps back when it ends.
#pragma once

#include <cstdint>

#include "foundation/collections/small_vector.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

class EntityVisits {
 public:
  // What the searches of one world share.
  struct Counter {
    uint64_t started = 0;
    int32_t running = 0;
  };

  explicit EntityVisits(Counter& counter)
      : counter_(counter), stamp_(++counter.started), nested_(counter.running++ > 0) {}
  EntityVisits(const EntityVisits&) = delete;
  EntityVisits& operator=(const EntityVisits&) = delete;
  ~EntityVisits() {
    for (const Overwritten& old : overwritten_) old.position->lastVisit_ = old.stamp;
    --counter_.running;
  }

  // True the first time for each entity.
  bool Meet(EntityPosition& position) {
    if (position.lastVisit_ == stamp_) return false;
    if (nested_) overwritten_.push_back({&position, position.lastVisit_});
    position.lastVisit_ = stamp_;
    return true;
  }

 private:
  struct Overwritten {
    EntityPosition* position;
    uint64_t stamp;
  };

  Counter& counter_;
  const uint64_t stamp_;
  const bool nested_;
  SmallVector<Overwritten, 32> overwritten_;
};

}  // namespace vorn
