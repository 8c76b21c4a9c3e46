// The schema compiler: a plug-in for protoc that turns the .proto files of schema/ into the record
// classes of src/records. schema/README.md tells what the options mean; a generated record is a
// plain struct plus the tables by which src/records reads and writes it.
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <algorithm>
#include <bit>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "veskel/options.pb.h"

namespace {

namespace pb = google::protobuf;
using pb::Descriptor;
using pb::EnumDescriptor;
using pb::FieldDescriptor;
using pb::FileDescriptor;

[[noreturn]] void Refuse(const std::string& where, const std::string& why) {
  throw std::runtime_error(where + ": " + why);
}

// --- names -------------------------------------------------------------------------------------

// com.tavrin.vorn.config becomes vorn::config, com.tavrin.network.proto vorn::network.
std::string NamespaceOf(const FileDescriptor* file) {
  std::string package = file->package();
  if (package == "veskel") return package;
  if (package.ends_with(".proto")) package.resize(package.size() - 6);
  return "vorn::" + package.substr(package.rfind('.') + 1);
}

// vorn::model::PlayerInputTO::Type for an enum that belongs to a record.
std::string FullName(const auto* type) {
  const Descriptor* outer = type->containing_type();
  return (outer ? FullName(outer) : NamespaceOf(type->file())) + "::" + type->name();
}

// The table with an enum's names: vorn::model::kPlayerInputTOTypeType.
std::string TableOf(const EnumDescriptor* type) {
  const Descriptor* outer = type->containing_type();
  return fmt::format("{}::k{}{}Type", NamespaceOf(type->file()), outer ? outer->name() : "",
                     type->name());
}

// A database's type stands outside its class: the references of other files' records point at it.
std::string TypeOf(const Descriptor* database) {
  return fmt::format("{}::k{}Type", NamespaceOf(database->file()), database->name());
}

std::string Identifier(const std::string& name) {
  static const std::set<std::string> keywords = {"template", "default", "delete", "operator",
                                                 "private",  "public",  "new",    "class"};
  return keywords.contains(name) ? name + "_" : name;
}

// Members carry their enum's name in the schema, where all of a package share one scope.
std::string MemberName(const pb::EnumValueDescriptor* member) {
  const std::string prefix = member->type()->name() + "_";
  if (!member->name().starts_with(prefix)) Refuse(member->full_name(), "lacks its enum's name");
  return member->name().substr(prefix.size());
}

std::string HeaderOf(const FileDescriptor* file) {
  std::string name = file->name();
  return "records/" + name.substr(0, name.rfind('.')) + ".h";
}

std::string Capital(std::string name) {
  name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
  return name;
}

template <class Descriptor>
std::string Comment(const Descriptor* of, const std::string& indent) {
  pb::SourceLocation location;
  if (!of->GetSourceLocation(&location)) return {};
  std::string text =
      location.leading_comments.empty() ? location.trailing_comments : location.leading_comments;
  std::string lines;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find('\n', start), text.size());
    lines += indent + "//" + text.substr(start, end - start) + "\n";
    start = end + 1;
  }
  return lines;
}

// --- what the options and extensions say ---------------------------------------------------------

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
    if (field->is_repeated() && field->message_type() && HasId(field->message_type())) {
      tables.push_back(field);
    }
  }
  return tables;
}

struct Kind {
  const Descriptor* base;
  int number;
};

class Schema {
 public:
  explicit Schema(const std::vector<const FileDescriptor*>& files) {
    for (const FileDescriptor* file : files) {
      for (int i = 0; i < file->extension_count(); ++i) AddKind(file->extension(i));
      for (int i = 0; i < file->message_type_count(); ++i) {
        const Descriptor* record = file->message_type(i);
        if (IsDatabase(record)) databases_[record->name()] = record;
        for (const FieldDescriptor* field : FieldsByNumber(record)) {
          if (field->options().GetExtension(veskel::base)) inherited_.insert(field->message_type());
        }
      }
    }
  }

  const Kind* KindOf(const Descriptor* record) const {
    const auto found = kinds_.find(record);
    return found == kinds_.end() ? nullptr : &found->second;
  }

  const std::map<int, const Descriptor*>* KindsOf(const Descriptor* family) const {
    const auto found = families_.find(family);
    return found == families_.end() ? nullptr : &found->second;
  }

