// A server's certificate with its private key. It signs itself, so a client must be given it as its
// trust store.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

struct evp_pkey_st;
struct ssl_ctx_st;
struct ssl_st;
struct x509_st;

namespace vorn {

// Whatever fails throws TlsError.
class Certificate {
 public:
  // A new one, valid for `life` from now on, and before: a clock that is ahead is set back one day.
  Certificate(const std::string& host, std::chrono::seconds life);
  static Certificate FromSecretPem(std::string_view pem);

  std::string Pem() const;        // for clients
  std::string SecretPem() const;  // the key as well

  // Has a server present it, and speak TLS 1.2 or later.
  bool Equip(ssl_ctx_st& context) const;

  // The server's end of an accepted connection; empty when the handshake fails.
  std::shared_ptr<ssl_st> Accept(int socket) const;

 private:
  Certificate() = default;

  std::shared_ptr<evp_pkey_st> key_;
  std::shared_ptr<x509_st> certificate_;
};

}  // namespace vorn
