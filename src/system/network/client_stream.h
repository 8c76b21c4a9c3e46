// A TCP connection to a server, with TLS where wanted.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>
#include <system_error>

#include "system/files/file_descriptor.h"

struct ssl_st;

namespace vorn {

struct SocketError : std::system_error {
  using std::system_error::system_error;
};

// What is wrong with a server's certificate.
enum class CertificateFault : uint8_t { None, OutOfDate, Untrusted };

struct TlsError : std::runtime_error {
  explicit TlsError(const std::string& what, CertificateFault of = CertificateFault::None)
      : runtime_error(what), certificateFault(of) {}
  const CertificateFault certificateFault;
};

// Every call blocks until it is done and throws when it fails. One thread may read while another
// writes.
class ClientStream {
 public:
  ClientStream();
  ~ClientStream();

  void Connect(const std::string& host, uint16_t port);

  // Secures the connection. The certificate must be valid, be issued for `host` and lead to a root
  // in `trustStore`, a PEM file; empty: the system's roots. On failure the connection is closed.
  void StartTls(const std::string& host, const std::string& trustStore = {});

  void Write(std::string_view bytes);
  size_t Read(char* buffer, size_t size);  // at least one byte; 0 once the peer has finished

  // False once the peer has finished: what is written then gets lost. Doesn't block.
  bool IsOpen() const;

  // Afterwards the stream can connect again.
  void Close();

  // From any thread and for good: a call that waits, now or later, ends with a SocketError. Only
  // the look-up of a host name goes on.
  void Interrupt();

 private:
  struct FreeSsl {
    void operator()(ssl_st* ssl) const;
  };

  void WaitFor(short events) const;
  template <class Call>
  size_t RepeatTls(Call call);

  FileDescriptor interrupt_;  // readable once interrupted
  FileDescriptor socket_;
  std::mutex tlsMutex_;  // held for single calls into TLS, never while waiting
  std::unique_ptr<ssl_st, FreeSsl> ssl_;
};

}  // namespace vorn
