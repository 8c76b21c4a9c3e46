// What is made of all files of the schema together.
#pragma once

#include <string>
#include <vector>

#include "schema_compiler/descriptors.h"

namespace vorn {

std::string WriteForwardHeader(const std::vector<const FileDescriptor*>& files);
std::string WriteAllTypesHeader();
std::string WriteAllTypesSource(const std::vector<const FileDescriptor*>& files);

}  // namespace vorn
