/*
 * Walks from a record to its fields, nested records and list elements by name, using the field
 * tables of its type. Each step returns a new Member, which holds a type for a record or a field
 * for a value or list, and Find picks its way of searching by that. Nothing is copied, so the
 * record must outlive its Members.
 */
#include "records/member.h"

#include "records/record_access.h"

namespace veskel {

std::optional<Member> Member::Find(std::string_view name) const {
  if (!type_) return FindElement(name);
  const auto own = FindField(*type_, name);
  return own || !type_->base ? own : FindField(*type_->base, name);
}

std::optional<Member> Member::InBox(const RecordType& type, const char* box) {
  const void* record = BoxedRecord(box);
  if (!record) return std::nullopt;
  return Member(KindOf(type, record), record);
}

std::optional<Member> Member::FindField(const RecordType& part, std::string_view name) const {
  for (const Field& field : part.fields) {
    // A base's fields lie in the same record, so the search goes on at the same place.
    if (field.form == Form::Base) {
      if (const auto inherited = FindField(*field.record, name)) return inherited;
    } else if (field.name == name && !field.Is(Field::Secret)) {
      // A nested record is entered at once, so the next Find searches its fields.
      const bool isBox = field.form == Form::Record && !field.Is(Field::Repeated);
      const char* value = place_ + field.offset;
      return isBox ? InBox(*field.record, value) : Member(field, value);
    }
  }
  return std::nullopt;
}

std::optional<Member> Member::FindElement(std::string_view id) const {
  if (field_->form != Form::Record) return std::nullopt;
  const RecordType& type = *field_->record;
  if (type.idOffset == RecordType::kNoId) return std::nullopt;
  const List list = ViewList(place_);
  for (const char* element = list.begin; element != list.end; element += StrideOf(type)) {
    // A family's element is a pointer that InBox follows; an empty box is passed over.
    const auto record = type.IsFamily() ? InBox(type, element) : Member(type, element);
    if (record && At<std::string>(record->place_, type.idOffset) == id) return record;
  }
  return std::nullopt;
}

std::optional<double> Member::AsNumber() const {
  if (!field_ || field_->Is(Field::Repeated)) return std::nullopt;
  switch (field_->form) {
    case Form::Int32:
    case Form::SInt32:
      return At<int32_t>(place_, 0);
    case Form::UInt32:
    case Form::Enum:
      return At<uint32_t>(place_, 0);
    case Form::Int64:
    case Form::SInt64:
      // Beyond 2^53 a double can't hold each integer, so the value may be rounded.
      return At<int64_t>(place_, 0);
    case Form::UInt64:
      return At<uint64_t>(place_, 0);
    case Form::Bool:
      return At<bool>(place_, 0);
    case Form::Float:
      return At<float>(place_, 0);
    case Form::Double:
      return At<double>(place_, 0);
    default:
      return std::nullopt;
  }
}

}  // namespace veskel
