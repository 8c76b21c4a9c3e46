#include "system/network/client_stream.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

#include <algorithm>
#include <array>
#include <climits>

namespace vorn {
namespace {

[[noreturn]] void Fail(int error, const std::string& what) {
  throw SocketError(error, std::generic_category(), what);
}

// OpenSSL's own socket writer lets a closed connection kill the process with SIGPIPE.
int WriteSocket(BIO* bio, const char* bytes, int size) {
  int socket = -1;
  BIO_get_fd(bio, &socket);
  BIO_clear_retry_flags(bio);
  const ssize_t count = ::send(socket, bytes, static_cast<size_t>(size), MSG_NOSIGNAL);
  if (count < 0 && BIO_sock_should_retry(-1)) BIO_set_retry_write(bio);
  return static_cast<int>(count);
}

// A newer OpenSSL discourages the getters.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

BIO* NewSocketBio(int socket) {
  static BIO_METHOD* const method = [] {
    const BIO_METHOD* plain = BIO_s_socket();
    BIO_METHOD* own = BIO_meth_new(BIO_TYPE_SOCKET, "socket without SIGPIPE");
    BIO_meth_set_write(own, &WriteSocket);
    BIO_meth_set_read(own, BIO_meth_get_read(plain));
    BIO_meth_set_ctrl(own, BIO_meth_get_ctrl(plain));
    BIO_meth_set_create(own, BIO_meth_get_create(plain));
    BIO_meth_set_destroy(own, BIO_meth_get_destroy(plain));
    return own;
  }();
  BIO* bio = BIO_new(method);
  BIO_set_fd(bio, socket, BIO_NOCLOSE);
  return bio;
}

#pragma GCC diagnostic pop

CertificateFault FaultOf(long verification) {
  switch (verification) {
    case X509_V_OK:
      return CertificateFault::None;
    case X509_V_ERR_CERT_HAS_EXPIRED:
    case X509_V_ERR_CERT_NOT_YET_VALID:
      return CertificateFault::OutOfDate;
    default:
      return CertificateFault::Untrusted;
  }
}

TlsError DescribeTlsError(ssl_st* ssl) {
  const unsigned long code = ERR_get_error();
  const char* reason = code != 0 ? ERR_reason_error_string(code) : nullptr;
  std::string text = reason ? reason : "TLS failed";
  const long verification = SSL_get_verify_result(ssl);
  if (verification != X509_V_OK) {
    text.append(": ").append(X509_verify_cert_error_string(verification));
  }
  return TlsError(text, FaultOf(verification));
}

bool IsIpAddress(const std::string& host) {
  in6_addr address;
  return ::inet_pton(AF_INET, host.c_str(), &address) == 1 ||
         ::inet_pton(AF_INET6, host.c_str(), &address) == 1;
}

}  // namespace

void ClientStream::FreeSsl::operator()(ssl_st* ssl) const {
  SSL_free(ssl);
}

ClientStream::ClientStream() : interrupt_(::eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
  if (!interrupt_) Fail(errno, "eventfd");
}

ClientStream::~ClientStream() {
  Close();
}

void ClientStream::Connect(const std::string& host, uint16_t port) {
  Close();
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  if (const int error = ::getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found)) {
    Fail(EHOSTUNREACH, host + ": " + ::gai_strerror(error));
  }
  const std::unique_ptr<addrinfo, decltype(&::freeaddrinfo)> addresses(found, &::freeaddrinfo);

