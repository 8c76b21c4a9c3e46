// What the schema says of a record type, as tables. The schema compiler writes one RecordType for
// each record; reading, writing, linking and JSON are each one routine that walks these tables.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

namespace veskel {

struct RecordType;

struct EnumType {
  struct Member {
    uint32_t value;
    std::string_view name;
  };
  std::string_view name;
  std::span<const Member> members;

  std::string_view NameOf(uint32_t value) const;  // empty for an unknown number
};

// How a field is stored in the record, and with it how it is written.
enum class Form : uint8_t {
  Int32,   // int32_t, plain
  SInt32,  // int32_t, zigzag
  UInt32,
  Int64,
  SInt64,
  UInt64,
  Bool,
  Float,
  Double,
  Enum,    // an enum class over uint32_t
  String,  // std::string
  Bytes,   // std::string
  Record,  // Box<T>; in a list std::vector<T>, for a family of kinds std::vector<Box<T>>
  Base,    // the fields inherited from another record type, in a block of their own
};

struct Field {
  enum Flag : uint8_t {
    Repeated = 1,
    Always = 2,  // written even at its default
    Diff = 4,    // a text written when it differs from its default
    Secret = 8,  // not shown in JSON
    Links = 16,  // the nested record holds references, itself or further down
  };

  uint32_t number;
  uint32_t offset;  // in the record
  Form form;
  uint8_t flags;
  uint64_t defaultBits;      // of a number, flag or enum
  const RecordType* record;  // of Record and Base
  const EnumType* enumType;
  std::string_view name;
  std::string_view defaultText;

  bool Is(Flag flag) const { return (flags & flag) != 0; }
};

// A field x_id whose accessor x() gives the record of that id.
struct Reference {
  uint32_t idOffset;      // std::string, in a list std::vector<std::string>
  uint32_t targetOffset;  // const T*, in a list std::vector<const T*>
  const RecordType* database;
  uint32_t table;  // the place in the database's tables
  bool isList;
};

// A list of a config database that is indexed by id.
struct Table {
  uint32_t indexOffset;  // IdIndex
  const Field* list;
};

struct RecordType {
  std::string_view name;            // "AbilityTemplate"
  std::string_view package;         // "com.tavrin.vorn.config"
  std::span<const Field> fields;    // own fields, by ascending number
  std::span<const uint8_t> places;  // of the field of each small number, from 1 on; 0: none
  std::span<const Reference> references;
  std::span<const Table> tables;  // of a database

  // A family of kinds: a kind knows its base and its number there, the base its kinds.
  const RecordType* base;
  uint32_t kindNumber;
  std::span<const RecordType* const> kinds;

  uint32_t size;
  uint32_t idOffset;                         // of the field `id`; kNoId without one
  void (*construct)(void* place);            // with the defaults
  void (*destruct)(void* record);            // of a family any of its kinds
  const RecordType& (*kindOf)(const void*);  // of a family: the type of one of its records

  static constexpr uint32_t kNoId = UINT32_MAX;

  bool IsFamily() const { return !kinds.empty(); }
  const Field* FindField(std::string_view fieldName) const;
};

// What a Box owns.
void* CreateRecord(const RecordType& type);
void DestroyRecord(const RecordType& type, void* record);

// A new record, equal to this one in everything, also in what its references point at.
void* CopyRecord(const RecordType& type, const void* record);

// The same into a record that has its defaults.
void CopyFields(const RecordType& type, const void* from, void* to);

// The type of a record as it is, so for a family the type of its kind.
template <class T>
const RecordType& TypeOf(const T& record) {
  if constexpr (requires {
                  { record.Type() } -> std::same_as<const RecordType&>;
                }) {
    return record.Type();
  } else {
    return T::kType;
  }
}

// The record as that kind, or null when it is another (or there is none).
template <class Kind, class Base>
const Kind* As(const Base* record) {
  return record && &record->Type() == &Kind::kType ? static_cast<const Kind*>(record) : nullptr;
}
template <class Kind, class Base>
Kind* As(Base* record) {
  return const_cast<Kind*>(As<Kind>(const_cast<const Base*>(record)));
}

}  // namespace veskel