  // The record that this one's class derives from, or null.
  const Descriptor* ParentOf(const Descriptor* record) const {
    if (const Kind* kind = KindOf(record)) return kind->base;
    for (int i = 0; i < record->field_count(); ++i) {
      if (record->field(i)->options().GetExtension(veskel::base)) {
        return record->field(i)->message_type();
      }
    }
    return nullptr;
  }

  bool IsParent(const Descriptor* record) const {
    return KindsOf(record) || inherited_.contains(record);
  }

  struct Target {
    const Descriptor* database;
    const FieldDescriptor* table;
    size_t place;
  };
  Target TargetOf(const FieldDescriptor* field) const {
    std::string table = field->options().GetExtension(veskel::ref);
    std::string database = "GameConfig";
    if (const size_t dot = table.find('.'); dot != std::string::npos) {
      database = table.substr(0, dot);
      table = table.substr(dot + 1);
    }
    if (!field->name().ends_with("_id")) Refuse(field->full_name(), "a reference ends in _id");
    const auto found = databases_.find(database);
    if (found == databases_.end()) Refuse(field->full_name(), "no database " + database);
    const auto tables = TablesOf(found->second);
    const auto place = std::ranges::find(tables, table, &FieldDescriptor::name);
    if (place == tables.end()) Refuse(field->full_name(), "no table " + table);
    return {found->second, *place, static_cast<size_t>(place - tables.begin())};
  }

  // Whether the record or anything below it refers to the config.
  bool Links(const Descriptor* record) const {
    std::set<const Descriptor*> seen;
    return Reaches(record, seen);
  }

 private:
  void AddKind(const FieldDescriptor* extension) {
    if (!extension->message_type() || extension->file()->package() == "veskel") return;
    const Descriptor* family = extension->containing_type();
    kinds_[extension->message_type()] = {family, extension->number()};
    families_[family][extension->number()] = extension->message_type();
  }

  bool Reaches(const Descriptor* record, std::set<const Descriptor*>& seen) const {
    if (!seen.insert(record).second) return false;
    for (int i = 0; i < record->field_count(); ++i) {
      const FieldDescriptor* field = record->field(i);
      if (field->options().HasExtension(veskel::ref)) return true;
      const Descriptor* nested = field->message_type();
      if (nested && !IsDatabase(nested) && Reaches(nested, seen)) return true;
    }
    if (const auto* kinds = KindsOf(record)) {
      for (const auto& [number, kind] : *kinds) {
        if (Reaches(kind, seen)) return true;
      }
    }
    const Kind* kind = KindOf(record);
    return kind && Reaches(kind->base, seen);
  }

  std::map<std::string, const Descriptor*> databases_;
  std::map<const Descriptor*, Kind> kinds_;
  std::map<const Descriptor*, std::map<int, const Descriptor*>> families_;
  std::set<const Descriptor*> inherited_;
};

// --- fields --------------------------------------------------------------------------------------

struct Storage {
  std::string form;
  std::string type;
};

Storage StorageOf(const FieldDescriptor* field) {
  switch (field->type()) {
    case FieldDescriptor::TYPE_INT32:
      return {"Int32", "int32_t"};
    case FieldDescriptor::TYPE_SINT32:
      return {"SInt32", "int32_t"};
    case FieldDescriptor::TYPE_UINT32:
      return {"UInt32", "uint32_t"};
    case FieldDescriptor::TYPE_INT64:
      return {"Int64", "int64_t"};
    case FieldDescriptor::TYPE_SINT64:
      return {"SInt64", "int64_t"};
    case FieldDescriptor::TYPE_UINT64:
      return {"UInt64", "uint64_t"};
    case FieldDescriptor::TYPE_BOOL:
      return {"Bool", "bool"};
    case FieldDescriptor::TYPE_FLOAT:
      return {"Float", "float"};
    case FieldDescriptor::TYPE_DOUBLE:
      return {"Double", "double"};
    case FieldDescriptor::TYPE_ENUM:
      return {"Enum", FullName(field->enum_type())};
    case FieldDescriptor::TYPE_STRING:
      return {"String", "std::string"};
    case FieldDescriptor::TYPE_BYTES:
      return {"Bytes", "std::string"};
    case FieldDescriptor::TYPE_MESSAGE:
      return {"Record", FullName(field->message_type())};
    default:
      Refuse(field->full_name(), "a type that records don't have");
  }
}

