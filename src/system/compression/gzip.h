// The gzip format, for whole blocks of bytes.
#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>
#include <string_view>

namespace vorn {

class GzipError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

bool IsGzip(std::string_view bytes);  // by its first two; no record begins with them

// The same bytes always give the same stream.
std::string Gzip(std::string_view bytes);

// The stream may come from a stranger. One that is damaged, cut off, followed by anything but
// another stream, or that unpacks to more than `maxBytes` throws GzipError.
std::string Gunzip(std::string_view packed, size_t maxBytes = 64 << 20);

}  // namespace vorn
