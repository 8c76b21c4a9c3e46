// The tags of entities ("wall", "flying") as bits, so that a search compares no texts. Each world
// numbers the tags that it meets.
#pragma once

#include <bitset>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

namespace vorn {

using TagSet = std::bitset<256>;

class TagTable {
 public:
  // Throws std::length_error when a world meets more tags than a set holds.
  TagSet Of(std::string_view tag);
  // The list is remembered by its address: it must be one of the config's, or last as long.
  const TagSet& OfList(std::span<const std::string> tags);

 private:
  std::map<std::string, size_t, std::less<>> bits_;
  std::unordered_map<const std::string*, TagSet> lists_;
};

}  // namespace vorn