std::string Number(const FieldDescriptor* field) {
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return fmt::format("{}", field->default_value_int32());
    case FieldDescriptor::CPPTYPE_UINT32:
      return fmt::format("{}u", field->default_value_uint32());
    case FieldDescriptor::CPPTYPE_INT64:
      return fmt::format("{}", field->default_value_int64());
    case FieldDescriptor::CPPTYPE_UINT64:
      return fmt::format("{}u", field->default_value_uint64());
    case FieldDescriptor::CPPTYPE_BOOL:
      return field->default_value_bool() ? "true" : "false";
    case FieldDescriptor::CPPTYPE_FLOAT: {
      const std::string text = fmt::format("{}", field->default_value_float());
      return text.find_first_of(".e") == std::string::npos ? text + ".0f" : text + "f";
    }
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return fmt::format("{}", field->default_value_double());
    default:
      return {};
  }
}

uint64_t DefaultBits(const FieldDescriptor* field) {
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return static_cast<uint32_t>(field->default_value_int32());
    case FieldDescriptor::CPPTYPE_UINT32:
      return field->default_value_uint32();
    case FieldDescriptor::CPPTYPE_INT64:
      return static_cast<uint64_t>(field->default_value_int64());
    case FieldDescriptor::CPPTYPE_UINT64:
      return field->default_value_uint64();
    case FieldDescriptor::CPPTYPE_BOOL:
      return field->default_value_bool();
    case FieldDescriptor::CPPTYPE_FLOAT:
      return std::bit_cast<uint32_t>(field->default_value_float());
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return std::bit_cast<uint64_t>(field->default_value_double());
    case FieldDescriptor::CPPTYPE_ENUM:
      return static_cast<uint32_t>(field->default_value_enum()->number());
    default:
      return 0;
  }
}

// --- one file ------------------------------------------------------------------------------------

class FileWriter {
 public:
  FileWriter(const Schema& schema, const FileDescriptor* file) : schema_(schema), file_(file) {
    for (int i = 0; i < file->message_type_count(); ++i) Order(file->message_type(i));
  }

  std::string Header() const {
    std::string out = Opening() + "#pragma once\n\n#include <string>\n#include <vector>\n\n";
    out += "#include \"records/box.h\"\n#include \"records/forward.h\"\n";
    out += "#include \"records/id_index.h\"\n";
    for (int i = 0; i < file_->dependency_count(); ++i) {
      const FileDescriptor* dependency = file_->dependency(i);
      if (dependency->name() != "veskel/options.proto") {
        out += fmt::format("#include \"{}\"\n", HeaderOf(dependency));
      }
    }
    out += fmt::format("\nnamespace {} {{\n", NamespaceOf(file_));
    for (int i = 0; i < file_->enum_type_count(); ++i) {
      out += "\n" + Enum(file_->enum_type(i), "") + EnumNames(file_->enum_type(i));
    }
    for (const Descriptor* record : ordered_) {
      out += Record(record);
      for (int i = 0; i < record->enum_type_count(); ++i) out += EnumNames(record->enum_type(i));
    }
    return out + fmt::format("\n}}  // namespace {}\n", NamespaceOf(file_));
  }

  std::string Source() const {
    std::string out = Opening();
    out += fmt::format("#include \"{}\"\n\n#include <cstddef>\n\n", HeaderOf(file_));
    out += "#include \"records/generated.h\"\n";
    out += fmt::format("\nnamespace {} {{\n\nusing veskel::Field;\nusing veskel::Form;\n",
                       NamespaceOf(file_));
    for (int i = 0; i < file_->enum_type_count(); ++i) out += EnumTable(file_->enum_type(i));
    for (const Descriptor* record : ordered_) {
      for (int i = 0; i < record->enum_type_count(); ++i) out += EnumTable(record->enum_type(i));
      out += RecordTables(record);
    }
    return out + fmt::format("\n}}  // namespace {}\n", NamespaceOf(file_));
  }

 private:
  std::string Opening() const {
    return fmt::format("// Generated from {} by the schema compiler. Changes belong there.\n",
                       file_->name());
  }

