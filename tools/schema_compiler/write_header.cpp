/*
 * Builds the text of one generated header: includes, then the file's enums, then its records in
 * the order that Schema gives. Record puts each struct together from its nested enums, the members
 * for its type, its fields and the accessors of its references. The order of the text matters
 * throughout, as C++ must see a type before it is used by value. Names that can't be expressed are
 * refused on the way, which ends the whole compilation.
 */
#include "schema_compiler/write_header.h"

#include <fmt/format.h>

#include <algorithm>

#include "schema_compiler/database_code.h"
#include "schema_compiler/field_types.h"
#include "schema_compiler/names.h"
#include "veskel/options.pb.h"

namespace vorn {
namespace {

// Carries a comment of the schema over to the C++ code. The one above a declaration wins over the
// one behind it, and without either the result is empty.
std::string Comment(const auto* of, const std::string& indent) {
  google::protobuf::SourceLocation location;
  if (!of->GetSourceLocation(&location)) return {};
  std::string text =
      location.leading_comments.empty() ? location.trailing_comments : location.leading_comments;
  std::string lines;
  for (size_t start = 0; start < text.size();) {
    // The text starts after the slashes and keeps its blank, so adding // is enough. A last line
    // without a line break ends at the text's size, and the step past it ends the loop.
    const size_t end = std::min(text.find('\n', start), text.size());
    lines += indent + "//" + text.substr(start, end - start) + "\n";
    start = end + 1;
  }
  return lines;
}

// ---- Enums ----

std::string Enum(const EnumDescriptor* type, const std::string& indent) {
  std::string out = fmt::format("{0}{1}enum class {2} : uint32_t {{\n", Comment(type, indent),
                                indent, type->name());
  for (int i = 0; i < type->value_count(); ++i) {
    // Numbers are written out rather than counted, since members of the schema may leave gaps or
    // stand in any order.
    out += fmt::format("{0}{1}  {2} = {3},\n", Comment(type->value(i), indent + "  "), indent,
                       Identifier(MemberName(type->value(i))), type->value(i)->number());
  }
  return out + indent + "};\n";
}

// These stand at namespace level even for an enum within a record, so they may only be written
// after that record's closing brace.
std::string EnumNames(const EnumDescriptor* type) {
  return fmt::format("extern const veskel::EnumType {};\nstd::string_view Name({} value);\n",
                     WithoutNamespace(TableOf(type)), FullName(type));
}

// ---- Fields ----

void CheckName(const Schema& schema, const FieldDescriptor* field) {
  const Descriptor* record = field->containing_type();
  // C++ would accept the second field and quietly hide the first, leaving a record with two values
  // under one name. So all ancestors are searched, not just the parent.
  for (const Descriptor* up = schema.ParentOf(record); up; up = schema.ParentOf(up)) {
    if (up->FindFieldByName(field->name())) {
      Refuse(record->full_name(), field->name() + " hides a field of " + up->name());
    }
  }
}

std::string Member(const Schema& schema, const FieldDescriptor* field) {
  const Storage storage = StorageOf(field);
  const std::string name = Identifier(field->name());
  const bool record = storage.form == "Record";
  std::string type = storage.type;
  // A list of a family needs boxes because its elements may be of different kinds, which a vector
  // of the base would cut down to the base. Thus a single Point becomes Box<Point>, a list of
  // Point a plain vector<Point>, and a list of the family Shape a vector<Box<Shape>>.
  if (record && (!field->is_repeated() || schema.IsFamily(field->message_type()))) {
    type = fmt::format("veskel::Box<{}>", type);
  }
  if (field->is_repeated()) {
    if (storage.form == "Bool" || storage.form == "Bytes") {
      Refuse(field->full_name(), "no record has a list of these");
    }
    return fmt::format("std::vector<{}> {}", type, name);
  }
  if (record) return type + " " + name;
  if (type == "std::string") {
    const std::string text = field->default_value_string();
    return text.empty() ? type + " " + name : fmt::format("{} {} = \"{}\"", type, name, text);
  }
  if (storage.form == "Enum") {
    const auto* value = field->default_value_enum();
    // Braces give 0 without naming a member. Another default is written by name, as in Mode mode =
    // Mode::FAST; without one in the schema, protoc takes the enum's first member.
    if (value->number() == 0) return fmt::format("{} {}{{}}", type, name);
    return fmt::format("{} {} = {}::{}", type, name, type, Identifier(MemberName(value)));
  }
  return fmt::format("{} {} = {}", type, name, DefaultLiteral(field));
}

// With the pointer that it gives.
std::string Accessor(const Schema& schema, const FieldDescriptor* reference) {
  // For item_id this gives the function item() and the pointer item_, while Member writes the id
  // itself as a field of its own.
  const std::string name = AccessorName(reference);
  std::string type = "const " + FullName(schema.TargetOf(reference).table->message_type()) + "*";
  const char* initial = " = nullptr";
  std::string result = type;
  if (reference->is_repeated()) {
    type = fmt::format("std::vector<{}>", type);
    // A list is returned by reference, to spare a copy, and needs no initial value, as a vector
    // starts empty.
    result = "const " + type + "&";
    initial = "";
  }
  return fmt::format("  {} {}() const {{ return {}_; }}\n  {} {}_{};\n", result, Identifier(name),
                     name, type, name, initial);
}

// ---- Records ----

std::string TypeMembers(const Schema& schema, const Descriptor* record) {
  const std::string& name = record->name();
  // Declaring the virtual destructor would keep the compiler from adding moves, so copies and
  // moves are all spelled out. Type() is virtual so that an object held through its parent can
  // tell what it is. In a parent that itself derives, it still overrides.
  if (schema.IsParent(record)) {
    return fmt::format(
        "  {0}() = default;\n  {0}(const {0}&) = default;\n  {0}({0}&&) = default;\n"
        "  {0}& operator=(const {0}&) = default;\n  {0}& operator=({0}&&) = default;\n"
        "  virtual ~{0}() = default;\n  virtual const veskel::RecordType& Type() const;\n",
        name);
  }
  // The last of a line only overrides Type(). A record outside any line gets no virtual function
  // at all.
  return schema.ParentOf(record) ? "  const veskel::RecordType& Type() const override;\n" : "";
}

std::string Record(const Schema& schema, const Descriptor* record) {
  const Descriptor* parent = schema.ParentOf(record);
  std::string out = fmt::format("\n{}struct {}{} {{\n", Comment(record, ""), record->name(),
                                parent ? " : " + FullName(parent) : "");
  // A database's type object lies outside the class, so kType is a reference to it. Code can write
  // kType for either sort of record.
  if (IsDatabase(record)) {
    out += fmt::format("  static constexpr const veskel::RecordType& kType = {};\n",
                       WithoutNamespace(TypeOf(record)));
  } else {
    out += "  static const veskel::RecordType kType;\n";
  }
  // Nested enums go before the fields, which may be declared with them.
  for (int i = 0; i < record->enum_type_count(); ++i) out += Enum(record->enum_type(i), "  ");
  out += TypeMembers(schema, record);
  std::string references;
  for (int i = 0; i < record->field_count(); ++i) {
    const FieldDescriptor* field = record->field(i);
    // The base field has already become the parent class. As a member it would hold the parent's
    // values a second time.
    if (field->options().GetExtension(veskel::base)) continue;
    CheckName(schema, field);
    out += Comment(field, "  ") + "  " + Member(schema, field) + ";\n";
    if (field->options().HasExtension(veskel::ref)) references += Accessor(schema, field);
  }
  if (IsDatabase(record)) out += "\n" + DatabaseMembers(record);
  return out + references + "};\n";
}

}  // namespace

std::string WriteHeader(const Schema& schema, const FileDescriptor* file) {
  std::string out = OriginOf(file) + "#pragma once\n\n#include <string>\n#include <vector>\n\n";
  out += "#include \"records/box.h\"\n#include \"records/forward.h\"\n";
  out += "#include \"records/id_index.h\"\n";
  for (int i = 0; i < file->dependency_count(); ++i) {
    const FileDescriptor* dependency = file->dependency(i);
    // The options only steer this compiler, so their file is left out although the schema imports
    // it.
    if (dependency->name() != "veskel/options.proto") {
      out += fmt::format("#include \"{}\"\n", HeaderOf(dependency));
    }
  }
  out += fmt::format("\nnamespace {} {{\n", NamespaceOf(file));
  for (int i = 0; i < file->enum_type_count(); ++i) {
    out += "\n" + Enum(file->enum_type(i), "") + EnumNames(file->enum_type(i));
  }
  // The order lets each struct find its parent complete. The names of its enums follow directly,
  // once the struct is closed.
  for (const Descriptor* record : schema.RecordsInOrder(file)) {
    out += Record(schema, record);
    for (int i = 0; i < record->enum_type_count(); ++i) out += EnumNames(record->enum_type(i));
  }
  return out + fmt::format("\n}}  // namespace {}\n", NamespaceOf(file));
}

}  // namespace vorn
