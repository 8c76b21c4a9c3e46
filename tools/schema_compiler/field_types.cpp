/*
 * Translates one schema field into C++: its form and type, its default as source text, and its
 * default as raw bits. StorageOf goes by the schema's type, which tells encodings apart, while the
 * two default functions go by protoc's C++ type, where int32 and sint32 are one case.
 */
#include "schema_compiler/field_types.h"

#include <fmt/format.h>

#include <bit>

#include "schema_compiler/names.h"

namespace vorn {

// The form keeps what the C++ type loses: int32 and sint32 are both int32_t, yet are encoded
// differently, as are string and bytes.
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
    // The fixed-width integers and groups end here, and the compilation with them.
    default:
      Refuse(field->full_name(), "a type that records don't have");
  }
}

std::string DefaultLiteral(const FieldDescriptor* field) {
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
      // A suffix needs a point or an exponent before it, as 2f is not valid C++. So 2 becomes
      // 2.0f, 0.5 becomes 0.5f and 1e+20 becomes 1e+20f.
      return text.find_first_of(".e") == std::string::npos ? text + ".0f" : text + "f";
    }
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return fmt::format("{}", field->default_value_double());
    default:
      // Strings, enums and records have no number to write. Member in write_header.cpp deals with
      // them before it asks for a literal.
      return {};
  }
}

uint64_t DefaultBits(const FieldDescriptor* field) {
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      // The step through uint32_t keeps the upper half zero: -1 gives 0xFFFFFFFF, where a direct
      // cast to 64 bits would set them all.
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
      // The pattern and not the value: 1.0f gives 0x3F800000 in the lower 32 bits.
      return std::bit_cast<uint32_t>(field->default_value_float());
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return std::bit_cast<uint64_t>(field->default_value_double());
    case FieldDescriptor::CPPTYPE_ENUM:
      return static_cast<uint32_t>(field->default_value_enum()->number());
    default:
      return 0;
  }
}

}  // namespace vorn