  // Parents and nested records first: a class needs those it derives from, and holds others whole.
  void Order(const Descriptor* record) {
    if (record->file() != file_ || !visited_.insert(record).second) return;
    if (const Descriptor* parent = schema_.ParentOf(record)) Order(parent);
    for (int i = 0; i < record->field_count(); ++i) {
      const FieldDescriptor* field = record->field(i);
      if (const Descriptor* nested = field->message_type()) Order(nested);
      if (field->enum_type() && field->enum_type()->containing_type()) {
        Order(field->enum_type()->containing_type());
      }
    }
    ordered_.push_back(record);
  }

  static std::string Enum(const EnumDescriptor* type, const std::string& indent) {
    std::string out = fmt::format("{0}{1}enum class {2} : uint32_t {{\n", Comment(type, indent),
                                  indent, type->name());
    for (int i = 0; i < type->value_count(); ++i) {
      out += fmt::format("{0}{1}  {2} = {3},\n", Comment(type->value(i), indent + "  "), indent,
                         Identifier(MemberName(type->value(i))), type->value(i)->number());
    }
    return out + indent + "};\n";
  }

  static std::string EnumNames(const EnumDescriptor* type) {
    return fmt::format("extern const veskel::EnumType {};\nstd::string_view Name({} value);\n",
                       Short(TableOf(type)), FullName(type));
  }

  static std::string EnumTable(const EnumDescriptor* type) {
    std::string members;
    for (int i = 0; i < type->value_count(); ++i) {
      members += fmt::format("    {{{}, \"{}\"}},\n", type->value(i)->number(),
                             MemberName(type->value(i)));
    }
    const std::string table = Short(TableOf(type));
    return fmt::format(
        "\nstatic constexpr veskel::EnumType::Member {0}Members[] = {{\n{1}}};\n"
        "constinit const veskel::EnumType {0} = {{\"{2}\", {0}Members}};\n"
        "std::string_view Name({3} value) {{\n"
        "  return {0}.NameOf(static_cast<uint32_t>(value));\n}}\n",
        table, members, type->name(), FullName(type));
  }

  static std::string Short(const std::string& name) { return name.substr(name.rfind(':') + 1); }

  bool IsFamily(const Descriptor* record) const { return schema_.KindsOf(record) != nullptr; }

  std::string Record(const Descriptor* record) const {
    const Descriptor* parent = schema_.ParentOf(record);
    const std::string& name = record->name();
    std::string out = fmt::format("\n{}struct {}{} {{\n", Comment(record, ""), name,
                                  parent ? " : " + FullName(parent) : "");
    if (IsDatabase(record)) {
      out += fmt::format("  static constexpr const veskel::RecordType& kType = {};\n",
                         Short(TypeOf(record)));
    } else {
      out += "  static const veskel::RecordType kType;\n";
    }
    for (int i = 0; i < record->enum_type_count(); ++i) out += Enum(record->enum_type(i), "  ");
    if (schema_.IsParent(record)) {
      out += fmt::format(
          "  {0}() = default;\n  {0}(const {0}&) = default;\n  {0}({0}&&) = default;\n"
          "  {0}& operator=(const {0}&) = default;\n  {0}& operator=({0}&&) = default;\n"
          "  virtual ~{0}() = default;\n  virtual const veskel::RecordType& Type() const;\n",
          name);
    } else if (parent) {
      out += "  const veskel::RecordType& Type() const override;\n";
    }
    std::string references;
    for (int i = 0; i < record->field_count(); ++i) {
      const FieldDescriptor* field = record->field(i);
      if (field->options().GetExtension(veskel::base)) continue;
      CheckName(record, parent, field);
      out += Comment(field, "  ") + "  " + Member(field) + ";\n";
      if (field->options().HasExtension(veskel::ref)) references += Accessor(field);
    }
    if (IsDatabase(record)) out += "\n" + DatabaseMembers(record);
    return out + references + "};\n";
  }

  void CheckName(const Descriptor* record, const Descriptor* parent,
                 const FieldDescriptor* field) const {
    for (const Descriptor* up = parent; up; up = schema_.ParentOf(up)) {
      if (up->FindFieldByName(field->name())) {
        Refuse(record->full_name(), field->name() + " hides a field of " + up->name());
      }
    }
  }

