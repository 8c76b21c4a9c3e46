// Writes the protobuf wire format back to front: the last field first, a nested record's body
// before its length. So each length is known when its turn comes, and nothing moves twice.
#pragma once

#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/codec/proto_input.h"

namespace veskel {

class ProtoOutput {
 public:
  // One whole field. A negative int takes ten bytes; the forms with Z are zigzag-encoded.
  void Write(uint32_t number, int32_t value) { Write(number, static_cast<int64_t>(value)); }
  void Write(uint32_t number, uint32_t value) { Write(number, static_cast<uint64_t>(value)); }
  void Write(uint32_t number, int64_t value) { Write(number, static_cast<uint64_t>(value)); }
  void Write(uint32_t number, uint64_t value) {
    Reserve(kMaxHeader + kMaxVarint);
    PutVarint(value);
    PutHeader(number, WireType::Varint);
  }
  void WriteZ(uint32_t number, int32_t value) {
    Write(number, (static_cast<uint32_t>(value) << 1) ^ static_cast<uint32_t>(value >> 31));
  }
  void WriteZ(uint32_t number, int64_t value) {
    Write(number, (static_cast<uint64_t>(value) << 1) ^ static_cast<uint64_t>(value >> 63));
  }
  void Write(uint32_t number, bool value) { Write(number, static_cast<uint64_t>(value)); }
  void Write(uint32_t number, float value) { WriteFixed(number, WireType::Fixed32, value); }
  void Write(uint32_t number, double value) { WriteFixed(number, WireType::Fixed64, value); }
  void Write(uint32_t number, std::string_view text) {
    Reserve(kMaxHeader + kMaxVarint + text.size());
    start_ -= text.size();
    if (!text.empty()) std::memcpy(start_, text.data(), text.size());
    PutVarint(text.size());
    PutHeader(number, WireType::String);
  }
  void Write(uint32_t number, const char* text) { Write(number, std::string_view(text)); }

  // A nested record: what was written since `sizeBefore` = Size() becomes the body of the field.
  void CloseBlock(uint32_t number, size_t sizeBefore) {
    const size_t length = Size() - sizeBefore;
    Reserve(kMaxHeader + kMaxVarint);
    PutVarint(length);
    PutHeader(number, WireType::String);
  }

  size_t Size() const { return sizeBehind_ + static_cast<size_t>(end_ - start_); }
  std::string GetBytes() const;

 private:
  static constexpr size_t kMaxHeader = 5;
  static constexpr size_t kMaxVarint = 10;

  void Reserve(size_t count) {
    if (static_cast<size_t>(start_ - front_) < count) AddChunk(count);
  }
  void AddChunk(size_t count);

  void PutVarint(uint64_t value) {
    if (value < 0x80) {
      *--start_ = static_cast<char>(value);
      return;
    }
    int length = 1;
    for (uint64_t rest = value >> 7; rest != 0; rest >>= 7) ++length;
    start_ -= length;
    char* to = start_;
    for (; value >= 0x80; value >>= 7) *to++ = static_cast<char>(value | 0x80);
    *to = static_cast<char>(value);
  }
  void PutHeader(uint32_t number, WireType type) {
    PutVarint(uint64_t{number} << 3 | static_cast<uint64_t>(type));
  }
  template <class Value>
  void WriteFixed(uint32_t number, WireType type, Value value) {
    Reserve(kMaxHeader + sizeof value);
    start_ -= sizeof value;
    std::memcpy(start_, &value, sizeof value);
    PutHeader(number, type);
  }

  // What is written lies in chunks, the last one first. The current one is filled from `end_` down
  // to `start_` and goes on to `front_`.
  struct Chunk {
    std::unique_ptr<char[]> bytes;
    std::string_view written;
  };
  std::vector<Chunk> chunks_;
  size_t sizeBehind_ = 0;  // of all chunks but the current one
  char* front_ = nullptr;
  char* start_ = nullptr;
  char* end_ = nullptr;
};

}  // namespace veskel
