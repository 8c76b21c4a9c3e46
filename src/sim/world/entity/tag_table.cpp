/*
 * Gives each new tag the next free number and turns tags into bit sets; a config list is resolved
 * on first use and its set reused.
 */
#include "sim/world/entity/tag_table.h"

namespace vorn {

TagSet::TagSet(size_t tag) {
  // Tag 70 becomes one zero word, then bit 6 of the second.
  for (size_t i = 0; i < tag / 64; ++i) words_.push_back(0);
  words_.push_back(uint64_t{1} << tag % 64);
}

TagSet& TagSet::operator|=(const TagSet& other) {
  while (words_.size() < other.words_.size()) words_.push_back(0);
  for (size_t i = 0; i < other.words_.size(); ++i) words_[i] |= other.words_[i];
  return *this;
}

TagSet TagTable::Of(std::string_view tag) {
  auto known = numbers_.find(tag);
  // The map's size is the next number: 0, 1, 2.
  if (known == numbers_.end()) known = numbers_.emplace(tag, numbers_.size()).first;
  return TagSet(known->second);
}

const TagSet& TagTable::OfList(std::span<const std::string> tags) {
  static const TagSet kNone;
  if (tags.empty()) return kNone;
  const auto [list, isNew] = lists_.try_emplace(tags.data());
  if (isNew) {
    for (const std::string& tag : tags) list->second |= Of(tag);
  }
  return list->second;
}

}  // namespace vorn