  std::string Member(const FieldDescriptor* field) const {
    const Storage storage = StorageOf(field);
    const std::string name = Identifier(field->name());
    const bool record = storage.form == "Record";
    std::string type = storage.type;
    if (record && (!field->is_repeated() || IsFamily(field->message_type()))) {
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
      if (value->number() == 0) return fmt::format("{} {}{{}}", type, name);
      return fmt::format("{} {} = {}::{}", type, name, type, Identifier(MemberName(value)));
    }
    return fmt::format("{} {} = {}", type, name, Number(field));
  }

  static std::string AccessorName(const FieldDescriptor* field) {
    return field->name().substr(0, field->name().size() - 3);
  }

  std::string Accessor(const FieldDescriptor* field) const {
    const std::string name = AccessorName(field);
    std::string type = "const " + FullName(schema_.TargetOf(field).table->message_type()) + "*";
    const char* initial = " = nullptr";
    std::string result = type;
    if (field->is_repeated()) {
      type = fmt::format("std::vector<{}>", type);
      result = "const " + type + "&";
      initial = "";
    }
    return fmt::format("  {} {}() const {{ return {}_; }}\n  {} {}_{};\n", result, Identifier(name),
                       name, type, name, initial);
  }

  // Both look-ups of each table, by a format whose arguments are the database, the table, its type
  // and the names of one record and of all.
  static std::string Lookups(const Descriptor* database, const char* format) {
    std::string out;
    for (const FieldDescriptor* table : TablesOf(database)) {
      const std::string all = Capital(table->name());
      std::string one = all;
      if (one.ends_with("ies")) {
        one.replace(one.size() - 3, 3, "y");
      } else if (one.ends_with("s")) {
        one.pop_back();
      }
      out += fmt::format(fmt::runtime(format), database->name(), table->name(),
                         FullName(table->message_type()), one, all);
    }
    return out;
  }

  static std::string DatabaseMembers(const Descriptor* database) {
    // Defined in the source, lest every file that holds a database compiles all that is in it.
    return fmt::format(
               "  {0}();\n  {0}(const {0}& other);\n  {0}({0}&&) noexcept;\n"
               "  {0}& operator=(const {0}& other);\n  {0}& operator=({0}&&) noexcept;\n"
               "  ~{0}();\n\n",
               database->name()) +
           Lookups(
               database,
               "  veskel::IdIndex {1}ById;\n"
               "  const {2}* Get{3}ById(std::string_view id) const;\n"
               "  std::vector<const {2}*> Get{4}List(std::span<const std::string> ids) const;\n");
  }

  static std::string DatabaseFunctions(const Descriptor* database) {
    return fmt::format(
               "\n{0}::{0}() = default;\n{0}::{0}({0}&&) noexcept = default;\n"
               "{0}& {0}::operator=({0}&& other) noexcept {{ return veskel::Replace(*this, other); "
               "}}\n"
               "{0}::~{0}() = default;\n"
               "{0}::{0}(const {0}& other) : {0}() {{ veskel::CopyFields(kType, &other, this); }}\n"
               "{0}& {0}::operator=(const {0}& other) {{ return *this = {0}(other); }}\n",
               database->name()) +
           Lookups(
               database,
               "\nconst {2}* {0}::Get{3}ById(std::string_view id) const {{\n"
               "  return veskel::FindById<{2}>({1}ById, {1}, id);\n}}\n"
               "std::vector<const {2}*> {0}::Get{4}List(std::span<const std::string> ids) const "
               "{{\n  return veskel::FindByIds<{2}>({1}ById, {1}, ids);\n}}\n");
  }

