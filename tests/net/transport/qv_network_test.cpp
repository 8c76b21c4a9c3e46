// The transport against real TLS. Its clocks stand still unless a test moves them.
#include "net/transport/qv_network.h"

#include <gtest/gtest.h>

#include <optional>

#include "foundation/logging/captured_log.h"
#include "foundation/time/driven_device_clock.h"
#include "net/transport/tls_gateway.h"
#include "system/files/temporary_folder.h"
#include "system/routines/driven_frames.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using network::GatewayStatus;
using Reaction = TlsGateway::Reaction;
using Texts = std::vector<std::string>;

Reaction Echo(const NetworkRequest& request) {
  return {{ReplyTo(request, request.payload)}};
}

// Reacts so to the first request, and echoes the others.
TlsGateway::Script AtFirst(TlsGateway::Script first) {
  // The count lives in the script, which the gateway keeps for all its connections, so a call that
  // comes again on a new connection is echoed. The gateway runs its script under a lock, so the
  // count needs none.
  return [first, seen = 0](const NetworkRequest& request) mutable {
    return seen++ == 0 ? first(request) : Echo(request);
  };
}

// With no pieces and no hang-up the connection stays open and silent, so only the client's own
// clock can end the wait.
Reaction Stall(const NetworkRequest&) {
  return {};
}

// The payload would turn up in Line's replies if the network passed such an answer on to the call.
std::string WithStatus(const NetworkRequest& request, GatewayStatus status, int32_t port = 0) {
  network::ServerClientMessageHeader header;
  header.status = status;
  header.redirectPort = port;
  return ReplyTo(request, "not for the listener", header);
}

// A client and its gateway, with what the client has reported so far. The network works on this
// very config: a test may change it up to Connect, and a redirect shows in it afterwards. The
// order of the members matters, as the gateway needs the certificate, and the network has to go
// before the gateway, the frames and the config that it uses.
struct Line {
  explicit Line(TlsGateway::Script script, const std::string& certifiedHost = "localhost",
                long certifiedSeconds = 3600)
      : certificate(certifiedHost, certifiedSeconds), gateway(certificate, std::move(script)) {
    // The trust store holds the certificate that the gateway itself shows, so by default the
    // handshake succeeds.
    folder.Write("roots.pem", certificate.Pem());
    config = {
        .host = "localhost", .port = gateway.Port(), .trustStore = folder.PathOf("roots.pem")};
    listening.push_back(network.connected.Subscribe([this] { ++connects; }));
    listening.push_back(network.disconnected.Subscribe([this] {
      ++disconnects;
      // Read within the event, so that it is the reason as a listener would find it at that
      // moment.
      fault = network.Info().certificateFault;
    }));
  }

  // The text is payload and token at once, so Tokens can tell which call went out, and the calls
  // of one Line need different texts. A timeout of zero sets no limit of the call's own.
  void Send(const std::string& text, TimeSpan timeout = 0ms) {
    NetworkCall call{.payload = text, .timeout = timeout};
    call.header.tokenid = text;
    call.onResponse = [this](const NetworkResponse& reply) { replies.push_back(reply.payload); };
    network.Send(std::move(call));
  }

  // The clock moves first, so the frame already sees the new time. A limit of 5 s is thus still
  // kept after Pass(5s) and broken by a further Pass(1ms).
  void Pass(TimeSpan span) {
    clock.Advance(span);
    frames.Run(1, span);
  }

  // Frames that take no time, while the threads do their work.
  [[nodiscard]] bool Await(const std::function<bool()>& holds) {
    // The deadline is in real time, because the driven clock stands still here and no timeout of
    // the client can run out by accident.
    const auto deadline = std::chrono::steady_clock::now() + 30s;
    while (!holds() && std::chrono::steady_clock::now() < deadline) {
      Pass(0ms);
      std::this_thread::sleep_for(200us);
    }
    return holds();
  }
  // The count must match exactly: a reply too many fails the test as well, once the deadline is
  // over.
  [[nodiscard]] bool AwaitReplies(size_t count) {
    return Await([&] { return replies.size() == count; });
  }
  [[nodiscard]] bool AwaitRequests(size_t count) {
    return Await([&] { return gateway.Requests().size() == count; });
  }
  bool IsIn(NetworkState state) const { return network.Info().state == state; }

