#include "schema_compiler/write_source.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

#include "schema_compiler/database_code.h"
#include "schema_compiler/field_types.h"
#include "schema_compiler/names.h"
#include "veskel/options.pb.h"

namespace vorn {
namespace {

std::string EnumTable(const EnumDescriptor* type) {
  std::string members;
  for (int i = 0; i < type->value_count(); ++i) {
    members +=
        fmt::format("    {{{}, \"{}\"}},\n", type->value(i)->number(), MemberName(type->value(i)));
  }
  return fmt::format(
      "\nstatic constexpr veskel::EnumType::Member {0}Members[] = {{\n{1}}};\n"
      "constinit const veskel::EnumType {0} = {{\"{2}\", {0}Members}};\n"
      "std::string_view Name({3} value) {{\n"
      "  return {0}.NameOf(static_cast<uint32_t>(value));\n}}\n",
      WithoutNamespace(TableOf(type)), members, type->name(), FullName(type));
}

// ---- The rows of a record's tables ----

std::string FlagsOf(const Schema& schema, const FieldDescriptor* field) {
  const auto& options = field->options();
  const Descriptor* nested = field->message_type();
  const std::pair<bool, const char*> flags[] = {
      {field->is_repeated(), "Field::Repeated"},
      {options.GetExtension(veskel::always), "Field::Always"},
      {options.GetExtension(veskel::diff), "Field::Diff"},
      {options.GetExtension(veskel::secret), "Field::Secret"},
      {nested && !IsDatabase(nested) && schema.Links(nested), "Field::Links"}};
  std::string text;
  for (const auto& [set, name] : flags) {
    if (set) text += (text.empty() ? "" : " | ") + std::string(name);
  }
  return text.empty() ? "0" : text;
}

std::string FieldRow(const Schema& schema, const FieldDescriptor* field) {
  const Descriptor* nested = field->message_type();
  const bool base = field->options().GetExtension(veskel::base);
  const std::string place =
      fmt::format("offsetof({}, {})", field->containing_type()->name(), Identifier(field->name()));
  const bool text = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
  return fmt::format("    {{{}, {}, Form::{}, {}, {}u, {}, {}, \"{}\", \"{}\"}},\n",
                     field->number(), base ? "0" : place, base ? "Base" : StorageOf(field).form,
                     FlagsOf(schema, field), DefaultBits(field),
                     nested ? "&" + FullName(nested) + "::kType" : "nullptr",
                     field->enum_type() ? "&" + TableOf(field->enum_type()) : "nullptr",
                     field->name(), text ? field->default_value_string() : "");
}

std::string ReferenceRow(const Schema& schema, const FieldDescriptor* reference) {
  const Schema::Target target = schema.TargetOf(reference);
  return fmt::format("    {{offsetof({0}, {1}), offsetof({0}, {2}_), &{3}, {4}, {5}}},\n",
                     reference->containing_type()->name(), Identifier(reference->name()),
                     AccessorName(reference), TypeOf(target.database), target.place,
                     reference->is_repeated());
}

std::string TableRows(const Descriptor* record) {
  if (!IsDatabase(record)) return {};
  const std::vector<const FieldDescriptor*> fields = FieldsByNumber(record);
  std::string rows;
  for (const FieldDescriptor* table : TablesOf(record)) {
    rows += fmt::format("    {{offsetof({0}, {1}ById), &k{0}Fields[{2}]}},\n", record->name(),
                        table->name(), std::ranges::find(fields, table) - fields.begin());
  }
  return rows;
}

// The reader finds the fields of small numbers, which are nearly all, by one look.
std::string PlaceRow(const Descriptor* record) {
  constexpr int kSmall = 128;
  std::vector<size_t> places;
  const auto fields = FieldsByNumber(record);
  for (size_t i = 0; i < fields.size() && fields[i]->number() < kSmall; ++i) {
    places.resize(static_cast<size_t>(fields[i]->number()) + 1);
    places.back() = i + 1;
  }
  return places.empty() ? "" : fmt::format("    {}\n", fmt::join(places, ", "));
}

std::string KindRows(const Schema& schema, const Descriptor* record) {
  std::string rows;
  if (const auto* kinds = schema.KindsOf(record)) {
    for (const auto& [number, kind] : *kinds) {
      rows += fmt::format("    &{}::kType,\n", FullName(kind));
    }
  }
  return rows;
}

// ---- The tables ----

std::string RecordTables(const Schema& schema, const Descriptor* record) {
  const std::string& name = record->name();
  std::string fields, references;
  for (const FieldDescriptor* field : FieldsByNumber(record)) {
    fields += FieldRow(schema, field);
    if (field->options().HasExtension(veskel::ref)) references += ReferenceRow(schema, field);
  }
  std::string out = "\n";
  const auto array = [&](const char* type, const char* suffix, const std::string& rows) {
    if (rows.empty()) return std::string("{}");
    out += fmt::format("static constexpr {} k{}{}[] = {{\n{}}};\n", type, name, suffix, rows);
    return fmt::format("k{}{}", name, suffix);
  };
  const std::string fieldsName = array("Field", "Fields", fields);
  const std::string referencesName = array("veskel::Reference", "References", references);
  const std::string tablesName = array("veskel::Table", "Tables", TableRows(record));
  const std::string placesName = array("uint8_t", "Places", PlaceRow(record));
  const std::string kindsName =
      array("const veskel::RecordType*", "Kinds", KindRows(schema, record));

  const Schema::Kind* kind = schema.KindOf(record);
  out += fmt::format(
      "constinit const veskel::RecordType {11} = {{\n"
      "    \"{0}\", \"{1}\", {2}, {10}, {3}, {4},\n    {5}, {6}, {7},\n    sizeof({0}), {8},\n"
      "    &veskel::Construct<{0}>, &veskel::Destruct<{0}>, {9}}};\n",
      name, record->file()->package(), fieldsName, referencesName, tablesName,
      kind ? "&" + FullName(kind->base) + "::kType" : "nullptr", kind ? kind->number : 0, kindsName,
      HasId(record) ? fmt::format("offsetof({}, id)", name) : "veskel::RecordType::kNoId",
      schema.IsFamily(record) ? fmt::format("&veskel::KindOfRecord<{}>", name) : "nullptr",
      placesName, IsDatabase(record) ? WithoutNamespace(TypeOf(record)) : name + "::kType");
  if (schema.IsParent(record) || schema.ParentOf(record)) {
    out += fmt::format("const veskel::RecordType& {0}::Type() const {{ return kType; }}\n", name);
  }
  if (IsDatabase(record)) out += DatabaseFunctions(record);
  return out;
}

}  // namespace

std::string WriteSource(const Schema& schema, const FileDescriptor* file) {
  std::string out = OriginOf(file);
  out += fmt::format("#include \"{}\"\n\n#include <cstddef>\n\n", HeaderOf(file));
  out += "#include \"records/generated.h\"\n";
  out += fmt::format("\nnamespace {} {{\n\nusing veskel::Field;\nusing veskel::Form;\n",
                     NamespaceOf(file));
  for (int i = 0; i < file->enum_type_count(); ++i) out += EnumTable(file->enum_type(i));
  for (const Descriptor* record : schema.RecordsInOrder(file)) {
    for (int i = 0; i < record->enum_type_count(); ++i) out += EnumTable(record->enum_type(i));
    out += RecordTables(schema, record);
  }
  return out + fmt::format("\n}}  // namespace {}\n", NamespaceOf(file));
}

}  // namespace vorn
