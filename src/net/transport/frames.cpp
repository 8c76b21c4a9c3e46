/*
 * Turns messages into frames and back. A frame is a length of four bytes, highest first, and a
 * body: the header's length, the header and the payload. FrameSplitter gathers incoming bytes and
 * gives out whole bodies, which the Read functions then take apart. Malformed input surfaces as
 * FrameError, into which wire and gzip errors are translated.
 */
#include "net/transport/frames.h"

#include <cstdint>
#include <utility>

#include "foundation/codec/wire_error.h"
#include "records/record.h"
#include "system/compression/gzip.h"

namespace vorn {
namespace {

constexpr size_t kLengthBytes = 4;

void AppendLength(std::string& bytes, size_t length) {
  // The cast keeps the lowest eight bits of each shift: 300 becomes 0, 0, 1, 44.
  for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(length >> shift);
}

// Unsigned, so that a negative length is one that is too large.
size_t ReadLength(std::string_view bytes) {
  size_t length = 0;
  for (const char byte : bytes.substr(0, kLengthBytes)) {
    // Without the cast a byte from 0x80 up would be negative where char is signed, and would spoil
    // the higher bits.
    length = length << 8 | static_cast<uint8_t>(byte);
  }
  return length;
}

std::string WriteFrame(std::string_view header, std::string_view payload) {
  std::string frame;
  frame.reserve(2 * kLengthBytes + header.size() + payload.size());
  // Counts the header's length field but not itself: a header of 10 bytes and a payload of 20 give
  // 34, in a frame of 38.
  AppendLength(frame, kLengthBytes + header.size() + payload.size());
  AppendLength(frame, header.size());
  frame.append(header).append(payload);
  return frame;
}

// Gives the payload.
template <class Header>
std::string_view ReadHeader(std::string_view body, Header& header) {
  // The size is checked first, or the subtraction would wrap around.
  if (body.size() < kLengthBytes || ReadLength(body) > body.size() - kLengthBytes) {
    throw FrameError("The frame is shorter than its header");
  }
  const size_t length = ReadLength(body);
  bool truncated = false;
  try {
    header = veskel::FromBytes<Header>(body.substr(kLengthBytes, length), &truncated);
  } catch (const veskel::WireError& error) {
    throw FrameError(error.what());
  }
  if (truncated) throw FrameError("The header is cut off");
  // A view into `body`, valid no longer than the bytes behind it.
  return body.substr(kLengthBytes + length);
}

}  // namespace

std::string WriteRequestFrame(const network::ClientServerMessageHeader& header,
                              std::string_view payload) {
  return WriteFrame(veskel::ToBytes(header), payload);
}

std::string WriteReplyFrame(const network::ServerClientMessageHeader& header,
                            std::string_view payload) {
  const std::string headerBytes = veskel::ToBytes(header);
  return header.compressed ? WriteFrame(headerBytes, Gzip(payload))
                           : WriteFrame(headerBytes, payload);
}

NetworkRequest ReadRequestFrame(std::string_view body) {
  NetworkRequest request;
  request.payload = ReadHeader(body, request.header);
  return request;
}

NetworkResponse ReadReplyFrame(std::string_view body) {
  NetworkResponse reply;
  const std::string_view payload = ReadHeader(body, reply.header);
  try {
    reply.payload =
        reply.header.compressed ? Gunzip(payload, kMaxFrameBytes) : std::string(payload);
  } catch (const GzipError& error) {
    throw FrameError(error.what());
  }
  return reply;
}

void FrameSplitter::Append(std::string_view bytes) {
  // Drops the bodies already given out and resets taken_ with them, so that it still points at the
  // first unread byte.
  buffer_.erase(0, std::exchange(taken_, 0));
  buffer_.append(bytes);
}

std::optional<std::string> FrameSplitter::NextBody() {
  const std::string_view rest = std::string_view(buffer_).substr(taken_);
  if (rest.size() < kLengthBytes) return std::nullopt;
  const size_t length = ReadLength(rest);
  // Checked before the body has arrived, so that nobody waits for an oversized one.
  if (length > maxBytes) throw FrameError("A frame of " + std::to_string(length) + " bytes");
  // taken_ hasn't moved, so the next call reads the same length again, with more bytes behind it.
  if (rest.size() - kLengthBytes < length) return std::nullopt;
  taken_ += kLengthBytes + length;
  return std::string(rest.substr(kLengthBytes, length));
}

}  // namespace vorn
