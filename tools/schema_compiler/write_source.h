// The source that is made of a file of the schema: the tables by which src/records reads and writes
// its records, and the names of its enums' members.
#pragma once

#include <string>

#include "schema_compiler/schema.h"

namespace vorn {

std::string WriteSource(const Schema& schema, const FileDescriptor* file);

}  // namespace vorn
