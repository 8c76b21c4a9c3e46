/*
 * Maps ids to record pointers in one flat table. A lookup probes from the slot its hash picks up
 * to the id or a free slot. Add never grows the table, so Reset comes first, with a count that
 * covers all ids.
 */
#include "records/id_index.h"

#include <bit>
#include <functional>
#include <stdexcept>

namespace veskel {

void IdIndex::Reset(size_t count) {
  // More than half the slots stay free, 3 records get bit_ceil(7) = 8, so each probe ends.
  slots_.assign(std::bit_ceil(2 * count + 1), Slot{});
}

size_t IdIndex::FindSlot(std::string_view id, size_t hash) const {
  const size_t mask = slots_.size() - 1;
  size_t place = hash & mask;
  while (slots_[place].record && (slots_[place].hash != hash || slots_[place].id != id)) {
    place = (place + 1) & mask;
  }
  return place;
}

void IdIndex::Add(const std::string& id, const void* record) {
  const size_t hash = std::hash<std::string_view>{}(id);
  slots_[FindSlot(id, hash)] = {id, record, hash};
}

const void* IdIndex::Find(std::string_view id) const {
  if (slots_.empty()) return nullptr;
  return slots_[FindSlot(id, std::hash<std::string_view>{}(id))].record;
}

void IdIndex::FindAll(std::span<const std::string> ids, void* vector) const {
  auto& records = *static_cast<std::vector<const void*>*>(vector);
  records.resize(ids.size());
  for (size_t i = 0; i < ids.size(); ++i) records[i] = Find(ids[i]);
}

void IdIndex::CheckBuilt(size_t tableSize) const {
  if (slots_.empty() && tableSize > 0) throw std::logic_error("The config was never linked");
}

}  // namespace veskel
