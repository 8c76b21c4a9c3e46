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

  // How many elements the list has whose first element is the current field.
  size_t CountList() const;

  // Counts memory that decoding takes. A few bytes can ask for a large record again and again, so
  // the total has a limit that real data never comes near.
  void Charge(size_t memory);

  bool Truncated() const { return truncated_; }

 private:
  template <class Unsigned>
  Unsigned ReadFixed();
  uint64_t ReadVarint64();
  uint32_t ReadVarint32(bool acceptNegative);
  uint32_t ReadHeaderSlow();
  size_t Left() const { return static_cast<size_t>(end_ - position_); }
  void SkipGroup();

  const char* position_;
  const char* end_;  // of the current block
  size_t inputSize_;
  size_t charged_ = 0;
  uint32_t number_ = 0;
  uint32_t group_ = 0;  // the number of the group that the current block is, 0 for none
  int depth_ = 0;
  WireType wireType_ = WireType::None;
  bool truncated_ = false;
};

inline uint32_t ProtoInput::ReadFieldHeader() {
  // Nearly every field has a tag of one or two bytes and is no group.
  if (Left() >= 2) {
    const auto first = static_cast<uint8_t>(position_[0]);
    const auto second = static_cast<uint8_t>(position_[1]);
    uint32_t tag = 0;
    int length = 0;
    if (first < 0x80) {
      tag = first;
      length = 1;
    } else if (second < 0x80) {
      tag = (first & 0x7Fu) | static_cast<uint32_t>(second) << 7;
      length = 2;
    }
    if (tag >= 8 && (tag & 7) != static_cast<uint32_t>(WireType::EndGroup)) {
      position_ += length;
      number_ = tag >> 3;
      wireType_ = static_cast<WireType>(tag & 7);
      return number_;
    }
  }
  return ReadHeaderSlow();
}

}  // namespace veskel
