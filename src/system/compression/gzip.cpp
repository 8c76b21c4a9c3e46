/*
 * Packs and unpacks whole byte strings in memory through zlib. Both directions lay a z_stream over
 * the input, then repeat one shared step that runs deflate or inflate into a 32 KiB block and
 * appends what came out, until zlib reports the end of the stream. A guard made right after a
 * successful init frees zlib's state on every way out, exceptions included.
 */
#include "system/compression/gzip.h"

#define ZLIB_CONST
#include <zlib.h>

#include <array>
#include <limits>
#include <memory>

namespace vorn {
namespace {

constexpr int kGzipWindowBits = MAX_WBITS + 16;  // zlib's way to ask for the gzip wrapper
constexpr int kMemoryLevel = 8;                  // its default

using StreamEnd = std::unique_ptr<z_stream, int (*)(z_stream*)>;

z_stream StreamOver(std::string_view input) {
  // zlib counts input in a uInt, so the cast below would silently drop the upper bits of a larger
  // size.
  if (input.size() > std::numeric_limits<uInt>::max()) throw GzipError("Too large for gzip");
  z_stream stream{};
  stream.next_in = reinterpret_cast<const Bytef*>(input.data());
  stream.avail_in = static_cast<uInt>(input.size());
  return stream;
}

// One call of deflate or inflate; gives its status.
int AppendBlock(std::string& output, z_stream& stream, int (*step)(z_stream*, int), int flush) {
  std::array<char, 32 << 10> block;
  stream.next_out = reinterpret_cast<Bytef*>(block.data());
  stream.avail_out = block.size();
  const int status = step(&stream, flush);
  if (status != Z_OK && status != Z_STREAM_END) {
    // Input that ends too early gives Z_BUF_ERROR without a message, hence the "cut off".
    throw GzipError(std::string("Bad gzip stream: ") + (stream.msg ? stream.msg : "cut off"));
  }
  output.append(block.data(), block.size() - stream.avail_out);
  return status;
}

}  // namespace

std::string Gzip(std::string_view bytes) {
  z_stream stream = StreamOver(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindowBits, kMemoryLevel,
                   Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  const StreamEnd end(&stream, &deflateEnd);
  std::string packed;
  // With Z_FINISH, deflate gives Z_OK as long as the block was too small for the rest, so each
  // round offers it a fresh one.
  while (AppendBlock(packed, stream, &deflate, Z_FINISH) != Z_STREAM_END) {
  }
  return packed;
}

bool IsGzip(std::string_view bytes) {
  return bytes.starts_with("\x1f\x8b");
}

std::string Gunzip(std::string_view packed, size_t maxBytes) {
  z_stream stream = StreamOver(packed);
  if (inflateInit2(&stream, kGzipWindowBits) != Z_OK) throw std::bad_alloc();
  const StreamEnd end(&stream, &inflateEnd);
  std::string bytes;
  for (;;) {
    const int status = AppendBlock(bytes, stream, &inflate, Z_NO_FLUSH);
    // Tested after each block, so the output passes the limit by at most one block before this
    // throws.
    if (bytes.size() > maxBytes) {
      throw GzipError("Unpacks to more than " + std::to_string(maxBytes) + " bytes");
    }
    if (status != Z_STREAM_END) continue;
    if (stream.avail_in == 0) return bytes;
    // The reset keeps the input position, so the next round reads what follows as a new stream and
    // throws if it isn't one.
    inflateReset(&stream);
  }
}

}  // namespace vorn
