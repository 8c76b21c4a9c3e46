// A certificate made on the spot, and the least of servers that can present it.
#pragma once

#include <openssl/ssl.h>

#include <string>

#include "system/files/folder.h"
#include "system/network/certificate.h"
#include "system/network/tls_server.h"

namespace vorn {

class TestCertificate : public Certificate {
 public:
  explicit TestCertificate(const std::string& host, long seconds = 3600)
      : Certificate(host, std::chrono::seconds(seconds)) {}

  // Serves one accepted connection: sends back what it reads until the client ends.
  void Echo(int socket) const {
    const auto ssl = Accept(socket);
    if (!ssl) return;
    ServerStream stream(*ssl);
    for (std::string bytes; !(bytes = stream.Read()).empty();) stream.Write(bytes);
    SSL_shutdown(ssl.get());
  }
};

}  // namespace vorn
