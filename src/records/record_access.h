// How the routines that know a record only by its type reach into it. For this folder only.
#pragma once

#include <cstddef>
#include <cstring>
#include <string>
#include <vector>

#include "records/record_type.h"

namespace veskel {

template <class T>
const T& At(const char* record, uint32_t offset) {
  return *reinterpret_cast<const T*>(record + offset);
}
template <class T>
T& At(char* record, uint32_t offset) {
  return *reinterpret_cast<T*>(record + offset);
}

inline const RecordType& FamilyOf(const RecordType& type) {
  return type.base ? *type.base : type;
}

// What a record is that was found where the schema says `type`.
inline const RecordType& KindOf(const RecordType& type, const void* record) {
  return type.IsFamily() ? type.kindOf(record) : type;
}

// What a Box holds.
inline void* BoxedRecord(const char* box) {
  void* record;
  std::memcpy(&record, box, sizeof record);
  return record;
}

inline void FillBox(const RecordType& type, char* box, void* record) {
  if (void* old = BoxedRecord(box)) DestroyRecord(type, old);
  std::memcpy(box, &record, sizeof record);
}

// A std::vector whose elements only their record type knows: records, or for a family of kinds the
// boxes that hold them. The vectors of all usual libraries consist of these three pointers; the
// tests of this folder would show one where they don't. For the same reason a list of enums can be
// taken for one of uint32_t, and one of pointers to records for one of const void*.
struct List {
  char* begin;
  char* end;
  char* limit;

  bool IsEmpty() const { return begin == end; }
  size_t Size(size_t stride) const { return static_cast<size_t>(end - begin) / stride; }
};
static_assert(sizeof(List) == sizeof(std::vector<std::string>));

inline List ViewList(const char* vector) {
  List list;
  std::memcpy(&list, vector, sizeof list);
  return list;
}

inline size_t StrideOf(const RecordType& type) {
  return type.IsFamily() ? sizeof(void*) : type.size;
}

template <class Number>
bool IsDefaultNumber(const Field& field, const char* value) {
  Number byDefault;
  std::memcpy(&byDefault, &field.defaultBits, sizeof byDefault);
  return At<Number>(value, 0) == byDefault;
}

// Of a field that is no list.
inline bool IsDefault(const Field& field, const char* value) {
  switch (field.form) {
    case Form::Int32:
    case Form::SInt32:
    case Form::UInt32:
    case Form::Enum:
      return IsDefaultNumber<uint32_t>(field, value);
    case Form::Int64:
    case Form::SInt64:
    case Form::UInt64:
      return IsDefaultNumber<uint64_t>(field, value);
    case Form::Bool:
      return IsDefaultNumber<bool>(field, value);
    case Form::Float:
      return IsDefaultNumber<float>(field, value);
    case Form::Double:
      return IsDefaultNumber<double>(field, value);
    case Form::String:
    case Form::Bytes:
      return At<std::string>(value, 0) == field.defaultText;
    case Form::Record:
      return BoxedRecord(value) == nullptr;
    case Form::Base:
      break;  // it is no value of its own
  }
  return false;
}

// The size of a number, flag or enum.
inline size_t PlainSize(Form form) {
  switch (form) {
    case Form::Bool:
      return 1;
    case Form::Int64:
    case Form::SInt64:
    case Form::UInt64:
    case Form::Double:
      return 8;
    default:
      return 4;
  }
}

// The size of a list's elements.
inline size_t StrideOf(const Field& field) {
  if (field.form == Form::Record) return StrideOf(*field.record);
  return field.form == Form::String ? sizeof(std::string) : PlainSize(field.form);
}

// Empties the list and makes room for `count` elements, which AddElement then makes.
void ResetList(const RecordType& type, char* vector, size_t count);

// A new element at the end, which has to fit in: a record with its defaults, or an empty box.
inline char* AddElement(const RecordType& type, char* vector) {
  char*& end = At<List>(vector, 0).end;
  char* const element = end;
  if (type.IsFamily()) {
    std::memset(element, 0, sizeof(void*));
  } else {
    type.construct(element);
  }
  end = element + StrideOf(type);
  return element;
}

void RemoveLastElement(const RecordType& type, char* vector);

}  // namespace veskel
