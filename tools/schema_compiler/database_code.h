// What the class of a config database has beyond its fields: how it is copied, and two look-ups for
// each of its tables.
#pragma once

#include <string>

#include "schema_compiler/descriptors.h"

namespace vorn {

std::string DatabaseMembers(const Descriptor* database);
std::string DatabaseFunctions(const Descriptor* database);

}  // namespace vorn
