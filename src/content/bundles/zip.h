// The zip format, for archives that fit into memory.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

namespace vorn {

using ZipFiles = std::map<std::string, std::string, std::less<>>;  // the bytes by name

class ZipError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct ZipLimits {
  size_t maxBytes = 256 << 20;  // of all files, unpacked
  size_t maxFiles = 20'000;
};

// The same files always give the same bytes.
std::string Zip(const ZipFiles& files);

// The archive may come from a stranger. It throws ZipError when it is damaged, beyond the limits or
// lies about a size, and for a name that comes twice or would lead out of a folder.
ZipFiles Unzip(std::string_view archive, const ZipLimits& limits = {});

uint32_t Crc32(std::string_view bytes);

}  // namespace vorn
