// What the config lacks just now stays the player's. Of a stored list this keeps the records that
// can't be used: they name something that is missing, switched off or newer than the game. They are
// written back as they came, each in its place.
//
//   kept_.Read(to.levels, [&](const auto& record) { return Use(record); });  // false: it can't be
//   ...
//   to.levels = WhatIsUsed();
//   kept_.AddTo(to.levels);
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace vorn {

template <class Record>
class KeptRecords {
 public:
  template <class Use>
  void Read(const std::vector<Record>& stored, Use use) {
    kept_.clear();
    for (size_t i = 0; i < stored.size(); ++i) {
      if (!use(stored[i])) kept_.push_back({i, stored[i]});
    }
  }

  // Up to `limit` records in all: then something new has taken the place of the rest.
  void AddTo(std::vector<Record>& written, size_t limit = SIZE_MAX) const {
    for (const auto& [place, record] : kept_) {
      if (written.size() >= limit) return;
      written.insert(written.begin() + std::min(place, written.size()), record);
    }
  }

 private:
  struct Kept {
    size_t place;
    Record record;
  };
  std::vector<Kept> kept_;
};

}  // namespace vorn
