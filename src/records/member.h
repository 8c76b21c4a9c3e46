// A record or one of its fields, reached by the names that the schema gives them. A view.
#pragma once

#include <optional>
#include <string_view>

#include "records/record_type.h"

namespace veskel {

class Member {
 public:
  template <class T>
  static Member Of(const T& record) {
    return Member(TypeOf(record), &record);
  }

  // Of a record the field of that name; of a list of records the one with that id. None for a
  // nested record that is absent, and for a secret.
  std::optional<Member> Find(std::string_view name) const;

  // Of a number, a flag or an enum.
  std::optional<double> AsNumber() const;

 private:
  Member(const RecordType& type, const void* record)
      : place_(static_cast<const char*>(record)), type_(&type) {}
  Member(const Field& field, const char* value) : place_(value), field_(&field) {}

  static std::optional<Member> InBox(const RecordType& type, const char* box);
  std::optional<Member> FindField(const RecordType& part, std::string_view name) const;
  std::optional<Member> FindElement(std::string_view id) const;

  const char* place_;
  const RecordType* type_ = nullptr;  // one of these two
  const Field* field_ = nullptr;
};

}  // namespace veskel
