// The tags of entities ("wall", "flying") as bits, so that a search compares no texts. Each world
// numbers the tags that it meets.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

#include "foundation/collections/small_vector.h"

namespace vorn {

// As long as its highest tag asks for: a game with a few dozen tags gets by with one word.
class TagSet {
 public:
  TagSet() = default;
  explicit TagSet(size_t tag);

  TagSet& operator|=(const TagSet& other);
  bool HasAnyOf(const TagSet& other) const {
    for (size_t i = 0; i < words_.size() && i < other.words_.size(); ++i) {
      if (words_[i] & other.words_[i]) return true;
    }
    return false;
  }

 private:
  SmallVector<uint64_t, 2> words_;
};

class TagTable {
 public:
  TagSet Of(std::string_view tag);
  // The list is remembered by its address: it must be one of the config's, or last as long.
  const TagSet& OfList(std::span<const std::string> tags);

 private:
  std::map<std::string, size_t, std::less<>> numbers_;
  std::unordered_map<const std::string*, TagSet> lists_;
};

}  // namespace vorn
