#include "system/network/client_stream.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <sys/socket.h>

#include <thread>

#include "system/files/temporary_folder.h"
#include "system/network/listener.h"
#include "system/network/test_certificate.h"

namespace vorn {
namespace {

std::string ReadBytes(ClientStream& stream, size_t size) {
  std::string bytes(size, '\0');
  size_t length = 0;
  while (length < size) {
    const size_t count = stream.Read(bytes.data() + length, size - length);
    if (count == 0) break;
    length += count;
  }
  bytes.resize(length);
  return bytes;
}

TEST(ClientStream, NoticesThatThePeerHasHungUp) {
  const Listener listener;
  ClientStream stream;
  stream.Connect("localhost", listener.Port());
  {
    const FileDescriptor peer = listener.Accept();
    EXPECT_TRUE(stream.IsOpen());
    ASSERT_EQ(::send(peer.Get(), "bye", 3, 0), 3);
  }
  EXPECT_FALSE(stream.IsOpen());
  EXPECT_EQ(ReadBytes(stream, 10), "bye");
  EXPECT_THROW(
      {
        for (;;) stream.Write("into the void");
      },
      SocketError);
  EXPECT_THROW(stream.Connect("localhost", ReservedPort().Port()), SocketError);
  EXPECT_THROW(stream.Connect("no.such.host.invalid", listener.Port()), SocketError);
}

TEST(ClientStream, InterruptEndsACallThatWaits) {
  const Listener listener;
  ClientStream stream;
  stream.Connect("127.0.0.1", listener.Port());
  std::thread interrupter([&] { stream.Interrupt(); });
  char byte;
  EXPECT_THROW(stream.Read(&byte, 1), SocketError);
  interrupter.join();
}

TEST(ClientStream, TrustsOnlyAValidCertificateForTheHost) {
  TemporaryFolder folder;
  const TestCertificate good("gateway.test");
  const TestCertificate expired("gateway.test", -1800);
  folder.Write("good", good.Pem());
  folder.Write("expired", expired.Pem());
  const struct {
    const TestCertificate& certificate;
    const char* host;
    const char* trusted;
    const char* error;
  } cases[] = {
      {good, "gateway.test", "good", ""},
      {good, "other.test", "good", "ostname mismatch"},
      {good, "127.0.0.1", "good", "IP address mismatch"},
      {good, "gateway.test", "expired", "self"},
      {good, "gateway.test", "", "self"},
      {good, "gateway.test", "missing", "No trusted certificates"},
      {expired, "gateway.test", "expired", "expired"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.host) + " " + c.trusted);
    const Listener listener;
    std::thread server([&] { c.certificate.Echo(listener.Accept().Get()); });
    ClientStream stream;
    stream.Connect("127.0.0.1", listener.Port());
    std::string error;
    try {
      stream.StartTls(c.host, *c.trusted ? folder.PathOf(c.trusted).string() : "");
      stream.Write("hello");
      EXPECT_EQ(ReadBytes(stream, 5), "hello");
    } catch (const TlsError& failure) {
      error = failure.what();
    }
    EXPECT_NE(error.find(c.error), std::string::npos) << error;
    EXPECT_EQ(error.empty(), *c.error == '\0');
    stream.Close();
    server.join();
  }
}

TEST(Certificate, OutlastsAClockThatWasAhead) {
  constexpr time_t kLongAgo = 1'000'000'000;
  const std::string pem = TestCertificate("gateway.test").Pem();
  const std::unique_ptr<BIO, decltype(&BIO_free)> in(
      BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), &BIO_free);
  const std::unique_ptr<X509, decltype(&X509_free)> made(
      PEM_read_bio_X509(in.get(), nullptr, nullptr, nullptr), &X509_free);
  EXPECT_LT(ASN1_TIME_cmp_time_t(X509_get0_notBefore(made.get()), kLongAgo), 0);
}

// The echo stops when nobody reads it, so both directions must go on at the same time.
TEST(ClientStream, ReadsWhileItWrites) {
  TemporaryFolder folder;
  const TestCertificate certificate("gateway.test");
  folder.Write("trusted", certificate.Pem());
  const Listener listener;
  std::thread server([&] { certificate.Echo(listener.Accept().Get()); });
  ClientStream stream;
  stream.Connect("127.0.0.1", listener.Port());
  stream.StartTls("gateway.test", folder.PathOf("trusted"));

  std::string sent(20'000'000, '\0');
  for (size_t i = 0; i < sent.size(); ++i) sent[i] = static_cast<char>(i % 251);
  std::thread writer([&] { stream.Write(sent); });
  EXPECT_TRUE(ReadBytes(stream, sent.size()) == sent);
  writer.join();
  stream.Close();
  server.join();
}

TEST(ClientStream, WritingOverTlsToAPeerThatHasHungUpIsAnError) {
  TemporaryFolder folder;
  const TestCertificate certificate("gateway.test");
  folder.Write("trusted", certificate.Pem());
  const Listener listener;
  ClientStream stream;
  stream.Connect("127.0.0.1", listener.Port());
  {
    const FileDescriptor peer = listener.Accept();
    std::thread server([&] { certificate.Echo(peer.Get()); });
    stream.StartTls("gateway.test", folder.PathOf("trusted"));
    ::shutdown(peer.Get(), SHUT_RD);
    server.join();
  }
  EXPECT_THROW(
      {
        for (;;) stream.Write("into the void");
      },
      SocketError);
}

}  // namespace
}  // namespace vorn
