/*
 * Moves one position through the buffer: a header read sets number_ and wireType_, and the value
 * read, skip or EnterBlock that follows goes by that wire type to decide which bytes to take. A
 * record with a length in front narrows end_, so the bounds checks then hold for that record
 * alone. LeaveBlock restores the outer bounds from the Block that EnterBlock returned, so blocks
 * must be left in the reverse order of entering. A failure throws from the middle of a read, and
 * the position may already have moved by then.
 */
#include "foundation/codec/proto_input.h"

#include <array>
#include <bit>
#include <cstring>
#include <stdexcept>

#include "foundation/codec/wire_error.h"
#include "foundation/text/utf8.h"

namespace veskel {
namespace {

// The wire format stores fixed-width values lowest byte first, and ReadFixed copies them with
// memcpy without swapping.
static_assert(std::endian::native == std::endian::little, "fixed-width values are copied as is");

[[noreturn]] void FailWire() {
  throw WireError("bad wire");
}
[[noreturn]] void FailEnd() {
  throw WireError("end of data");
}
[[noreturn]] void FailOverflow() {
  throw WireError("number overflow");
}
[[noreturn]] void FailBlock() {
  throw WireError("Sub-message not read correctly");
}
[[noreturn]] void FailDepth() {
  throw WireError("Nested too deeply");
}

}  // namespace

void ProtoInput::ReadTag() {
  Accept({ReadVarint32(false), 0});
  if (number_ == 0) throw WireError("Invalid field in source data: 0");
}

// Takes what ReadFieldHeader can't settle by peeking: a long tag, a single last byte, number 0 or
// the end of a group. An end tag must match the open group, and it is consumed before 0 is
// returned.
uint32_t ProtoInput::ReadAnyHeader() {
  if (position_ == end_) FailBlock();  // inside a group
  ReadTag();
  if (wireType_ == WireType::EndGroup) {
    if (group_ == 0) throw WireError("token");
    if (group_ != number_) throw WireError("Wrong group was ended");
    return 0;
  }
  return number_;
}

bool ProtoInput::ReadAnyListHeader(uint32_t number) {
  if (position_ == end_) return false;
  const char* const start = position_;
  const Tag next{ReadVarint32(false), 0};
  if (next.Number() == number && next.Type() != WireType::EndGroup) {
    Accept(next);
    return true;
  }
  // Without a match the tag stays unread and number_ and wireType_ keep their values, so
  // ReadFieldHeader can take the same tag next.
  position_ = start;
  return false;
}

// Each byte carries 7 bits, the lowest first, and a high bit that says more follow: AC 02 gives
// 0x2C | 2 << 7 = 300.
uint32_t ProtoInput::ReadLongVarint32(bool acceptNegative) {
  const size_t left = Left();
  uint32_t value = 0;
  for (size_t i = 0; i < 5; ++i) {
    if (i == left) FailEnd();
    const uint8_t byte = ByteAt(i);
    // Four bytes have filled 28 bits, so a fifth above 0x0F doesn't fit in 32 and can only belong
    // to a negative number.
    if (i == 4 && byte > 0x0F) break;
    value |= static_cast<uint32_t>(byte & 0x7F) << (7 * i);
    if (byte < 0x80) {
      position_ += i + 1;
      return value;
    }
  }
  // A negative number is written with its sign extended to 64 bits.
  static constexpr char kNegativeEnd[] = "\xFF\xFF\xFF\xFF\x01";
  const uint8_t fifth = ByteAt(4);
  if (acceptNegative && fifth >= 0xF0 && left >= 10 &&
      std::memcmp(position_ + 5, kNegativeEnd, 5) == 0) {
    value |= static_cast<uint32_t>(fifth) << 28;
    position_ += 10;
    return value;
  }
  FailOverflow();
}

uint64_t ProtoInput::ReadVarint64() {
  const size_t left = Left();
  uint64_t value = 0;
  for (size_t i = 0; i < 10; ++i) {
    if (i == left) FailEnd();
    const uint8_t byte = ByteAt(i);
    // Nine bytes have filled 63 bits, which leaves room for a single bit in the tenth.
    if (i == 9 && byte > 1) break;
    value |= static_cast<uint64_t>(byte & 0x7F) << (7 * i);
    if (byte < 0x80) {
      position_ += i + 1;
      return value;
    }
  }
  FailOverflow();
}

template <class Unsigned>
Unsigned ProtoInput::ReadFixed() {
  if (Left() < sizeof(Unsigned)) FailEnd();
  Unsigned value;
  std::memcpy(&value, position_, sizeof value);
  position_ += sizeof value;
  return value;
}

int32_t ProtoInput::ReadFixedInt() {
  if (wireType_ == WireType::Fixed32) return static_cast<int32_t>(ReadFixed<uint32_t>());
  if (wireType_ != WireType::Fixed64) FailWire();
  const auto value = static_cast<int64_t>(ReadFixed<uint64_t>());
  // Narrowing must not change the value: 2147483648 would turn into -2147483648 and is refused.
  if (value != static_cast<int32_t>(value)) FailOverflow();
  return static_cast<int32_t>(value);
}

uint32_t ProtoInput::ReadFixedUint() {
  if (wireType_ == WireType::Fixed32) return ReadFixed<uint32_t>();
  if (wireType_ != WireType::Fixed64) FailWire();
  const auto value = ReadFixed<uint64_t>();
  if (value > UINT32_MAX) FailOverflow();
  return static_cast<uint32_t>(value);
}

int64_t ProtoInput::ReadLong() {
  // The cast to a signed type extends the sign: FF FF FF FF becomes -1, where ReadUlong would give
  // 4294967295.
  if (wireType_ == WireType::Fixed32) return static_cast<int32_t>(ReadFixed<uint32_t>());
  return static_cast<int64_t>(ReadUlong());
}

int64_t ProtoInput::ReadLongZ() {
  if (wireType_ != WireType::Varint) return ReadLong();
  const uint64_t value = ReadVarint64();
  // The lowest bit holds the sign. For 3 this is 1 ^ (all bits set) = -2, for 4 it is 2 ^ 0 = 2.
  return static_cast<int64_t>((value >> 1) ^ (~(value & 1) + 1));
}

uint64_t ProtoInput::ReadUlong() {
  switch (wireType_) {
    case WireType::Varint:
      return ReadVarint64();
    case WireType::Fixed32:
      return ReadFixed<uint32_t>();
    case WireType::Fixed64:
      return ReadFixed<uint64_t>();
    default:
      FailWire();
  }
}

float ProtoInput::ReadFloat() {
  if (wireType_ == WireType::Fixed32) return std::bit_cast<float>(ReadFixed<uint32_t>());
  return static_cast<float>(ReadDouble());
}

double ProtoInput::ReadDouble() {
  switch (wireType_) {
    case WireType::Fixed64:
      return std::bit_cast<double>(ReadFixed<uint64_t>());
    case WireType::Fixed32:
      return std::bit_cast<float>(ReadFixed<uint32_t>());
    default:
      FailWire();
  }
}

bool ProtoInput::ReadBool() {
  const uint32_t value = ReadUint();
  if (value > 1) throw WireError("Unexpected boolean value");
  return value != 0;
}

std::string_view ProtoInput::ReadBytes() {
  if (wireType_ != WireType::String) FailWire();
  const uint32_t length = ReadVarint32(false);
  if (length > Left()) FailEnd();
  const std::string_view bytes(position_, length);
  position_ += length;
  return bytes;
}

void ProtoInput::ReadString(std::string& to) {
  const std::string_view bytes = ReadBytes();
  if (vorn::IsUtf8(bytes)) {
    to.assign(bytes);
  } else {
    to = vorn::RepairUtf8(bytes);
  }
}

void ProtoInput::SkipAny() {
  switch (wireType_) {
    case WireType::Varint:
      ReadVarint64();
      return;
    case WireType::Fixed64:
      ReadFixed<uint64_t>();
      return;
    case WireType::Fixed32:
      ReadFixed<uint32_t>();
      return;
    case WireType::String: {
      const uint32_t length = ReadVarint32(false);
      if (length <= Left()) {
        position_ += length;
        return;
      }
      // Inside a record a length beyond the end is damage. At the top level the jump to end_ makes
      // the next ReadFieldHeader return 0.
      if (depth_ > 0) FailBlock();
      truncated_ = true;
      position_ = end_;
      return;
    }
    case WireType::StartGroup:
      SkipGroup();
      return;
    default:
      FailWire();
  }
}

// Groups inside groups are kept on a list of their own: input must not decide how deep we recurse.
void ProtoInput::SkipGroup() {
  std::array<uint32_t, kMaxDepth> open;
  // Levels already entered count towards kMaxDepth, so the list is used only from this index on.
  const auto outside = static_cast<size_t>(depth_);
  size_t depth = outside;
  for (;;) {
    if (wireType_ == WireType::StartGroup) {
      if (depth == open.size()) FailDepth();
      open[depth++] = number_;
    } else if (wireType_ == WireType::EndGroup) {
      // There is an open group here: the loop starts with a StartGroup and ends as soon as depth
      // is back at outside.
      if (open[--depth] != number_) FailWire();
      if (depth == outside) break;
    } else if (wireType_ == WireType::String) {
      // Unlike Skip, this throws for a cut-off text even at the top level, so a group is never
      // left half passed over.
      ReadBytes();
    } else {
      Skip();
    }
    if (position_ == end_) FailWire();
    ReadTag();
  }
  wireType_ = WireType::None;
}

ProtoInput::Block ProtoInput::EnterBlock() {
  const Block outer{end_, group_};
  if (++depth_ > kMaxDepth) FailDepth();
  if (wireType_ == WireType::String) {
    const uint32_t length = ReadVarint32(false);
    if (length > Left()) FailBlock();
    end_ = position_ + length;
    group_ = 0;
  } else if (wireType_ == WireType::StartGroup) {
    // A group has no length, so end_ stays that of the outer block and the end tag closes the
    // group.
    group_ = number_;
  } else {
    FailWire();
  }
  return outer;
}

void ProtoInput::LeaveBlock(const Block& block) {
  // A record with a length must be read to its last byte, or the outer block would go on in the
  // middle of it.
  if (group_ == 0 && position_ != end_) FailBlock();
  end_ = block.outerEnd;
  group_ = block.outerGroup;
  wireType_ = WireType::None;
  --depth_;
}

// Runs ahead on a copy, so this reader stays at the first element. An element is counted before it
// is skipped, so the result is at least 1 and includes a damaged one.
size_t ProtoInput::CountList() const {
  ProtoInput ahead = *this;
  size_t count = 0;
  try {
    do {
      ++count;
      const char* line = ahead.position_;
      ahead.Skip();
      // The way from one element to the next leads through memory that nothing has read yet.
      for (; line < ahead.position_; line += 64) __builtin_prefetch(line + 512);
    } while (ahead.ReadListHeader(number_));
  } catch (const WireError&) {
    // The damage is reported when the element itself is read.
  }
  return count;
}

void ProtoInput::Charge(size_t memory) {
  constexpr size_t kBase = size_t{64} << 20;
  constexpr size_t kForEachByte = 48;
  charged_ += memory;
  if (charged_ > memoryLimit_) throw std::length_error("Decoding takes too much memory.");
  // The allowance grows with the input: 1 MiB of it may take 64 + 48 = 112 MiB.
  if (charged_ > kBase + kForEachByte * inputSize_) throw WireError("Too many records");
}

}  // namespace veskel
