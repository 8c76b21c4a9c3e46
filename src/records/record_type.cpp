/*
 * Looks up enum names and fields in the schema's tables, and creates and destroys records and list
 * elements whose type is known only at run time. Memory and lifetime are handled apart: construct
 * and destruct work on a place, while operator new and delete supply and free it.
 */
#include "records/record_type.h"

#include <algorithm>
#include <new>

#include "records/record_access.h"

namespace veskel {
namespace {

void DestroyElement(const RecordType& type, char* element) {
  if (!type.IsFamily()) {
    // Elements of a plain type lie in the list's own block, so they are destructed but not freed
    // one by one. A family's element is a box, perhaps empty, whose record has its own memory.
    type.destruct(element);
  } else if (void* record = BoxedRecord(element)) {
    DestroyRecord(type, record);
  }
}

}  // namespace

std::string_view EnumType::NameOf(uint32_t value) const {
  const auto found = std::ranges::find(members, value, &Member::value);
  return found == members.end() ? std::string_view() : found->name;
}

const Field* RecordType::FindField(std::string_view fieldName) const {
  const auto found = std::ranges::find(fields, fieldName, &Field::name);
  return found == fields.end() ? nullptr : &*found;
}

void* CreateRecord(const RecordType& type) {
  void* const record = ::operator new(type.size);
  type.construct(record);
  return record;
}

void DestroyRecord(const RecordType& type, void* record) {
  type.destruct(record);
  ::operator delete(record);
}

void ResetList(const RecordType& type, char* vector, size_t count) {
  const List old = ViewList(vector);
  const size_t stride = StrideOf(type);
  List list{};
  if (count > 0) list.begin = static_cast<char*>(::operator new(count* stride));
  // The list comes out empty with room for count elements: with count 3 and stride 40, limit is
  // begin + 120 while end is begin. A count of 0 leaves all three pointers null.
  list.end = list.begin;
  list.limit = list.begin + count * stride;
  std::memcpy(vector, &list, sizeof list);
  if (!old.begin) return;

  for (char* element = old.begin; element != old.end; element += stride) {
    DestroyElement(type, element);
  }
  ::operator delete(old.begin);
}

void RemoveLastElement(const RecordType& type, char* vector) {
  // A reference into the vector itself, so that moving it shortens the list. The list must not be
  // empty, or end would move before begin.
  char*& end = At<List>(vector, 0).end;
  end -= StrideOf(type);
  DestroyElement(type, end);
}

}  // namespace veskel