  std::string RecordTables(const Descriptor* record) const {
    const std::string& name = record->name();
    std::string fields, references, tables;
    std::map<std::string, size_t> places;
    for (const FieldDescriptor* field : FieldsByNumber(record)) {
      places[field->name()] = places.size();
      fields += FieldRow(name, field);
      if (field->options().HasExtension(veskel::ref)) references += ReferenceRow(name, field);
    }
    if (IsDatabase(record)) {
      for (const FieldDescriptor* table : TablesOf(record)) {
        tables += fmt::format("    {{offsetof({0}, {1}ById), &k{0}Fields[{2}]}},\n", name,
                              table->name(), places.at(table->name()));
      }
    }
    const std::string kinds = KindRows(record);
    std::string out = "\n";
    const auto array = [&](const char* type, const char* suffix, const std::string& rows) {
      if (rows.empty()) return std::string("{}");
      out += fmt::format("static constexpr {} k{}{}[] = {{\n{}}};\n", type, name, suffix, rows);
      return fmt::format("k{}{}", name, suffix);
    };
    const std::string fieldsName = array("Field", "Fields", fields);
    const std::string referencesName = array("veskel::Reference", "References", references);
    const std::string tablesName = array("veskel::Table", "Tables", tables);
    const std::string placesName = array("uint8_t", "Places", PlaceRow(record));
    const std::string kindsName = array("const veskel::RecordType*", "Kinds", kinds);

    const Kind* kind = schema_.KindOf(record);
    const bool family = IsFamily(record);
    out += fmt::format(
        "constinit const veskel::RecordType {11} = {{\n"
        "    \"{0}\", \"{1}\", {2}, {10}, {3}, {4},\n    {5}, {6}, {7},\n    sizeof({0}), {8},\n"
        "    &veskel::Construct<{0}>, &veskel::Destruct<{0}>, {9}}};\n",
        name, file_->package(), fieldsName, referencesName, tablesName,
        kind ? "&" + FullName(kind->base) + "::kType" : "nullptr", kind ? kind->number : 0,
        kindsName,
        HasId(record) ? fmt::format("offsetof({}, id)", name) : "veskel::RecordType::kNoId",
        family ? fmt::format("&veskel::KindOfRecord<{}>", name) : "nullptr", placesName,
        IsDatabase(record) ? Short(TypeOf(record)) : name + "::kType");
    if (schema_.IsParent(record) || schema_.ParentOf(record)) {
      out += fmt::format("const veskel::RecordType& {0}::Type() const {{ return kType; }}\n", name);
    }
    if (IsDatabase(record)) out += DatabaseFunctions(record);
    return out;
  }

  std::string FieldRow(const std::string& record, const FieldDescriptor* field) const {
    const auto& options = field->options();
    const Descriptor* nested = field->message_type();
    const bool base = options.GetExtension(veskel::base);
    std::string flags = field->is_repeated() ? "Field::Repeated" : "";
    const auto flag = [&](bool set, const char* name) {
      if (set) flags += (flags.empty() ? "" : " | ") + std::string("Field::") + name;
    };
    flag(options.GetExtension(veskel::always), "Always");
    flag(options.GetExtension(veskel::diff), "Diff");
    flag(options.GetExtension(veskel::secret), "Secret");
    flag(nested && !IsDatabase(nested) && schema_.Links(nested), "Links");
    const bool text = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
    return fmt::format(
        "    {{{}, {}, Form::{}, {}, {}u, {}, {}, \"{}\", \"{}\"}},\n", field->number(),
        base ? "0" : fmt::format("offsetof({}, {})", record, Identifier(field->name())),
        base ? "Base" : StorageOf(field).form, flags.empty() ? "0" : flags, DefaultBits(field),
        nested ? "&" + FullName(nested) + "::kType" : "nullptr",
        field->enum_type() ? "&" + TableOf(field->enum_type()) : "nullptr", field->name(),
        text ? field->default_value_string() : "");
  }

  std::string ReferenceRow(const std::string& record, const FieldDescriptor* field) const {
    const auto target = schema_.TargetOf(field);
    return fmt::format("    {{offsetof({0}, {1}), offsetof({0}, {2}_), &{3}, {4}, {5}}},\n", record,
                       Identifier(field->name()), AccessorName(field), TypeOf(target.database),
                       target.place, field->is_repeated());
  }

  // The reader finds the fields of small numbers, which are nearly all, by one look.
  static std::string PlaceRow(const Descriptor* record) {
    constexpr int kSmall = 128;
    std::vector<size_t> places;
    const auto fields = FieldsByNumber(record);
    for (size_t i = 0; i < fields.size() && fields[i]->number() < kSmall; ++i) {
      places.resize(static_cast<size_t>(fields[i]->number()) + 1);
      places.back() = i + 1;
    }
    return places.empty() ? "" : fmt::format("    {}\n", fmt::join(places, ", "));
  }

  std::string KindRows(const Descriptor* record) const {
    std::string rows;
    if (const auto* kinds = schema_.KindsOf(record)) {
      for (const auto& [number, kind] : *kinds) {
        rows += fmt::format("    &{}::kType,\n", FullName(kind));
      }
    }
    return rows;
  }

