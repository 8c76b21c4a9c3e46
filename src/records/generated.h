// What the generated sources fill their tables with.
#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "records/box.h"
#include "records/id_index.h"
#include "records/record_type.h"

namespace veskel {

template <class T>
void* CreateRecord() {
  return new T;
}

template <class T>
const RecordType& KindOfRecord(const void* record) {
  return static_cast<const T*>(record)->Type();
}

template <class T>
void DestroyRecord(void* record) {
  delete static_cast<T*>(record);
}

// T is the element: a record, a box, an enum or a pointer to a config record.
template <class T>
void* FillList(void* vector, size_t count) {
  // Made anew in place: assigning or resizing would instantiate far more code for each of the many
  // hundred types.
  auto* list = static_cast<std::vector<T>*>(vector);
  std::vector<T> fresh(count);
  list->swap(fresh);
  return list->data();
}

// The look-ups of a database's tables.
template <class T, class List>
const T* FindById(const IdIndex& index, const List& table, std::string_view id) {
  if (!index.IsBuilt() && !table.empty()) throw std::logic_error("The config was never linked");
  return static_cast<const T*>(index.Find(id));
}

// One element for each id, null where there is no such record.
template <class T, class List>
std::vector<const T*> FindByIds(const IdIndex& index, const List& table,
                                std::span<const std::string> ids) {
  std::vector<const T*> records;
  records.reserve(ids.size());
  for (const std::string& id : ids) records.push_back(FindById<T>(index, table, id));
  return records;
}

}  // namespace veskel
