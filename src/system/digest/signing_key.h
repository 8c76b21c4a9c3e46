// Signatures (Ed25519): who has the public key can tell that a text comes from the owner of the
// secret one. Keys and signatures are written in hexadecimal.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct evp_pkey_st;

namespace vorn {

// What the system refuses throws std::runtime_error.
class SigningKey {
 public:
  static SigningKey Make();
  static std::optional<SigningKey> FromSecret(const std::string& secret);  // none if it is no key

  std::string Secret() const;  // never for a log
  std::string PublicKey() const;
  std::string Sign(std::string_view text) const;

 private:
  explicit SigningKey(evp_pkey_st* key);

  std::shared_ptr<evp_pkey_st> key_;
};

// All three may hold anything.
bool IsSignedBy(const std::string& publicKey, std::string_view text, const std::string& signature);

}  // namespace vorn
