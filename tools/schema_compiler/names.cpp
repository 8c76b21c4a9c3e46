/*
 * Derives the C++ names of namespaces, types, members and headers from the schema's names. Types
 * are named from the outside in: FullName and ScopeOf call each other until they reach the file's
 * namespace. The writers of headers and sources must both take names from here, or declarations
 * and definitions would part.
 */
#include "schema_compiler/names.h"

#include <fmt/format.h>

#include <set>

namespace vorn {
namespace {

// Serves records and enums alike. For C within B within A it climbs to A, then puts the namespace
// before A::B.
std::string ScopeOf(const auto* type) {
  const Descriptor* outer = type->containing_type();
  return outer ? FullName(outer) : NamespaceOf(type->file());
}

}  // namespace

std::string NamespaceOf(const FileDescriptor* file) {
  std::string package = file->package();
  if (package == "veskel") return package;
  // Without this cut the last part of such a package would be proto, and that would become the
  // namespace.
  if (package.ends_with(".proto")) package.resize(package.size() - 6);
  // A package without a dot is kept whole: rfind gives npos, and npos + 1 is 0.
  return "vorn::" + package.substr(package.rfind('.') + 1);
}

std::string FullName(const Descriptor* record) {
  return ScopeOf(record) + "::" + record->name();
}

std::string FullName(const EnumDescriptor* type) {
  return ScopeOf(type) + "::" + type->name();
}

std::string TableOf(const EnumDescriptor* type) {
  const Descriptor* outer = type->containing_type();
  return fmt::format("{}::k{}{}Type", NamespaceOf(type->file()), outer ? outer->name() : "",
                     type->name());
}

std::string TypeOf(const Descriptor* database) {
  return fmt::format("{}::k{}Type", NamespaceOf(database->file()), database->name());
}

std::string WithoutNamespace(const std::string& name) {
  return name.substr(name.rfind(':') + 1);
}

std::string Identifier(const std::string& name) {
  static const std::set<std::string> keywords = {"template", "default", "delete", "operator",
                                                 "private",  "public",  "new",    "class"};
  return keywords.contains(name) ? name + "_" : name;
}

std::string MemberName(const google::protobuf::EnumValueDescriptor* member) {
  const std::string prefix = member->type()->name() + "_";
  // The member Type_LEFT of the enum Type becomes LEFT.
  if (!member->name().starts_with(prefix)) Refuse(member->full_name(), "lacks its enum's name");
  return member->name().substr(prefix.size());
}

std::string AccessorName(const FieldDescriptor* reference) {
  // Cuts off _id, so item_id gives item. Schema::TargetOf refuses references that end otherwise.
  return reference->name().substr(0, reference->name().size() - 3);
}

std::string HeaderOf(const FileDescriptor* file) {
  std::string name = file->name();
  return "records/" + name.substr(0, name.rfind('.')) + ".h";
}

std::string OriginOf(const FileDescriptor* file) {
  return fmt::format("// Generated from {} by the schema compiler. Changes belong there.\n",
                     file->name());
}

}  // namespace vorn