  Texts Tokens() const {
    Texts tokens;
    for (const auto& request : gateway.Requests()) tokens.push_back(request.header.tokenid);
    return tokens;
  }

  CapturedLog log;
  DrivenDeviceClock clock;
  DrivenFrames frames;
  TemporaryFolder folder;
  TestCertificate certificate;
  TlsGateway gateway;
  NetworkConfiguration config;
  QVNetwork network{config, frames.scheduler};
  std::vector<Subscription> listening;
  Texts replies;
  int connects = 0;
  int disconnects = 0;
  CertificateFault fault = CertificateFault::None;  // at the last of them
};

TEST(QVNetwork, CallsGoInOrderAndTheirRepliesMayComePackedAndByteByByte) {
  Line line([](const NetworkRequest& request) {
    network::ServerClientMessageHeader header;
    header.compressed = request.header.supportsCompression;
    Reaction reaction;
    // Each byte becomes a TLS record of its own, so lengths, header and packed payload all reach
    // the client in fragments.
    for (const char byte : ReplyTo(request, request.payload + "!", header)) {
      reaction.pieces.emplace_back(1, byte);
    }
    return reaction;
  });
  for (const char* text : {"a", "b", "c"}) line.Send(text);
  line.network.Connect();

  ASSERT_TRUE(line.AwaitReplies(3));
  EXPECT_EQ(line.replies, (Texts{"a!", "b!", "c!"}));
  // Shows that the client offered compression and that the replies above therefore came packed.
  EXPECT_TRUE(line.gateway.Requests().at(0).header.supportsCompression);
  EXPECT_EQ(line.connects, 1);
}

TEST(QVNetwork, AfterAnUnusableAnswerTheSameCallGoesOutOnANewConnection) {
  // The garbage is a whole frame with a body of two bytes, too few for the header length. Its size
  // is given as 6 because the text begins with zero bytes, at which a plain literal would end.
  const std::pair<const char*, TlsGateway::Script> cases[] = {
      {"wait and retry",
       [](auto& request) {
         return Reaction{{WithStatus(request, GatewayStatus::GW_WAIT_AND_RETRY)}};
       }},
      {"garbage in a frame", [](auto&) { return Reaction{{std::string("\0\0\0\2hi", 6)}}; }},
  };
  for (const auto& [what, script] : cases) {
    SCOPED_TRACE(what);
    Line line(AtFirst(script));
    line.Send("a");
    line.Send("b");
    line.network.Connect();

    ASSERT_TRUE(line.AwaitReplies(2));
    // "b" waits until "a" has its answer, so the repeated "a" comes before it. The new connection
    // needs no passing of time and raises no second connected event.
    EXPECT_EQ(line.Tokens(), (Texts{"a", "a", "b"}));
    EXPECT_EQ(line.replies, (Texts{"a", "b"}));
    EXPECT_EQ(line.gateway.Connections(), 2);
    EXPECT_EQ(line.connects, 1);
  }
}

TEST(QVNetwork, ACallIsSentAgainWhenItsTimeIsUpOrTheLineIsSilentOrTheClockGoesBack) {
  // Each row has a span that must change nothing and the step that then goes too far. A call's own
  // 5 s end at 5.001 s; without a timeout, or with one of 30 s, a silence of more than 25 s ends
  // the wait first. A clock may go back by 500 ms, but not by 501.
  const struct {
    TimeSpan timeout, harmless, more;
  } cases[] = {{5s, 5s, 1ms}, {0s, 25s, 1ms}, {30s, 25s, 1ms}, {30s, -500ms, -1ms}};
  for (const auto& [timeout, harmless, more] : cases) {
    SCOPED_TRACE(timeout.count() + harmless.count());
    Line line(AtFirst(Stall));
    line.Send("a", timeout);
    line.network.Connect();
    // The call must have arrived before the clock moves, or the time would pass with nothing under
    // way.
    ASSERT_TRUE(line.AwaitRequests(1));

    line.clock.Advance(harmless);
    line.Pass(0ms);
    EXPECT_TRUE(line.IsIn(NetworkState::Connected));
    line.clock.Advance(more);

    ASSERT_TRUE(line.AwaitReplies(1));
    EXPECT_EQ(line.Tokens(), (Texts{"a", "a"}));
  }
}

