/*
 * Makes, restores and uses Ed25519 keys through OpenSSL, with hexadecimal text on the outside and
 * byte arrays of fixed size within. ReadHex turns text into such an array and refuses any other
 * length; WriteHex lets an OpenSSL call fill one and prints it. Copies of a SigningKey share one
 * OpenSSL key. Its operations throw when OpenSSL fails, while IsSignedBy answers false for
 * whatever doesn't verify.
 */
#include "system/digest/signing_key.h"

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/err.h>
#include <openssl/evp.h>

#include <array>
#include <stdexcept>

namespace vorn {
namespace {

using KeyBytes = std::array<unsigned char, 32>;
using SignatureBytes = std::array<unsigned char, 64>;
using SigningContext = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

template <class Bytes>
std::optional<Bytes> ReadHex(const std::string& hex) {
  Bytes bytes;
  size_t size = 0;
  // The '\0' means that no separator stands between the digits. Text that is too long fails here;
  // text that is too short shows in `size`: 62 digits give 31 bytes, which is no key.
  const bool read = OPENSSL_hexstr2buf_ex(bytes.data(), bytes.size(), &size, hex.c_str(), '\0');
  ERR_clear_error();  // or the thread's next connection would take it for its own
  return read && size == bytes.size() ? std::optional(bytes) : std::nullopt;
}

// What `write(bytes, &size)` gives.
template <class Bytes, class Write>
std::string WriteHex(Write write) {
  Bytes bytes;
  // Goes in as the room there is; the OpenSSL calls set it to the length they wrote.
  size_t size = bytes.size();
  if (write(bytes.data(), &size) != 1) throw std::runtime_error("The signing key can't be used");
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

const unsigned char* BytesOfText(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

// Takes ownership of the key. OpenSSL's makers give null when they fail, so their callers needn't
// test for it: the exception comes from here.
SigningKey::SigningKey(EVP_PKEY* key) : key_(key, &EVP_PKEY_free) {
  if (!key) throw std::runtime_error("No signing key can be made");
}

SigningKey SigningKey::Make() {
  return SigningKey(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"));
}

std::optional<SigningKey> SigningKey::FromSecret(const std::string& secret) {
  const auto bytes = ReadHex<KeyBytes>(secret);
  if (!bytes) return std::nullopt;
  return SigningKey(
      EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes->data(), bytes->size()));
}

std::string SigningKey::Secret() const {
  return WriteHex<KeyBytes>(
      [&](auto* out, auto* size) { return EVP_PKEY_get_raw_private_key(key_.get(), out, size); });
}

std::string SigningKey::PublicKey() const {
  return WriteHex<KeyBytes>(
      [&](auto* out, auto* size) { return EVP_PKEY_get_raw_public_key(key_.get(), out, size); });
}

std::string SigningKey::Sign(std::string_view text) const {
  const SigningContext context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  return WriteHex<SignatureBytes>([&](auto* out, auto* size) -> int {
    // The digest type stays null because Ed25519 does its own hashing, and it signs only in one
    // call over the whole text. A failure anywhere in the chain gives 0, on which WriteHex throws.
    return context &&
           EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key_.get()) == 1 &&
           EVP_DigestSign(context.get(), out, size, BytesOfText(text), text.size()) == 1;
  });
}

bool IsSignedBy(const std::string& publicKey, std::string_view text, const std::string& signature) {
  const auto keyBytes = ReadHex<KeyBytes>(publicKey);
  const auto claimed = ReadHex<SignatureBytes>(signature);
  if (!keyBytes || !claimed) return false;
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, keyBytes->data(), keyBytes->size()),
      &EVP_PKEY_free);
  const SigningContext context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  // Verifying gives 1 for a match, 0 for a mismatch and possibly a negative number for an error,
  // so only a comparison with 1 will do.
  const bool holds =
      key && context &&
      EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
      EVP_DigestVerify(context.get(), claimed->data(), claimed->size(), BytesOfText(text),
                       text.size()) == 1;
  // A signature that doesn't hold can leave errors queued in this thread, as bad digits can in
  // ReadHex.
  ERR_clear_error();
  return holds;
}

}  // namespace vorn
