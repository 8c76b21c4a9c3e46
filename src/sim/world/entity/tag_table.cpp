#include "sim/world/entity/tag_table.h"

#include <stdexcept>

namespace vorn {

TagSet TagTable::Of(std::string_view tag) {
  auto known = bits_.find(tag);
  if (known == bits_.end()) {
    if (bits_.size() == TagSet().size()) throw std::length_error("Too many tags in one world.");
    known = bits_.emplace(tag, bits_.size()).first;
  }
  return TagSet().set(known->second);
}

const TagSet& TagTable::OfList(std::span<const std::string> tags) {
  static constexpr TagSet kNone;
  if (tags.empty()) return kNone;
  const auto [list, isNew] = lists_.try_emplace(tags.data());
  if (isNew) {
    for (const std::string& tag : tags) list->second |= Of(tag);
  }
  return list->second;
}

}  // namespace vorn
