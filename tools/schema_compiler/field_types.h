// What a field is in C++.
#pragma once

#include <cstdint>
#include <string>

#include "schema_compiler/descriptors.h"

namespace vorn {

struct Storage {
  std::string form;  // a veskel::Form
  std::string type;  // of one value
};

Storage StorageOf(const FieldDescriptor* field);

// A number's default as a literal, and any value's as its bits.
std::string DefaultLiteral(const FieldDescriptor* field);
uint64_t DefaultBits(const FieldDescriptor* field);

}  // namespace vorn
