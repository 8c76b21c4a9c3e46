// Reads the protobuf wire format from one buffer in memory, value by value. It accepts several wire
// types for one number, refuses packed lists, and skips what the caller doesn't know. Every failure
// is a WireError; no input makes it read outside the buffer or recurse without limit.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace veskel {

enum class WireType : uint8_t {
  Varint = 0,
  Fixed64 = 1,
  String = 2,
  StartGroup = 3,
  EndGroup = 4,
  Fixed32 = 5,
  None = 255,  // no field has been read yet
};

class ProtoInput {
 public:
  // How deep records and unknown groups may nest.
  static constexpr int kMaxDepth = 100;

  explicit ProtoInput(std::string_view bytes)
      : position_(bytes.data()), end_(bytes.data() + bytes.size()), inputSize_(bytes.size()) {}

  // The next field's number, or 0 at the end of the current record.
  uint32_t ReadFieldHeader();

  // Steps onto the next field when it has this number: the next element of a list.
  bool ReadListHeader(uint32_t number);

  // The current field's value. ReadInt and ReadLong read plain numbers, the forms with Z zigzag
  // ones; a number that arrives in fixed width is taken as it stands by both.
  int32_t ReadInt();
  int32_t ReadIntZ();
  uint32_t ReadUint();
  int64_t ReadLong();
  int64_t ReadLongZ();
  uint64_t ReadUlong();
  float ReadFloat();
  double ReadDouble();
  bool ReadBool();
  std::string_view ReadBytes();      // points into the input
  void ReadString(std::string& to);  // malformed UTF-8 becomes U+FFFD

  // Passes over the current field. A cut-off text at the top level ends the input: the fields read
  // so far stand, and Truncated() tells.
  void Skip();

  // A nested record: Enter the current field, read fields until ReadFieldHeader gives 0, Leave.
  struct Block {
    const char* outerEnd;
    uint32_t outerGroup;
  };
  Block EnterBlock();
  void LeaveBlock(const Block& block);
  // Whether no record may be entered here: one that is skipped instead costs only itself.
  bool IsDeepest() const { return depth_ == kMaxDepth; }

  // Whether the current field, a text or a record, has its length in front.
  bool HasLength() const { return wireType_ == WireType::String; }

  // How many elements the list has whose first element is the current field.
  size_t CountList() const;

  // Counts memory that decoding takes. A few bytes can ask for a large record again and again, so
  // the total has a limit that real data never comes near.
  void Charge(size_t memory);
  size_t Charged() const { return charged_; }
  // A further limit, whatever the size of the input. Beyond it Charge throws std::length_error.
  void LimitMemory(size_t bytes) { memoryLimit_ = bytes; }

  const char* Position() const { return position_; }
  bool Truncated() const { return truncated_; }

 private:
  struct Tag {
    uint32_t value;
    uint32_t length;  // that is still to be passed
    uint32_t Number() const { return value >> 3; }
    WireType Type() const { return static_cast<WireType>(value & 7); }
  };
  Tag PeekTag() const;  // its length is 0 when it has more than the usual one or two bytes
  void Accept(Tag tag);
  void ReadTag();

  uint32_t ReadAnyHeader();
  bool ReadAnyListHeader(uint32_t number);
  uint32_t ReadVarint32(bool acceptNegative);
  uint32_t ReadLongVarint32(bool acceptNegative);
  uint64_t ReadVarint64();
  template <class Unsigned>
  Unsigned ReadFixed();
  int32_t ReadFixedInt();
  uint32_t ReadFixedUint();
  bool SkipText();  // a short one; false when the field is anything else
  void SkipAny();
  void SkipGroup();

  size_t Left() const { return static_cast<size_t>(end_ - position_); }
  uint8_t ByteAt(size_t place) const { return static_cast<uint8_t>(position_[place]); }

  const char* position_;
  const char* end_;  // of the current block
  size_t inputSize_;
  size_t charged_ = 0;
  size_t memoryLimit_ = SIZE_MAX;
  uint32_t number_ = 0;
  uint32_t group_ = 0;  // the number of the group that the current block is, 0 for none
  int depth_ = 0;
  WireType wireType_ = WireType::None;
  bool truncated_ = false;
};

// What most of the data consists of is read in place, anything longer or rarer by the functions of
// the source file.

inline ProtoInput::Tag ProtoInput::PeekTag() const {
  if (Left() < 2) return {0, 0};
  if (ByteAt(0) < 0x80) return {ByteAt(0), 1};
  if (ByteAt(1) < 0x80) return {(ByteAt(0) & 0x7Fu) | uint32_t{ByteAt(1)} << 7, 2};
  return {0, 0};
}

inline void ProtoInput::Accept(Tag tag) {
  position_ += tag.length;
  number_ = tag.Number();
  wireType_ = tag.Type();
}

inline uint32_t ProtoInput::ReadFieldHeader() {
  if (position_ == end_ && group_ == 0) return 0;
  const Tag tag = PeekTag();
  if (tag.Number() == 0 || tag.Type() == WireType::EndGroup) return ReadAnyHeader();
  Accept(tag);
  return number_;
}

inline bool ProtoInput::ReadListHeader(uint32_t number) {
  const Tag tag = PeekTag();
  if (tag.length == 0) return ReadAnyListHeader(number);
  if (tag.Number() != number || tag.Type() == WireType::EndGroup) return false;
  Accept(tag);
  return true;
}

inline bool ProtoInput::SkipText() {
  if (wireType_ != WireType::String || position_ == end_ || ByteAt(0) >= 0x80) return false;
  const size_t size = 1u + ByteAt(0);
  if (size > Left()) return false;
  position_ += size;
  return true;
}

inline uint32_t ProtoInput::ReadVarint32(bool acceptNegative) {
  if (position_ != end_ && ByteAt(0) < 0x80) return static_cast<uint8_t>(*position_++);
  return ReadLongVarint32(acceptNegative);
}

inline void ProtoInput::Skip() {
  if (!SkipText()) SkipAny();
}

inline int32_t ProtoInput::ReadInt() {
  if (wireType_ != WireType::Varint) return ReadFixedInt();
  return static_cast<int32_t>(ReadVarint32(true));
}

inline int32_t ProtoInput::ReadIntZ() {
  if (wireType_ != WireType::Varint) return ReadFixedInt();
  const uint32_t value = ReadVarint32(true);
  return static_cast<int32_t>((value >> 1) ^ (~(value & 1) + 1));
}

inline uint32_t ProtoInput::ReadUint() {
  return wireType_ == WireType::Varint ? ReadVarint32(false) : ReadFixedUint();
}

}  // namespace veskel
