// protoc's picture of the .proto files, by short names, and what this schema makes of it: see
// schema/README.md.
#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <vector>

namespace vorn {

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;

// Ends the compilation, with this message.
[[noreturn]] void Refuse(const std::string& where, const std::string& why);

bool IsDatabase(const Descriptor* record);
bool HasId(const Descriptor* record);
std::vector<const FieldDescriptor*> FieldsByNumber(const Descriptor* record);
std::vector<const FieldDescriptor*> TablesOf(const Descriptor* database);

}  // namespace vorn