TEST(QVNetwork, WhenTheConnectionBreaksTheCallGoesOutOnTheNext) {
  // The first gives no byte at all, and the second promises 0x20 = 32 bytes but hangs up after
  // four. The third leaves the connection open with a length of -1, so there the client has to
  // break it off itself.
  const Reaction cases[] = {{.hangUp = true},
                            {{std::string("\0\0\0\x20half", 8)}, /*hangUp=*/true},
                            {{"\xff\xff\xff\xff"}}};
  for (const Reaction& reaction : cases) {
    Line line(AtFirst([&](auto&) { return reaction; }));
    line.Send("a");
    line.network.Connect();
    ASSERT_TRUE(line.AwaitReplies(1));
    EXPECT_EQ(line.Tokens(), (Texts{"a", "a"}));
    EXPECT_EQ(line.disconnects, 0);
  }
}

TEST(QVNetwork, FollowsARedirectEvenIfTheGatewayHangsUpAtOnce) {
  // Atomic because the script reads it on a gateway thread. It can be set only after the line
  // exists, as the second gateway borrows the line's certificate, but it must be set before
  // Connect.
  std::atomic<int32_t> port = 0;
  Line line([&](const NetworkRequest& request) {
    return Reaction{{WithStatus(request, GatewayStatus::GW_REDIRECT, port)}, /*hangUp=*/true};
  });
  const TlsGateway other(line.certificate, Echo);
  port = other.Port();
  line.Send("a");
  line.network.Connect();

  ASSERT_TRUE(line.AwaitReplies(1));
  EXPECT_EQ(line.replies, Texts{"a"});
  // The redirect names a port but no host, so the host stays as it was.
  EXPECT_EQ(line.config.host, "localhost");
  EXPECT_EQ(line.config.port, other.Port());
}

TEST(QVNetwork, GivesUpAfterFourAttemptsAndSendsNothingToAGatewayThatItCannotTrust) {
  // The first certificate is for another host, the second isn't the one in the trust store, and
  // the third ran out 1800 s ago, which has a fault of its own.
  const struct {
    const char* certifiedHost;
    long certifiedSeconds;
    bool isTrusted;
    CertificateFault fault;
  } cases[] = {
      {"elsewhere.example", 3600, true, CertificateFault::Untrusted},
      {"localhost", 3600, false, CertificateFault::Untrusted},
      {"localhost", -1800, true, CertificateFault::OutOfDate},
  };
  for (const auto& [certifiedHost, certifiedSeconds, isTrusted, fault] : cases) {
    Line line(Echo, certifiedHost, certifiedSeconds);
    // Replaces the store with another certificate for the same host, so the name fits and only the
    // trust is lacking.
    if (!isTrusted) line.folder.Write("roots.pem", TestCertificate("localhost").Pem());
    line.Send("a");
    line.network.Connect();

    // The second attempt follows at once, the others and the end after the wait.
    for (const int attempts : {2, 3, 4}) {
      // A connection counts at the gateway before the client has turned it down, so the state is
      // needed too, to know that this attempt is over.
      ASSERT_TRUE(line.Await([&] {
        return line.gateway.Connections() == attempts && line.IsIn(NetworkState::NotConnected);
      }));
      line.Pass(0ms);
      // 1900 ms are still within the wait of two seconds, and the 100 ms below complete it. After
      // the fourth attempt they bring the end instead of a fifth.
      line.Pass(1900ms);
      EXPECT_EQ(line.gateway.Connections(), attempts);
      EXPECT_EQ(line.disconnects, 0);
      line.Pass(100ms);
    }

    EXPECT_EQ(line.disconnects, 1);
    EXPECT_EQ(line.fault, fault);
    EXPECT_EQ(line.connects, 0);
    EXPECT_EQ(line.Tokens(), Texts{});
    EXPECT_NE(line.log.Lines().at(0).find("certificate"), std::string::npos);
  }
}

