// What the things of the schema are called in C++.
#pragma once

#include <string>

#include "schema_compiler/descriptors.h"

namespace vorn {

// com.tavrin.vorn.config becomes vorn::config, com.tavrin.network.proto vorn::network.
std::string NamespaceOf(const FileDescriptor* file);
// vorn::model::PlayerInputTO::Type for an enum that belongs to a record.
std::string FullName(const Descriptor* record);
std::string FullName(const EnumDescriptor* type);
// The table with an enum's names: vorn::model::kPlayerInputTOTypeType.
std::string TableOf(const EnumDescriptor* type);
// A database's type stands outside its class: the references of other files' records point at it.
std::string TypeOf(const Descriptor* database);
std::string WithoutNamespace(const std::string& name);

std::string Identifier(const std::string& name);  // lest it is a keyword
// Members carry their enum's name in the schema, where all of a package share one scope.
std::string MemberName(const google::protobuf::EnumValueDescriptor* member);
std::string AccessorName(const FieldDescriptor* reference);

std::string HeaderOf(const FileDescriptor* file);
// The first line of what is made of it.
std::string OriginOf(const FileDescriptor* file);

}  // namespace vorn
