// The messages between client and gateway as bytes, for both ends. Lengths are big-endian:
//
//   4 bytes: length of the body | body = 4 bytes: length of the header | header | payload
#pragma once

#include <cstddef>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/transport/network.h"
#include "records/net/transport.h"

namespace vorn {

// Of a body, and of a payload when it is unpacked.
inline constexpr size_t kMaxFrameBytes = 64 << 20;

// Nothing more can be trusted that comes over that connection.
class FrameError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct NetworkRequest {
  network::ClientServerMessageHeader header;
  std::string payload;
};

// Whole frames. The payload of a reply is packed if its header says so.
std::string WriteRequestFrame(const network::ClientServerMessageHeader& header,
                              std::string_view payload);
std::string WriteReplyFrame(const network::ServerClientMessageHeader& header,
                            std::string_view payload);

// From the body of a frame. They throw FrameError, and nothing else, for bad bytes.
NetworkRequest ReadRequestFrame(std::string_view body);
NetworkResponse ReadReplyFrame(std::string_view body);

// Finds the frames in a stream, however that is cut. It holds only bytes that have really come.
class FrameSplitter {
 public:
  void Append(std::string_view bytes);
  // None while the next frame isn't whole. Throws FrameError for a length that can't be.
  std::optional<std::string> NextBody();
  bool HasPart() const { return taken_ < buffer_.size(); }  // of the next frame

  size_t maxBytes = kMaxFrameBytes;  // of a frame

 private:
  std::string buffer_;
  size_t taken_ = 0;  // from its start
};

}  // namespace vorn
