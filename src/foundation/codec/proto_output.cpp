#include "foundation/codec/proto_output.h"

#include <algorithm>

namespace veskel {

ProtoOutput::ProtoOutput(size_t estimate)
    : buffer_(new char[estimate]), start_(buffer_.get() + estimate), end_(start_) {}

void ProtoOutput::Grow(size_t count) {
  const size_t size = Size();
  const auto capacity = static_cast<size_t>(end_ - buffer_.get());
  const size_t larger = std::max(2 * capacity, size + count);
  std::unique_ptr<char[]> buffer(new char[larger]);
  char* const end = buffer.get() + larger;
  std::memcpy(end - size, start_, size);
  buffer_ = std::move(buffer);
  start_ = end - size;
  end_ = end;
}

}  // namespace veskel
