// What the generated sources fill their tables with.
#pragma once

#include <new>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "records/box.h"
#include "records/id_index.h"
#include "records/record_type.h"

namespace veskel {

template <class T>
void Construct(void* place) {
  new (place) T;
}

template <class T>
void Destruct(void* record) {
  static_cast<T*>(record)->~T();
}

template <class T>
const RecordType& KindOfRecord(const void* record) {
  return static_cast<const T*>(record)->Type();
}

// Moves a database into the place of another with a fraction of the code that assigning every list
// would take.
template <class T>
T& Replace(T& to, T& from) noexcept {
  if (&to == &from) return to;
  to.~T();
  return *new (&to) T(std::move(from));
}

// The look-ups of a database's tables.
template <class T, class List>
const T* FindById(const IdIndex& index, const List& table, std::string_view id) {
  index.CheckBuilt(table.size());
  return static_cast<const T*>(index.Find(id));
}

// One element for each id, null where there is no such record.
template <class T, class List>
std::vector<const T*> FindByIds(const IdIndex& index, const List& table,
                                std::span<const std::string> ids) {
  index.CheckBuilt(table.size());
  std::vector<const T*> records;
  index.FindAll(ids, &records);
  return records;
}

}  // namespace veskel
