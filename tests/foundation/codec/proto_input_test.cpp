/*
 * Feeds the protobuf reader with short byte sequences written in hex and checks what it reads or
 * which error it throws. A row of the table names its bytes, one of the small functions below and
 * the expected result. Those functions turn every value into text, so that numbers, strings and
 * error messages fit into one column. The loop reads the field header first and leaves the rest to
 * the function.
 */
#include "foundation/codec/proto_input.h"

#include <gtest/gtest.h>

#include <string>

#include "foundation/codec/hex_bytes.h"
#include "foundation/codec/wire_error.h"

namespace veskel {
namespace {

using Read = std::string (*)(ProtoInput& in);

std::string Int(ProtoInput& in) {
  return std::to_string(in.ReadInt());
}
std::string IntZ(ProtoInput& in) {
  return std::to_string(in.ReadIntZ());
}
std::string Uint(ProtoInput& in) {
  return std::to_string(in.ReadUint());
}
std::string Long(ProtoInput& in) {
  return std::to_string(in.ReadLong());
}
std::string LongZ(ProtoInput& in) {
  return std::to_string(in.ReadLongZ());
}
std::string Ulong(ProtoInput& in) {
  return std::to_string(in.ReadUlong());
}
// Six decimals are written, hence "1.000000" in the table.
std::string Float(ProtoInput& in) {
  return std::to_string(in.ReadFloat());
}
std::string Double(ProtoInput& in) {
  return std::to_string(in.ReadDouble());
}
std::string Bool(ProtoInput& in) {
  return in.ReadBool() ? "true" : "false";
}
std::string Bytes(ProtoInput& in) {
  return ToHex(in.ReadBytes());
}
std::string Text(ProtoInput& in) {
  // Filled beforehand, so that the row with an empty string shows that reading replaces the old
  // content.
  std::string text = "before";
  in.ReadString(text);
  return text;
}
// What follows the field, or that the input was cut off.
std::string Skip(ProtoInput& in) {
  in.Skip();
  const std::string next = std::to_string(in.ReadFieldHeader());
  return in.Truncated() ? "truncated" : next;
}

TEST(ProtoInput, ReadsOrSaysWhyNot) {
  struct Case {
    const char* bytes;
    Read read;
    const char* result;
  };
  // The first byte holds the field number times 8 plus the wire type: 08 is field 1 as a varint,
  // 09 the same in eight bytes, 0A with a length, 0D in four bytes. Varints carry 7 bits a byte,
  // lowest first, so 96 01 is 22 + 128 = 150. A negative Int may come in ten bytes or in five, but
  // a value that doesn't fit the type asked for is an error. The rows for Skip end with 10 05, a
  // field 2 that is found only if exactly the right bytes were passed over.
  const Case cases[] = {
      // Varints.
      {"08 96 01", Int, "150"},
      {"08 FF FF FF FF FF FF FF FF FF 01", Int, "-1"},
      {"08 FF FF FF FF FF FF FF FF FF 01", Uint, "number overflow"},
      {"08 FF FF FF FF FF FF FF FF 7F", Int, "number overflow"},
      {"08 FF FF FF FF 0F", Int, "-1"},
      {"08 FF FF FF FF 0F", Uint, "4294967295"},
      {"08 80 80 80 80 10", Int, "number overflow"},
      {"08 80 80 80 80 10", Long, "4294967296"},
      {"08 FF FF FF FF FF FF FF FF FF 01", Long, "-1"},
      {"08 FF FF FF FF FF FF FF FF FF 02", Ulong, "number overflow"},
      {"08 80 80 80 80 80 80 80 80 80 80 00", Ulong, "number overflow"},
      {"08 80", Int, "end of data"},
      {"08 80 80", Ulong, "end of data"},
      {"08 01", IntZ, "-1"},
      {"08 FF FF FF FF 0F", IntZ, "-2147483648"},
      {"08 FF FF FF FF FF FF FF FF FF 01", LongZ, "-9223372036854775808"},
      {"08 01", Bool, "true"},
      {"08 02", Bool, "Unexpected boolean value"},
      // Numbers of another width. In fixed width a zigzag field holds the plain number.
      {"0D FF FF FF FF", Int, "-1"},
      {"0D FF FF FF FF", IntZ, "-1"},
      {"0D FF FF FF FF", Long, "-1"},
      {"0D FF FF FF FF", Ulong, "4294967295"},
      {"09 00 00 00 80 00 00 00 00", Int, "number overflow"},
      {"09 00 00 00 80 FF FF FF FF", Int, "-2147483648"},
      {"09 00 00 00 80 00 00 00 00", Uint, "2147483648"},
      {"09 00 00 00 00 01 00 00 00", Uint, "number overflow"},
      {"09 00 00 00 00 00 00 F0 3F", Float, "1.000000"},
      {"0D 00 00 80 3F", Double, "1.000000"},
      {"0D 00 00 80", Float, "end of data"},
      {"08 01", Float, "bad wire"},
      {"0A 01 01", Int, "bad wire"},
      {"0A 01 01", Ulong, "bad wire"},
      // Texts.
      {"0A 00", Text, ""},
      {"0A 05 C3 84 72 67 65", Text, "\u00C4rge"},
      {"0A 04 61 FF 62 C3", Text, "a\uFFFDb\uFFFD"},
      {"0A 02 FF 00", Bytes, "FF 00"},
      {"0A 02 61", Text, "end of data"},
      {"0A FF FF FF FF 0F 61", Text, "end of data"},
      {"08 01", Text, "bad wire"},
      // What is passed over: a group with one inside, and every other form.
      {"08 80 80 80 80 80 80 80 80 80 01 10 05", Skip, "2"},
      {"09 01 02 03 04 05 06 07 08 10 05", Skip, "2"},
      {"0A 02 61 62 10 05", Skip, "2"},
      {"0B 13 0A 01 61 14 18 01 0C 10 05", Skip, "2"},
      {"0D 01 02 03 04 10 05", Skip, "2"},
      {"0D 01 02 03", Skip, "end of data"},
      {"0B 10 01", Skip, "bad wire"},
      {"0B 14", Skip, "bad wire"},
      {"0B 00 0C", Skip, "Invalid field in source data: 0"},
      {"0E 01", Skip, "bad wire"},
      {"0A 05 61 62", Skip, "truncated"},
      // Headers.
      {"00 01", Int, "Invalid field in source data: 0"},
      {"01", Int, "Invalid field in source data: 0"},
      {"0C", Int, "token"},
      {"80 80 80 80 10 01", Int, "number overflow"},
      {"88 80 80 80 00 05", Int, "5"},
  };
  for (const Case& test : cases) {
    const std::string bytes = FromHex(test.bytes);
    ProtoInput in(bytes);
    std::string result;
    // The header is read inside the try because some rows fail right there. A thrown message takes
    // the place of the value, so a row that expects an error also fails if reading succeeds.
    try {
      EXPECT_NE(in.ReadFieldHeader(), 0u) << test.bytes;
      result = test.read(in);
    } catch (const WireError& error) {
      result = error.what();
    }
    EXPECT_EQ(result, test.result) << test.bytes;
  }
}

}  // namespace
}  // namespace veskel
