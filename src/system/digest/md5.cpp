/*
 * Hashes the bytes in one OpenSSL call and writes each of the 16 digest bytes as two digits, so
 * leading zeros stay.
 */
#include "system/digest/md5.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>
#include <stdexcept>

namespace vorn {

std::string Md5Hex(std::string_view bytes) {
  std::array<unsigned char, 16> digest;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr)) {
    throw std::runtime_error("MD5 is not available");
  }
  return fmt::format("{:02x}", fmt::join(digest, ""));
}

}  // namespace vorn
