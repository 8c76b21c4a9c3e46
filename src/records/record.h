// What can be done with any record: bytes, JSON text, deep comparison, links to the config.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "records/box.h"
#include "records/record_type.h"
#include "records/veskel_root.h"

namespace veskel {

std::string WriteRecord(const RecordType& type, const void* record);

// Reads one record from the whole of `bytes`. Throws WireError. `truncated`, when given, tells that
// the data ended inside an unknown text: then the fields before it were read, and whoever needs
// them all refuses the record.
void ReadRecord(const RecordType& type, void* record, std::string_view bytes,
                bool* truncated = nullptr);

// Reads what can be read: a nested record that is damaged is left out, and of a database all. Gives
// where those stood, each as "responses.respSync.". Throws WireError for any other damage. A record
// that would lose very many is left out as a whole, unless it `isNeeded`.
std::set<std::string> ReadRecordInPart(const RecordType& type, void* record, std::string_view bytes,
                                       bool (*isNeeded)(std::string_view place));

// Which kind of the family the bytes hold.
const RecordType& ChooseKind(const RecordType& family, std::string_view bytes);

// Resolves every reference of the record and of what it holds; for a database also builds its
// indexes first. Throws NoTableError when the root lacks a database that a reference needs.
void LinkRecord(const RecordType& type, void* record, const VeskelRoot& root);

// JSON text in which equal records are equal: fields at their default and secrets are left out, and
// a record of a family names its kind in "_type".
std::string RecordToJson(const RecordType& type, const void* record);

template <class T>
std::string ToBytes(const T& record) {
  return WriteRecord(TypeOf(record), &record);
}

template <class T>
T FromBytes(std::string_view bytes, bool* truncated = nullptr) {
  T record;
  ReadRecord(T::kType, &record, bytes, truncated);
  return record;
}

template <class T>
void Link(T& record, const VeskelRoot& root) {
  LinkRecord(TypeOf(record), &record, root);
}

// Points a reference at a record, or at none: both the id that is written and what x() gives.
template <class T>
void SetReference(std::string& id, const T*& target, const T* record) {
  id = record ? record->id : std::string();
  target = record;
}

template <class T>
std::string ToJson(const T& record) {
  return RecordToJson(TypeOf(record), &record);
}

template <class T>
bool Equal(const T& a, const T& b) {
  return &TypeOf(a) == &TypeOf(b) && ToBytes(a) == ToBytes(b);
}

}  // namespace veskel