TEST(QVNetwork, ALineThatStoodMayBeGoneForAMinute) {
  Line line(Echo);
  // One retry would be used up within seconds, so it must be the earlier connection that lets the
  // client go on trying.
  line.config.retryCount = 1;
  line.network.Connect();
  ASSERT_TRUE(line.Await([&] { return line.connects == 1; }));
  // Counts the seconds down on the driven clock, one for each time the client is found without a
  // line, and stops early if it gives up.
  const auto loseLineFor = [&](int seconds) {
    line.gateway.RefuseConnections(true);
    for (; seconds > 0 && line.disconnects == 0; --seconds) {
      ASSERT_TRUE(line.Await([&] { return line.IsIn(NetworkState::NotConnected); }));
      line.Pass(1s);
    }
    line.gateway.RefuseConnections(false);
  };

  line.Send("a");
  loseLineFor(70);
  // Waits for either outcome, so that giving up fails the checks below at once and not after the
  // real deadline.
  ASSERT_TRUE(line.Await([&] { return line.replies.size() == 1 || line.disconnects > 0; }));
  EXPECT_EQ(line.replies, Texts{"a"});
  EXPECT_EQ(line.disconnects, 0);
  // The line has stood again in between, so this gap is counted afresh. 70 s were bridged, 80 are
  // too many.
  loseLineFor(80);
  EXPECT_EQ(line.disconnects, 1);
}

TEST(QVNetwork, TellsInTheEndWhetherThereWasALine) {
  for (const bool isRefused : {false, true}) {
    Line line([](auto&) { return Reaction{.hangUp = true}; });
    line.config.retryCount = 0;
    // With no retry and no gap allowed, the first failure is the end in both cases.
    line.config.longestGap = 0s;
    line.gateway.RefuseConnections(isRefused);
    line.Send("a");
    line.network.Connect();
    ASSERT_TRUE(line.Await([&] { return line.disconnects == 1; }));
    // A gateway that hangs up has been sent the request, while one that refuses leaves the time of
    // the last sending at its minimum.
    EXPECT_EQ(line.network.Info().lastSendTime == kMinDateTime, isRefused);
  }
}

TEST(QVNetwork, AHandshakeThatNeverEndsTimesOut) {
  Line line(Echo);
  const Listener silent;
  line.config.port = silent.Port();
  line.config.retryCount = 0;
  line.network.Connect();
  // The socket is held open to the end of the test, since closing it would break the handshake
  // before its time is up. The byte read below proves that the client has begun it.
  const FileDescriptor accepted = silent.Accept();
  char hello;
  ASSERT_EQ(::read(accepted.Get(), &hello, 1), 1);

  line.Pass(15s);
  EXPECT_TRUE(line.IsIn(NetworkState::Connecting));
  // At 15 s sharp the client is still connecting; this millisecond goes beyond the limit, and the
  // end has one more frame to be reported in.
  line.Pass(1ms);
  line.Pass(0ms);
  EXPECT_EQ(line.disconnects, 1);
}

TEST(QVNetwork, PingsAfterTenIdleSeconds) {
  Line line(Echo);
  line.network.Connect();
  ASSERT_TRUE(line.Await([&] { return line.connects == 1; }));

  line.Pass(10s);
  EXPECT_EQ(line.network.NumberOfRequestsInQueue(), 0u);
  line.Pass(1ms);

  ASSERT_TRUE(line.AwaitRequests(1));
  EXPECT_EQ(line.gateway.Requests()[0].header.service, "ping");
  EXPECT_EQ(line.Tokens(), Texts{"ping"});
}

