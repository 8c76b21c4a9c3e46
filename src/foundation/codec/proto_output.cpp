/*
 * Grows the writer's storage chunk by chunk and joins the chunks, newest first, into one string.
 */
#include "foundation/codec/proto_output.h"

#include <algorithm>

namespace veskel {

void ProtoOutput::AddChunk(size_t count) {
  constexpr size_t kSmallest = 1024, kLargest = 64 * 1024;
  // The view must be taken before start_ and end_ move to the new chunk, as GetBytes reads it
  // later.
  if (!chunks_.empty()) chunks_.back().written = {start_, end_};
  sizeBehind_ = Size();
  const size_t size = std::max(count, std::clamp(sizeBehind_, kSmallest, kLargest));
  chunks_.push_back({std::unique_ptr<char[]>(new char[size]), {}});
  front_ = chunks_.back().bytes.get();
  start_ = end_ = front_ + size;
}

std::string ProtoOutput::GetBytes() const {
  std::string bytes;
  bytes.reserve(Size());
  bytes.append(start_, end_);
  for (size_t i = chunks_.size(); i-- > 1;) bytes.append(chunks_[i - 1].written);
  return bytes;
}

}  // namespace veskel