  int error = 0;
  for (const addrinfo* address = found; address; address = address->ai_next) {
    socket_ =
        FileDescriptor(::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    error = 0;
    if (!socket_ || ::connect(socket_.Get(), address->ai_addr, address->ai_addrlen) != 0) {
      error = errno;
    }
    if (error == EINPROGRESS) {
      WaitFor(POLLOUT);
      socklen_t size = sizeof error;
      ::getsockopt(socket_.Get(), SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error == 0) return;
  }
  socket_ = {};
  Fail(error, host + ":" + std::to_string(port));
}

void ClientStream::StartTls(const std::string& host, const std::string& trustStore) {
  try {
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(
        SSL_CTX_new(TLS_client_method()), &SSL_CTX_free);
    SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
    // Many servers just hang up. Whoever needs to know that a message is whole frames it.
    SSL_CTX_set_options(context.get(), SSL_OP_IGNORE_UNEXPECTED_EOF);
    SSL_CTX_set_mode(context.get(),
                     SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    const int loaded = trustStore.empty()
                           ? SSL_CTX_set_default_verify_paths(context.get())
                           : SSL_CTX_load_verify_file(context.get(), trustStore.c_str());
    if (loaded != 1) {
      throw TlsError("No trusted certificates in " + trustStore, CertificateFault::Untrusted);
    }

    ssl_.reset(SSL_new(context.get()));
    BIO* bio = NewSocketBio(socket_.Get());
    SSL_set_bio(ssl_.get(), bio, bio);
    if (SSL_set1_host(ssl_.get(), host.c_str()) != 1) throw TlsError("Bad host name " + host);
    if (!IsIpAddress(host)) SSL_set_tlsext_host_name(ssl_.get(), host.c_str());
    if (RepeatTls(&SSL_connect) == 0) throw TlsError("The server hung up");
  } catch (...) {
    Close();
    throw;
  }
}

void ClientStream::Write(std::string_view bytes) {
  while (!bytes.empty()) {
    if (ssl_) {
      const int size = static_cast<int>(std::min<size_t>(bytes.size(), INT_MAX));
      const size_t count = RepeatTls([&](SSL* ssl) { return SSL_write(ssl, bytes.data(), size); });
      if (count == 0) Fail(EPIPE, "TLS");
      bytes.remove_prefix(count);
      continue;
    }
    const ssize_t count = ::send(socket_.Get(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count >= 0) {
      bytes.remove_prefix(static_cast<size_t>(count));
    } else if (errno == EAGAIN) {
      WaitFor(POLLOUT);
    } else if (errno != EINTR) {
      Fail(errno, "send");
    }
  }
}

size_t ClientStream::Read(char* buffer, size_t size) {
  if (ssl_) {
    const int most = static_cast<int>(std::min<size_t>(size, INT_MAX));
    return RepeatTls([&](SSL* ssl) { return SSL_read(ssl, buffer, most); });
  }
  for (;;) {
    const ssize_t count = ::recv(socket_.Get(), buffer, size, 0);
    if (count >= 0) return static_cast<size_t>(count);
    if (errno == EAGAIN) {
      WaitFor(POLLIN);
    } else if (errno != EINTR) {
      Fail(errno, "recv");
    }
  }
}

bool ClientStream::IsOpen() const {
  if (!socket_) return false;
  pollfd peer{socket_.Get(), POLLRDHUP, 0};
  return ::poll(&peer, 1, 0) <= 0;
}

void ClientStream::Close() {
  if (ssl_) SSL_shutdown(ssl_.get());
  ssl_.reset();
  if (socket_) {
    // Closing over unread bytes resets the connection, and the peer may lose what we sent.
    std::array<char, 4096> unread;
    for (int i = 0; i < 16; ++i) {
      if (::recv(socket_.Get(), unread.data(), unread.size(), MSG_DONTWAIT) <= 0) break;
    }
  }
  socket_ = {};
}

void ClientStream::Interrupt() {
  ::eventfd_write(interrupt_.Get(), 1);
}

void ClientStream::WaitFor(short events) const {
  std::array<pollfd, 2> watched = {{{socket_.Get(), events, 0}, {interrupt_.Get(), POLLIN, 0}}};
  while (::poll(watched.data(), watched.size(), -1) < 0) {
    if (errno != EINTR) Fail(errno, "poll");
  }
  if (watched[1].revents != 0) Fail(ECANCELED, "interrupted");
}

// Calls into TLS until it has made progress: the number of bytes, or 0 when the peer has finished.
template <class Call>
size_t ClientStream::RepeatTls(Call call) {
  for (;;) {
    int problem;
    {
      const std::lock_guard lock(tlsMutex_);
      ERR_clear_error();
      errno = 0;
      const int result = call(ssl_.get());
      if (result > 0) return static_cast<size_t>(result);
      problem = SSL_get_error(ssl_.get(), result);
      if (problem == SSL_ERROR_ZERO_RETURN) return 0;
      if (problem == SSL_ERROR_SYSCALL) Fail(errno != 0 ? errno : ECONNRESET, "TLS");
      if (problem == SSL_ERROR_SSL) throw DescribeTlsError(ssl_.get());
    }
    WaitFor(problem == SSL_ERROR_WANT_WRITE ? POLLOUT : POLLIN);
  }
}

}  // namespace vorn