TEST(QVNetwork, WhatAnswersNoCallIsAPushMessageAndTheCallWaitsOn) {
  Line line([](const NetworkRequest& request) {
    // The first reply has an empty token, which isn't that of "a". Both frames travel in one
    // piece, so the client has to go on to the second after handing out the push message.
    return Reaction{{ReplyTo({}, "pushed") + ReplyTo(request, "reply")}};
  });
  const Subscription onPush = line.network.pushMessageReceived.Subscribe(
      [&](const NetworkResponse& message) { line.replies.push_back("(" + message.payload + ")"); });
  line.Send("a");
  line.network.Connect();

  ASSERT_TRUE(line.AwaitReplies(2));
  EXPECT_EQ(line.replies, (Texts{"(pushed)", "reply"}));
}

TEST(QVNetwork, ABlockingFlushSendsAllAndItsRepliesWaitUntilThePauseIsOver) {
  Line line([](auto& request) { return request.payload == "c" ? Stall(request) : Echo(request); });
  line.Send("a");
  line.Send("b");
  // There is no connection before Connect, so nothing can be sent and the result is false.
  EXPECT_FALSE(line.network.FlushCallsBlocking(30s));
  line.network.Connect();
  ASSERT_TRUE(line.IsIn(NetworkState::Connecting));

  // No frame runs during this call, so the handshake and both exchanges have to be completed
  // within it.
  EXPECT_TRUE(line.network.FlushCallsBlocking(30s));
  line.network.Pause();
  line.Pass(1s);
  EXPECT_EQ(line.replies, Texts{});
  line.network.Resume();
  line.Pass(0s);
  EXPECT_EQ(line.replies, (Texts{"a", "b"}));

  line.Send("c");
  // The driven clock doesn't move here, so the 20 ms can only be real time.
  EXPECT_FALSE(line.network.FlushCallsBlocking(20ms));
}

TEST(QVNetwork, APauseIsNoSilence) {
  Line line(Echo);
  line.network.Connect();
  ASSERT_TRUE(line.Await([&] { return line.connects == 1; }));
  line.network.Pause();
  // Far more than the 25 s of silence and the 10 idle seconds before a ping. If the pause counted,
  // "a" would not be the only token.
  line.Pass(60s);
  line.network.Resume();
  line.Send("a");
  ASSERT_TRUE(line.AwaitReplies(1));
  EXPECT_EQ(line.Tokens(), Texts{"a"});
}

TEST(QVNetwork, ACancelledCallIsNeitherSentNorSentAgain) {
  Line line(AtFirst(Stall));
  for (const char* text : {"a", "b", "c"}) line.Send(text);
  line.network.Connect();
  // Now "a" is under way and "b" still queued, so the two cancellations below cover both cases.
  ASSERT_TRUE(line.AwaitRequests(1));

  line.network.CancelCall("a");
  line.network.CancelCall("b");
  // Past the 25 s of silence after which "a" would be sent again.
  line.Pass(26s);

  ASSERT_TRUE(line.AwaitReplies(1));
  EXPECT_EQ(line.Tokens(), (Texts{"a", "c"}));
}

TEST(QVNetwork, AListenerMayThrowOrDisconnect) {
  Line line(Echo);
  // These two calls set no token, and their echoes match them with an equally empty one. The
  // exception must not keep the second call from its turn, and that one disconnects from within
  // its own reply.
  line.network.Send({.onResponse = [](auto&) { throw std::runtime_error("oops"); }});
  line.network.Send({.onResponse = [&](auto&) { line.network.Disconnect(); }});
  line.Send("dropped");
  line.network.Connect();

  ASSERT_TRUE(line.Await([&] { return line.disconnects > 0; }));
  // Gives a reconnection or a second report of the end ample time to show.
  line.Pass(60s);
  EXPECT_EQ(line.disconnects, 1);
  EXPECT_EQ(line.gateway.Requests().size(), 2u);
  EXPECT_EQ(line.network.NumberOfRequestsInQueue(), 0u);
}

}  // namespace
}  // namespace vorn
