/*
 * Reads from protoc's descriptors what the rest of the compiler asks about records. TablesOf rests
 * on FieldsByNumber and HasId, so tables come in the order of their field numbers, wherever their
 * lines stand in the .proto file. Refuse throws, and SchemaCompiler::GenerateAll turns that into
 * protoc's error.
 */
#include "schema_compiler/descriptors.h"

#include <algorithm>
#include <stdexcept>

#include "veskel/options.pb.h"

namespace vorn {

void Refuse(const std::string& where, const std::string& why) {
  throw std::runtime_error(where + ": " + why);
}

bool IsDatabase(const Descriptor* record) {
  return record->options().GetExtension(veskel::database);
}

bool HasId(const Descriptor* record) {
  const FieldDescriptor* id = record->FindFieldByName("id");
  return id && id->type() == FieldDescriptor::TYPE_STRING;
}

std::vector<const FieldDescriptor*> FieldsByNumber(const Descriptor* record) {
  std::vector<const FieldDescriptor*> fields;
  for (int i = 0; i < record->field_count(); ++i) fields.push_back(record->field(i));
  std::ranges::sort(fields, {}, &FieldDescriptor::number);
  return fields;
}

std::vector<const FieldDescriptor*> TablesOf(const Descriptor* database) {
  std::vector<const FieldDescriptor*> tables;
  for (const FieldDescriptor* field : FieldsByNumber(database)) {
    // message_type() is null for numbers, strings and enums, so it must be tested before HasId
    // looks into it.
    if (field->is_repeated() && field->message_type() && HasId(field->message_type())) {
      tables.push_back(field);
    }
  }
  return tables;
}

}  // namespace vorn