  const Schema& schema_;
  const FileDescriptor* file_;
  std::set<const Descriptor*> visited_;
  std::vector<const Descriptor*> ordered_;
};

std::string ForwardHeader(const std::vector<const FileDescriptor*>& files) {
  std::string out =
      "// Generated by the schema compiler: every record and enum by name, for headers that only\n"
      "// point at them.\n#pragma once\n\n#include <cstdint>\n#include <span>\n#include <string>\n"
      "#include <string_view>\n\n#include \"records/record_type.h\"\n";
  for (const FileDescriptor* file : files) {
    if (file->message_type_count() + file->enum_type_count() == 0) continue;
    out += fmt::format("\nnamespace {} {{\n", NamespaceOf(file));
    for (int i = 0; i < file->enum_type_count(); ++i) {
      out += fmt::format("enum class {} : uint32_t;\n", file->enum_type(i)->name());
    }
    for (int i = 0; i < file->message_type_count(); ++i) {
      const Descriptor* record = file->message_type(i);
      out += fmt::format("struct {};\n", record->name());
      if (IsDatabase(record)) {
        out += fmt::format("extern const veskel::RecordType k{}Type;\n", record->name());
      }
    }
    out += fmt::format("}}  // namespace {}\n", NamespaceOf(file));
  }
  return out;
}

std::string AllTypesHeader() {
  return "// Generated by the schema compiler: every record type, for tests that take them all.\n"
         "#pragma once\n\n#include <span>\n\n#include \"records/record_type.h\"\n\n"
         "namespace veskel {\n\nstd::span<const RecordType* const> AllRecordTypes();\n\n"
         "}  // namespace veskel\n";
}

std::string AllTypesSource(const std::vector<const FileDescriptor*>& files) {
  std::string includes, rows;
  for (const FileDescriptor* file : files) {
    includes += fmt::format("#include \"{}\"\n", HeaderOf(file));
    for (int i = 0; i < file->message_type_count(); ++i) {
      rows += fmt::format("    &{}::kType,\n", FullName(file->message_type(i)));
    }
  }
  return "// Generated by the schema compiler.\n#include \"records/all_types.h\"\n\n" + includes +
         "\nnamespace veskel {\n\nstatic constexpr const RecordType* kTypes[] = {\n" + rows +
         "};\n\nstd::span<const RecordType* const> AllRecordTypes() { return kTypes; }\n\n"
         "}  // namespace veskel\n";
}

class SchemaCompiler : public pb::compiler::CodeGenerator {
 public:
  bool Generate(const FileDescriptor*, const std::string&, pb::compiler::GeneratorContext*,
                std::string* error) const override {
    *error = "the files are compiled together";
    return false;
  }

  bool GenerateAll(const std::vector<const FileDescriptor*>& files, const std::string&,
                   pb::compiler::GeneratorContext* context, std::string* error) const override {
    try {
      const Schema schema(files);
      for (const FileDescriptor* file : files) {
        const FileWriter writer(schema, file);
        const std::string stem = HeaderOf(file).substr(0, HeaderOf(file).size() - 2);
        Save(context, stem + ".h", writer.Header());
        Save(context, stem + ".cpp", writer.Source());
      }
      Save(context, "records/forward.h", ForwardHeader(files));
      Save(context, "records/all_types.h", AllTypesHeader());
      Save(context, "records/all_types.cpp", AllTypesSource(files));
      return true;
    } catch (const std::exception& failure) {
      *error = failure.what();
      return false;
    }
  }

 private:
  static void Save(pb::compiler::GeneratorContext* context, const std::string& name,
                   const std::string& text) {
    const std::unique_ptr<pb::io::ZeroCopyOutputStream> stream(context->Open(name));
    void* data;
    int room;
    for (size_t done = 0; done < text.size();) {
      if (!stream->Next(&data, &room)) throw std::runtime_error("can't write " + name);
      const size_t part = std::min(static_cast<size_t>(room), text.size() - done);
      text.copy(static_cast<char*>(data), part, done);
      done += part;
      if (part < static_cast<size_t>(room)) stream->BackUp(room - static_cast<int>(part));
    }
  }
};

}  // namespace

int main(int argc, char* argv[]) {
  const SchemaCompiler compiler;
  return pb::compiler::PluginMain(argc, argv, &compiler);
}
