// A picture whose parts have been moved, doubled, dropped or renumbered, with the right checksums:
// it gives the size that its header said, or an error, in no more memory than the largest picture
// takes. Begin with real ones, and hold it to that memory:
//
//   picture_fuzz -max_len=300000 -malloc_limit_mb=300 corpus demo/news tests/engine/drawing
#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <random>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/textures/image_file.h"

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace {

using namespace vorn;

constexpr std::string_view kPngStart("\x89PNG\r\n\x1a\n", 8);
constexpr std::string_view kJpegStart("\xff\xd8", 2);

uint32_t BigEndian(std::string_view bytes) {
  uint32_t number = 0;
  for (const char byte : bytes) number = number << 8 | static_cast<uint8_t>(byte);
  return number;
}

std::string BigEndian(uint32_t number) {
  return {static_cast<char>(number >> 24), static_cast<char>(number >> 16),
          static_cast<char>(number >> 8), static_cast<char>(number)};
}

// Of a PNG: a chunk's type and data.
std::vector<std::string> SplitPng(std::string_view rest) {
  std::vector<std::string> chunks;
  while (rest.size() >= 12) {
    const size_t length = std::min<size_t>(BigEndian(rest.substr(0, 4)), rest.size() - 12);
    chunks.emplace_back(rest.substr(4, 4 + length));
    rest.remove_prefix(12 + length);
  }
  return chunks;
}

std::string JoinPng(const std::vector<std::string>& chunks) {
  std::string png(kPngStart);
  for (const std::string& chunk : chunks) {
    const auto* bytes = reinterpret_cast<const Bytef*>(chunk.data());
    png += BigEndian(static_cast<uint32_t>(chunk.size() - 4)) + chunk +
           BigEndian(static_cast<uint32_t>(crc32(0, bytes, static_cast<uInt>(chunk.size()))));
  }
  return png;
}

// Of a JPEG: what is between one marker and the next, without its FF.
std::vector<std::string> SplitJpeg(std::string_view rest) {
  std::vector<std::string> segments;
  for (size_t i = 0; i < rest.size(); ++i) {
    const bool isMarker = rest[i] == '\xff' && i + 1 < rest.size() && rest[i + 1] != 0;
    if (isMarker) {
      segments.emplace_back();
    } else if (!segments.empty()) {
      segments.back() += rest[i];
    }
  }
  return segments;
}

std::string JoinJpeg(const std::vector<std::string>& segments) {
  std::string jpeg(kJpegStart);
  for (const std::string& segment : segments) jpeg += '\xff' + segment;
  return jpeg;
}

void Shuffle(std::vector<std::string>& parts, std::mt19937& random) {
  if (parts.empty()) return;
  const auto any = [&] { return parts.begin() + static_cast<long>(random() % parts.size()); };
  const auto chosen = any();
  switch (random() % 5) {
    case 0:
      std::iter_swap(chosen, any());
      break;
    case 1:
      parts.insert(any(), std::string(*chosen));
      break;
    case 2:
      parts.erase(chosen);
      break;
    case 3:  // another kind of part
      if (!chosen->empty())
        (*chosen)[random() % std::min<size_t>(chosen->size(), 4)] ^= 1 << random() % 8;
      break;
    default:  // a number in it, most often a side of the picture
      if (chosen->size() > 4)
        (*chosen)[4 + random() % std::min<size_t>(chosen->size() - 4, 12)] = random();
      break;
  }
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize,
                                          unsigned seed) {
  std::mt19937 random(seed);
  const std::string_view picture(reinterpret_cast<const char*>(data), size);
  const bool isPng = picture.starts_with(kPngStart);
  if (random() % 20 == 0 || (!isPng && !picture.starts_with(kJpegStart))) {
    return LLVMFuzzerMutate(data, size, maxSize);
  }
  auto parts = isPng ? SplitPng(picture.substr(kPngStart.size()))
                     : SplitJpeg(picture.substr(kJpegStart.size()));
  do {
    Shuffle(parts, random);
  } while (random() % 3 != 0);
  const std::string spoilt = isPng ? JoinPng(parts) : JoinJpeg(parts);
  if (spoilt.size() > maxSize) return size;
  std::memcpy(data, spoilt.data(), spoilt.size());
  return spoilt.size();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  try {
    const ImageHeader header = ReadImageHeader(bytes);
    const Image image = DecodeImage(bytes);
    if (image.width != header.width || image.height != header.height) std::abort();
  } catch (const std::runtime_error&) {
  }
  return 0;
}
