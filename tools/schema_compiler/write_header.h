// The header that is made of a file of the schema: its enums, and a class for each record.
#pragma once

#include <string>

#include "schema_compiler/schema.h"

namespace vorn {

std::string WriteHeader(const Schema& schema, const FileDescriptor* file);

}  // namespace vorn
