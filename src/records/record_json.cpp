// Records as JSON text, for comparing and logging them.
#include <fmt/format.h>

#include <cmath>
#include <cstring>
#include <nlohmann/json.hpp>

#include "records/record.h"
#include "records/record_access.h"

namespace veskel {
namespace {

using Json = nlohmann::ordered_json;

// Turns a record into a JSON object by walking its type's tables, going down into nested records
// through WriteValue and WriteList. Keys keep the order in which they are added: the kind's name,
// the base's fields, then the type's own, so equal records give the same text. The reverse doesn't
// hold, because secrets are dropped and byte strings are reduced to their length.
class JsonWriter {
 public:
  static Json Write(const RecordType& type, const char* record) {
    Json json = Json::object();
    if (FamilyOf(type).IsFamily()) json["_type"] = type.name;
    if (type.base) WriteOwnFields(*type.base, record, json);
    WriteOwnFields(type, record, json);
    return json;
  }

 private:
  static void WriteOwnFields(const RecordType& type, const char* record, Json& json) {
    for (const Field& field : type.fields) {
      if (field.Is(Field::Secret)) continue;
      if (field.form == Form::Base) {
        // The fields of such a base go flat into the same object, without a key of their own.
        WriteOwnFields(*field.record, record, json);
      } else if (field.Is(Field::Repeated)) {
        // An empty list counts as the default. Elements are not filtered, so a list of 0 and 5 is
        // written as [0,5].
        if (Json list = WriteList(field, record); !list.empty()) {
          json[std::string(field.name)] = std::move(list);
        }
      } else if (!IsDefault(field, record + field.offset)) {
        json[std::string(field.name)] = WriteValue(field, record + field.offset);
      }
    }
  }

  static Json WriteList(const Field& field, const char* record) {
    Json json = Json::array();
    const List list = ViewList(record + field.offset);
    // Plain records lie in the vector itself, while a family's elements are boxes. WriteValue
    // takes a record for a box, and would read the first bytes of a plain one as a pointer.
    const bool inPlace = field.form == Form::Record && !field.record->IsFamily();
    const size_t stride = StrideOf(field);
    for (const char* element = list.begin; element != list.end; element += stride) {
      json.push_back(inPlace ? Write(*field.record, element) : WriteValue(field, element));
    }
    return json;
  }

  static Json WriteValue(const Field& field, const char* value) {
    switch (field.form) {
      case Form::Int32:
      case Form::SInt32:
        return At<int32_t>(value, 0);
      case Form::UInt32:
        return At<uint32_t>(value, 0);
      case Form::Int64:
      case Form::SInt64:
        return At<int64_t>(value, 0);
      case Form::UInt64:
        return At<uint64_t>(value, 0);
      case Form::Bool:
        return At<bool>(value, 0);
      case Form::Float: {
        // The shortest text that gives this float back, not the digits of a double.
        const std::string text = fmt::format("{}", At<float>(value, 0));
        // NaN and the infinities have no JSON number, and parsing their text would throw, so they
        // stay strings.
        return std::isfinite(At<float>(value, 0)) ? Json::parse(text) : Json(text);
      }
      // Here the library writes NaN and the infinities as null.
      case Form::Double:
        return At<double>(value, 0);
      case Form::Enum: {
        uint32_t number;
        std::memcpy(&number, value, sizeof number);
        const std::string_view name = field.enumType->NameOf(number);
        // A number that the enum has no name for is written as it is.
        return name.empty() ? Json(number) : Json(name);
      }
      case Form::String:
        return At<std::string>(value, 0);
      case Form::Bytes:
        return fmt::format("{} bytes", At<std::string>(value, 0).size());
      case Form::Record: {
        const void* nested = BoxedRecord(value);
        // Reached only for list elements, as an empty box in a single field is at its default.
        if (!nested) return nullptr;
        return Write(KindOf(*field.record, nested), static_cast<const char*>(nested));
      }
      case Form::Base:
        break;
    }
    return nullptr;
  }
};

}  // namespace

std::string RecordToJson(const RecordType& type, const void* record) {
  // Text that is not valid UTF-8 gets replacement characters, where the default handler would
  // throw.
  return JsonWriter::Write(type, static_cast<const char*>(record))
      .dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace veskel
