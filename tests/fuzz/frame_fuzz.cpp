// Arbitrary bytes from a peer: they give frames or a FrameError, the same however they are cut, and
// what could be read can be written and read again.
#include <cstdint>
#include <cstdlib>
#include <string>
#include <vector>

#include "net/transport/frames.h"
#include "records/record.h"

namespace {

using namespace vorn;

// Feeds the stream to a splitter in pieces of pieceSize bytes, which must be above 0 for the loop
// to end, and takes out all finished bodies after each piece. A FrameError ends it and leaves
// "refused" as the last entry, so comparing two results also compares whether, and after how many
// bodies, the stream was refused.
std::vector<std::string> BodiesOf(std::string_view stream, size_t pieceSize) {
  std::vector<std::string> bodies;
  FrameSplitter splitter;
  try {
    for (size_t at = 0; at < stream.size(); at += pieceSize) {
      splitter.Append(stream.substr(at, pieceSize));
      while (auto body = splitter.NextBody()) bodies.push_back(std::move(*body));
    }
  } catch (const FrameError&) {
    bodies.emplace_back("refused");
  }
  return bodies;
}

// A body that cannot be read is a valid outcome. One that can be read must keep its header and
// payload when it is written, split and read again.
template <class Read, class Write>
void ReadAndWrite(std::string_view body, Read read, Write write) {
  decltype(read(body)) message;
  try {
    message = read(body);
  } catch (const FrameError&) {
    return;
  }
  // This stands outside the try: a FrameError here, or no body for at(0), is a failure and ends
  // the process.
  const auto again = read(BodiesOf(write(message.header, message.payload), 1 << 20).at(0));
  if (again.payload != message.payload || !veskel::Equal(again.header, message.header))
    std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view stream(reinterpret_cast<const char*>(data), size);
  // One piece of size + 1 bytes holds the whole stream and is not 0 for an empty one. The other
  // cut uses pieces of 1 to 7 bytes.
  std::vector<std::string> bodies = BodiesOf(stream, size + 1);
  if (bodies != BodiesOf(stream, size % 7 + 1)) std::abort();

  // The raw input is tried as a body too, so the readers get it even if the splitter refuses it.
  bodies.emplace_back(stream);
  for (const std::string& body : bodies) {
    ReadAndWrite(body, ReadReplyFrame, WriteReplyFrame);
    ReadAndWrite(body, ReadRequestFrame, WriteRequestFrame);
  }
  return 0;
}
