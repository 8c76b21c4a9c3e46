/*
 * Checks the protobuf writer, first byte by byte for each kind of value, then with a message too
 * large for one piece of its memory. The large one is read back with ProtoInput, which shows that
 * the writer works from back to front: what was written last is read first.
 */
#include "foundation/codec/proto_output.h"

#include <gtest/gtest.h>

#include <string>

#include "foundation/codec/hex_bytes.h"
#include "foundation/codec/proto_input.h"

namespace veskel {
namespace {

TEST(ProtoOutput, WritesEveryForm) {
  struct Case {
    void (*write)(ProtoOutput& out);
    const char* bytes;
  };
  // The type of the argument picks the form. A negative int takes ten bytes, as if it were 64 bits
  // wide, while WriteZ keeps small negatives short: -1 becomes 1 and 1 becomes 2. Zeros and empty
  // strings are written too. The last row has the largest field number, 2^29 - 1, whose header
  // needs five bytes.
  const Case cases[] = {
      {[](ProtoOutput& out) { out.Write(1, 150); }, "08 96 01"},
      {[](ProtoOutput& out) { out.Write(1, 0u); }, "08 00"},
      {[](ProtoOutput& out) { out.Write(1, -1); }, "08 FF FF FF FF FF FF FF FF FF 01"},
      {[](ProtoOutput& out) { out.Write(1, INT64_MIN); }, "08 80 80 80 80 80 80 80 80 80 01"},
      {[](ProtoOutput& out) { out.Write(1, UINT32_MAX); }, "08 FF FF FF FF 0F"},
      {[](ProtoOutput& out) { out.WriteZ(1, -1); }, "08 01"},
      {[](ProtoOutput& out) { out.WriteZ(1, 1); }, "08 02"},
      {[](ProtoOutput& out) { out.WriteZ(1, INT32_MIN); }, "08 FF FF FF FF 0F"},
      {[](ProtoOutput& out) { out.WriteZ(1, INT64_MAX); }, "08 FE FF FF FF FF FF FF FF FF 01"},
      {[](ProtoOutput& out) { out.Write(13, true); }, "68 01"},
      {[](ProtoOutput& out) { out.Write(4, 1.0f); }, "25 00 00 80 3F"},
      {[](ProtoOutput& out) { out.Write(4, 1.0); }, "21 00 00 00 00 00 00 F0 3F"},
      {[](ProtoOutput& out) { out.Write(3, ""); }, "1A 00"},
      {[](ProtoOutput& out) { out.Write(3, "ab"); }, "1A 02 61 62"},
      {[](ProtoOutput& out) { out.Write(536870911, 1); }, "F8 FF FF FF 0F 01"},
  };
  for (const Case& test : cases) {
    ProtoOutput out;
    test.write(out);
    EXPECT_EQ(ToHex(out.GetBytes()), test.bytes);
  }
}

// More than one piece of the writer's memory, with a record that reaches over all of them.
TEST(ProtoOutput, JoinsWhatIsLargerThanItsPieces) {
  ProtoOutput out;
  const std::string text(100'000, 'x');
  for (int i = 0; i < 5; ++i) out.Write(1, text);
  // Closing from size 0 puts all that was written so far into field 2. The header follows its
  // contents in time, so the length is known by then.
  out.CloseBlock(2, 0);
  out.Write(3, 7);

  const std::string bytes = out.GetBytes();
  EXPECT_EQ(bytes.size(), out.Size());
  ProtoInput in(bytes);
  ASSERT_EQ(in.ReadFieldHeader(), 3u);
  EXPECT_EQ(in.ReadInt(), 7);
  ASSERT_EQ(in.ReadFieldHeader(), 2u);
  const ProtoInput::Block outer = in.EnterBlock();
  for (int i = 0; i < 5; ++i) {
    ASSERT_EQ(in.ReadFieldHeader(), 1u);
    EXPECT_EQ(in.ReadBytes(), text);
  }
  // Inside the block 0 means the end of the block, though here also that of the data.
  EXPECT_EQ(in.ReadFieldHeader(), 0u);
  in.LeaveBlock(outer);
  EXPECT_EQ(in.ReadFieldHeader(), 0u);
}

}  // namespace
}  // namespace veskel
