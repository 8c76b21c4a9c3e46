// Deep copies of records that are known only by their type.
#include <cstring>
#include <string>
#include <vector>

#include "records/record_access.h"

namespace veskel {
namespace {

// Copies a record by walking its type's tables, so that the copy has its own texts, lists and
// nested records. Boxed records go back through CopyRecord, those lying in a list through
// CopyFields. The target has to be newly made, since an empty box or an empty list of records in
// the source leaves it untouched. Resolved references stay shared: both records point at the same
// targets.
template <class T>
void Assign(const char* from, char* to) {
  At<T>(to, 0) = At<T>(from, 0);
}

void CopyBox(const RecordType& type, const char* from, char* to) {
  if (const void* record = BoxedRecord(from)) {
    // The record itself tells its kind; copying by the declared family would lose the kind's own
    // fields. The box then owns the copy.
    FillBox(type, to, CopyRecord(KindOf(type, record), record));
  }
}

void CopyValue(const Field& field, const char* from, char* to) {
  switch (field.form) {
    case Form::String:
    case Form::Bytes:
      return Assign<std::string>(from, to);
    case Form::Record:
      return CopyBox(*field.record, from, to);
    default:
      std::memcpy(to, from, PlainSize(field.form));
  }
}

void CopyList(const Field& field, const char* from, char* to) {
  if (field.form == Form::String) return Assign<std::vector<std::string>>(from, to);
  // Only the width matters here: floats are copied bit for bit as uint32_t, doubles as uint64_t.
  if (field.form != Form::Record) {
    return PlainSize(field.form) == 4 ? Assign<std::vector<uint32_t>>(from, to)
                                      : Assign<std::vector<uint64_t>>(from, to);
  }
  const RecordType& type = *field.record;
  const size_t stride = StrideOf(type);
  const List list = ViewList(from);
  if (list.begin == list.end) return;
  // All room is made first, because AddElement doesn't grow the vector.
  ResetList(type, to, list.Size(stride));
  for (const char* element = list.begin; element != list.end; element += stride) {
    char* const copy = AddElement(type, to);
    // An empty box is copied as an empty element, so the others keep their positions.
    if (type.IsFamily()) {
      CopyBox(type, element, copy);
    } else {
      CopyFields(type, element, copy);
    }
  }
}

void CopyOwnFields(const RecordType& type, const char* from, char* to) {
  for (const Field& field : type.fields) {
    if (field.form == Form::Base) {
      // Base fields lie in the same record and their offsets count from its start, so none is
      // added.
      CopyOwnFields(*field.record, from, to);
    } else if (field.Is(Field::Repeated)) {
      CopyList(field, from + field.offset, to + field.offset);
    } else {
      CopyValue(field, from + field.offset, to + field.offset);
    }
  }
  for (const Reference& reference : type.references) {
    const uint32_t offset = reference.targetOffset;
    if (reference.isList) {
      Assign<std::vector<const void*>>(from + offset, to + offset);
    } else {
      Assign<const void*>(from + offset, to + offset);
    }
  }
}

}  // namespace

void CopyFields(const RecordType& type, const void* from, void* to) {
  CopyOwnFields(type, static_cast<const char*>(from), static_cast<char*>(to));
  if (type.base) CopyOwnFields(*type.base, static_cast<const char*>(from), static_cast<char*>(to));
}

void* CopyRecord(const RecordType& type, const void* record) {
  void* const copy = CreateRecord(type);
  CopyFields(type, record, copy);
  return copy;
}

}  // namespace veskel
