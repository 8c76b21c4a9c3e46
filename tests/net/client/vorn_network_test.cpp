/*
 * Drives the client's command queue against a scripted server and checks when commands leave, how
 * they are grouped, and what a reply, a refusal or a lost connection does to them. Audit enqueues
 * a command and Call executes one; both return a result that the tests read after moving time on
 * by frames. The server collects the batches it gets, answers by itself once answering is set, and
 * lets a test alter replies through editNextBatch or editResponse. Tests that need a fresh client
 * for each case build their own TestClient inside the loop instead of using the fixture.
 */
#include "net/client/vorn_network.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "model/rewards/user_records.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using commands::BatchResp;
using commands::RespStatus;
using Types = std::vector<ReqRepType>;

// The two go out differently: an audit may wait in the queue for others, a call hurries the queue
// along, and the two don't share a batch.
constexpr ReqRepType kAudit = ReqRepType::UpdateSwitches;
constexpr ReqRepType kCall = ReqRepType::Poll;

// The tests look at queueing and replies, not at what a command carries, so the request stays as
// it was made.
void NoBody(VornServiceReq&) {}

class VornNetworkTest : public testing::Test {
 protected:
  VornServiceResult Audit(CommandHandlers handlers = {}) {
    return online.Enqueue(kAudit, NoBody, std::move(handlers));
  }
  VornServiceResult Call(CommandHandlers handlers = {}) {
    return online.Execute(kCall, NoBody, std::move(handlers));
  }

  // A reply has come in this very frame, and the server goes on answering.
  void JustAnswered() {
    server.answering = true;
    const VornServiceResult result = Call();
    // Stops as soon as the result is finished, so a wait measured afterwards starts from this
    // reply.
    client.RunUntil([&] { return result.Finished(); });
    server.batches.clear();
  }

  // Gives the time by the device clock, in steps of whole frames. The outcome of RunUntil is
  // dropped: if sending never starts, the time until it gave up comes back and is compared like
  // any other.
  TimeSpan TimeUntilSending() {
    const DateTime start = DeviceClock::Now();
    client.RunUntil([&] { return network.Status() == VornNetworkStatus::Sending; });
    return DeviceClock::Now() - start;
  }

  // One number for each batch in order of arrival, so {10, 2} means twelve commands in two
  // batches.
  std::vector<size_t> BatchSizes() const {
    std::vector<size_t> sizes;
    for (const auto& batch : server.batches) sizes.push_back(batch.requests.size());
    return sizes;
  }

  // Must be declared before the references below, which are initialised from it in order of
  // declaration.
  TestClient client;
  OnlineState& online = client.Online();
  VornNetwork& network = online.Network();
  ScriptedServer& server = client.server;
};

// ---- When and how commands go out ----

TEST_F(VornNetworkTest, HowLongCommandsWaitAfterAReply) {
  // Ten audits fit one batch and wait the full 3000ms. The eleventh is more than a batch holds,
  // which cuts the wait to 500ms. A call or FlushASAP cuts it as well, even with a single audit
  // queued or none.
  const struct {
    int audits;
    bool call, asap;
    TimeSpan wait;
  } cases[] = {
      {10, false, false, 3000ms}, {11, false, false, 500ms}, {1, false, true, 500ms},
      {0, true, false, 500ms},    {1, true, false, 500ms},
  };
  for (const auto& [audits, call, asap, wait] : cases) {
    JustAnswered();
    for (int i = 0; i < audits; ++i) Audit();
    if (call) Call();
    if (asap) online.FlushASAP();
    EXPECT_EQ(TimeUntilSending(), wait) << audits << " " << call << " " << asap;
    // The cases share one client, so the queue has to be empty again or these commands would count
    // towards the next case.
    client.Flush();
  }
}

TEST_F(VornNetworkTest, AClockThatIsSetBackHoldsNothingUp) {
  JustAnswered();
  // The last reply now lies an hour in the future. A wait counted from it would take that hour and
  // the usual delay on top; the audit has to leave in the next frame instead.
  client.Pass(-1h);
  Audit();
  EXPECT_EQ(TimeUntilSending(), TestClient::kFrame);
}

TEST_F(VornNetworkTest, ABatchHoldsUpToTenLeadingCommandsOfOneKind) {
  // Ten audits fill the first batch. The other two go without company because calls stand behind
  // them, and the last audit can't overtake those calls to join them, so the order of the queue is
  // kept.
  for (int i = 0; i < 12; ++i) Audit();
  Call();
  Call();
  Audit();
  client.Flush();
  EXPECT_EQ(BatchSizes(), (std::vector<size_t>{10, 2, 2, 1}));
}

TEST_F(VornNetworkTest, TheEnvelopeTellsWhoAsksAndWhatHeHas) {
  client.settings.SetLanguage("de");
  client.User().Records().lastPollTime = 42;
  Call();
  // The batch must be with the server before the clock moves, so that the 700ms count as time
  // spent waiting for its reply.
  ASSERT_TRUE(client.RunUntil([&] { return server.CallsWaiting() == 1; }));
  client.Pass(700ms);
  client.Flush();
  client.settings.SetLanguage("en");
  Call();
  client.Flush();

  const commands::BatchReq& batch = server.batches.at(0);
  EXPECT_EQ(batch.authenticationTicket, ScriptedServer::kTicket);
  EXPECT_EQ(batch.cmsVersion, client.Data().version);
  EXPECT_EQ(batch.language, "de");
  EXPECT_EQ(batch.environmentClassifier, "dev");
  EXPECT_EQ(batch.registrationTimestamp, client.User().registrationTime);
  EXPECT_EQ(batch.lastNotificationsTime, 42);
  EXPECT_TRUE(batch.supportsCMSViaHTTP && batch.handshakes);

  const commands::BatchReq& next = server.batches.at(1);
  // Ids rise by one from batch to batch, and each batch can report how long the one before it
  // took: here the 700ms passed by hand and one frame more.
  EXPECT_EQ(next.id, batch.id + 1);
  EXPECT_EQ(TimeSpan(next.previousResponseTime), 700ms + TestClient::kFrame);
  const auto& header = server.headers.back();
  EXPECT_EQ(header.authentication, ScriptedServer::kTicket);
  EXPECT_EQ(header.version, client.app.appVersion);
  EXPECT_TRUE(header.tokenid.starts_with("BatchReq-" + std::to_string(next.id) + "-13"));
}

TEST_F(VornNetworkTest, PausingSendsOneBatchAndClosingWaitsForAll) {
  // Makes three batches of 10, 10 and 5, of which pausing may send only the first.
  for (int i = 0; i < 25; ++i) Audit();
  online.Pause();
  EXPECT_EQ(server.CallsWaiting(), 1u);
  server.answering = true;
  client.RunFrames(100);
  // A command leaves the queue when its reply is handled, not when it is sent. While paused no
  // reply is handled, so the ten that went out are still counted.
  EXPECT_EQ(client.Queued().size(), 25u);

  online.Resume();
  const RoutineHandle draining = online.routines.Start(online.DrainQueue());
  // Dividing the two durations gives a number of frames. The limit of 2s is shorter than the
  // 3000ms that audits may otherwise wait, so draining has to hurry.
  EXPECT_TRUE(client.RunUntil([&] { return !draining.IsRunning(); }, 2s / TestClient::kFrame));
  EXPECT_EQ(client.QueuedTypes(), Types{});

  server.answering = false;
  // This audit arrives a frame after the drain has begun. The routine must therefore not end at
  // once over an empty queue, and with a server that stays silent it must still give up within 6s.
  const auto late = online.Context().delayed.NextFrame([this] { Audit(); });
  const RoutineHandle hopeless = online.routines.Start(online.DrainQueue());
  EXPECT_TRUE(hopeless.IsRunning());
  EXPECT_TRUE(client.RunUntil([&] { return !hopeless.IsRunning(); }, 6s / TestClient::kFrame));
}

// ---- Replies ----

TEST_F(VornNetworkTest, ResponsesConfirmOnlyWhatWasSentAndAnUnansweredCommandGoesAgain) {
  // Counts which of three commands are finished after the edited reply, then flushes and checks
  // that all of them get there in the end. The edited reply answers the two audits only, as the
  // call goes in a later batch, so 2 is the most it can confirm.
  const auto confirmedAfter = [&](std::function<void(BatchResp&)> edit) {
    const VornServiceResult results[] = {Audit(), Audit(), Call()};
    server.editNextBatch = edit;
    server.answering = true;
    // The edit is emptied once it has been used, which stops the frames before the call has its
    // own reply.
    client.RunUntil([&] { return !server.editNextBatch; });
    const auto confirmed = std::ranges::count_if(results, &VornServiceResult::Finished);
    client.Flush();
    EXPECT_TRUE(std::ranges::all_of(results, &VornServiceResult::Finished));
    return confirmed;
  };
  // With one of two responses removed, 1 audit is confirmed. A surplus response confirms nobody
  // else, which leaves 2. An id of 7 belongs to neither audit, so that response is passed over and
  // 1 remains.
  EXPECT_EQ(confirmedAfter([](BatchResp& reply) { reply.responses.pop_back(); }), 1);
  EXPECT_EQ(confirmedAfter([](BatchResp& reply) { reply.responses.emplace_back(); }), 2);
  EXPECT_EQ(confirmedAfter([](BatchResp& reply) { reply.responses[0].id = 7; }), 1);
  EXPECT_TRUE(client.Logged("Could not find command mapped to 7"));
  EXPECT_FALSE(client.Incident());
}

TEST_F(VornNetworkTest, AHandlerThatThrowsHasNothingSentAgainAndKeepsNobodyWaiting) {
  const VornServiceResult first =
      Audit({.onResponse = [](auto&) { throw std::runtime_error("oops"); }, .curtain = true});
  bool told = false;
  const Subscription pending = first.Then([&](auto&) { told = true; });
  const VornServiceResult second = Audit();
  client.Flush();
  // The exception stays within its own command: whoever waits for the first is told, the second in
  // the same batch is finished, and the curtain is lifted. A single batch of 2 shows that neither
  // was repeated.
  EXPECT_TRUE(told && second.Finished());
  EXPECT_EQ(BatchSizes(), std::vector<size_t>{2});
  EXPECT_EQ(client.curtainLocks, 0);
  EXPECT_TRUE(client.Logged("oops"));
}

TEST_F(VornNetworkTest, ALiveConfigComesInAReplyOrIsDownloaded) {
  server.editNextBatch = [](BatchResp& reply) {
    reply.liveConfig = FromText<liveconfig::LiveConfig>(R"(version: "live-2")");
    reply.liveConfig->publishTimestamp = 2'000'000'000'000;
  };
  Call();
  client.Flush();
  EXPECT_EQ(online.Live().Version(), "live-2");

  std::string asked;
  // Takes the place of the download and notes what was asked for, so nothing is fetched.
  online.ports.requestCMSUpdate = [&](ConfigHandleBase& handle, auto& version, auto& url, auto) {
    asked = std::string(handle.Name()) + " " + version + " " + url;
  };
  // Unlike the first reply, this one only names a version and a place to get it, so the client has
  // to ask for the download.
  server.editNextBatch = [](BatchResp& reply) {
    reply.liveConfigVersion = "live-3";
    reply.configBaseUrl = "https://cms";
  };
  Call();
  client.Flush();
  EXPECT_EQ(server.batches.back().cmsLiveConfigVersion, "live-2");
  EXPECT_EQ(asked, "liveconfig live-3 https://cms");
}

TEST_F(VornNetworkTest, AReplyPutsTheClockRightButNotOneThatWasLostAndRepeated) {
  // ASSERT_TRUE returns from this lambda only, which is why the lambda itself must return nothing.
  const auto answerAfter = [&](TimeSpan wait, int64_t serverTime) {
    server.editNextBatch = [=](BatchResp& reply) { reply.serverTime = serverTime; };
    Call();
    ASSERT_TRUE(client.RunUntil([&] { return server.CallsWaiting() == 1; }));
    client.Pass(wait);
    client.Flush();
  };
  const int64_t sentAt = online.NowMs();
  // The reply claims one second after sending but arrives after thirty. Had it been believed, the
  // clock would stand near sentAt + 1000; it has to be past sentAt + 30'000.
  answerAfter(30s, sentAt + 1000);
  EXPECT_GT(online.NowMs(), sentAt + 30'000);
  // A prompt reply is believed in both directions, even when it moves the clock by most of a day.
  // The 5000ms leave room for the frames that pass meanwhile.
  for (const TimeSpan off : {23h, -23h}) {
    const int64_t right = online.NowMs() + off.count();
    answerAfter(0s, right);
    EXPECT_NEAR(online.NowMs(), right, 5000);
  }
}

// ---- Failures ----

TEST(VornNetwork, AFailedBatchIsAnIncidentAndShutsTheClientDown) {
  const auto refusal = [](std::string text) { return TextToBytes(BatchResp::kType, text); };
  // RELOAD asks for a reload unless errorCode 1033 comes with it, which reads as another device
  // and is reported as 0. An error without a code of its own becomes 11, while 77 is passed on. An
  // empty payload and the garbled last one both count as blank.
  const struct {
    std::string payload;
    int32_t code;
    std::string says;
  } cases[] = {
      {refusal("status: RespStatus_PLAYING_ON_ANOTHER_DEVICE"), 0, "another device"},
      {refusal("status: RespStatus_RELOAD errorCode: 1033"), 0, "another device"},
      {refusal("status: RespStatus_RELOAD"), 0, "please reload"},
      {refusal("status: RespStatus_SERVER_ERROR errorMessage: 'full'"), 11, "RPC ERROR: full"},
      {refusal("status: RespStatus_NOT_AUTHORIZED errorCode: 77"), 77, "RPC ERROR: "},
      {"", 11, "BLANK RPC RESPONSE"},
      {"\x0a\x7fshort", 11, "BLANK RPC RESPONSE"},
  };
  for (const auto& [payload, code, says] : cases) {
    SCOPED_TRACE(says);
    TestClient client;
    client.server.editResponse = [bytes = payload](auto& reply) { reply.payload = bytes; };
    const VornServiceResult result = client.Online().Execute(kCall, NoBody);
    client.Flush();

    ASSERT_TRUE(client.Incident());
    EXPECT_EQ(client.Incident()->errorCode, code);
    EXPECT_NE(client.Incident()->GetLogString().find(says), std::string::npos);
    EXPECT_EQ(client.Online().Network().Status(), VornNetworkStatus::Shutdown);
    // The refused call is neither answered nor ended as offline, and the refusal isn't tracked as
    // a disconnect.
    EXPECT_FALSE(result.Finished());
    EXPECT_TRUE(client.Tracked("comms.disconnect").empty());
  }
}

TEST_F(VornNetworkTest, OnlyAPreSyncThatIsAloneMayFail) {
  const auto refuse = [](BatchResp& reply) { reply.status = RespStatus::SERVER_ERROR; };
  server.editNextBatch = refuse;
  const VornServiceResult alone = online.Execute(ReqRepType::PreSync, NoBody);
  client.Flush();
  // The failed command still finishes, without being offline and without a response, so callers
  // have to check Response before they use it.
  EXPECT_TRUE(alone.Finished() && !alone.Offline() && !alone.Response());
  EXPECT_FALSE(client.Incident());

  server.editNextBatch = refuse;
  // Both travel in one batch, so the refusal hits the call too and can't be passed over.
  online.Execute(ReqRepType::PreSync, NoBody);
  Call();
  client.Flush();
  EXPECT_TRUE(client.Incident());
}

TEST_F(VornNetworkTest, ARemoteCallStartsAClientThatWasShutDown) {
  server.editNextBatch = [](BatchResp& reply) { reply.status = RespStatus::SERVER_BUSY; };
  const VornServiceResult refused = Audit();
  client.Flush();
  ASSERT_EQ(network.Status(), VornNetworkStatus::Shutdown);

  const VornServiceResult later = Call();
  client.Flush();
  // The new start takes a second user request, and the refused audit is sent again along with the
  // call, so both are answered.
  EXPECT_TRUE(refused.Response() && later.Response());
  EXPECT_EQ(server.userRequests.size(), 2u);
}

TEST_F(VornNetworkTest, ALostConnectionEndsRemoteCallsAndKeepsAuditsForTheNextLogin) {
  std::string ended;
  Audit({.onOffline = [&] { ended += "a"; }});
  Call({.onOffline = [&] { ended += "1"; }, .curtain = true});
  Audit();
  const VornServiceResult call = Call({.onOffline = [&] { ended += "2"; }});
  nlohmann::ordered_json fields;
  network.AddLogFields(fields);
  EXPECT_EQ(fields["networkQueueCommands"], "UpdateSwitches\nPoll\nUpdateSwitches\nPoll");

  client.process.NetworkConfig().host = "where a redirect has led";
  client.GoOffline();
  EXPECT_EQ(client.process.NetworkConfig().host, client.app.Selected().host);
  // Calls are ended from the back of the queue to the front, hence 2 before 1. The letter a is
  // missing because audits are kept and their offline handler isn't run.
  EXPECT_EQ(ended, "21");
  EXPECT_TRUE(call.Finished() && call.Offline());
  EXPECT_EQ(client.curtainLocks, 0);
  EXPECT_EQ(client.QueuedTypes(), (Types{kAudit, kAudit}));
  EXPECT_FALSE(online.OnlineAndReady());
  EXPECT_EQ(client.Tracked("comms.disconnect").size(), 1u);
  EXPECT_TRUE(client.Incident()->friendlyMessage.starts_with("Could not connect"));

  server.reachable = true;
  client.Flush();
  // The calls that stood between the two audits are gone, so the audits now fit into one batch.
  EXPECT_EQ(BatchSizes(), std::vector<size_t>{2});
  EXPECT_EQ(server.userRequests.back().reqAllInOneLogin->pelno, ScriptedServer::kPelno);
}

TEST(Disconnected, ACertificateThatFailsIsNoMatterOfTheInternetConnection) {
  // The trust store matters only for an untrusted certificate: with one set, the advice names the
  // certificate, without one it falls back to the connection.
  const struct {
    CertificateFault fault;
    const char* trustStore;
    const char* advice;
  } cases[] = {
      {CertificateFault::None, "own.pem", "internet connection"},
      {CertificateFault::OutOfDate, "", "date and time"},
      {CertificateFault::Untrusted, "own.pem", "trusted certificate for localhost"},
      {CertificateFault::Untrusted, "", "internet connection"},  // a hotel's network, say
  };
  for (const auto& [fault, trustStore, advice] : cases) {
    TestClient client;
    client.app.environments.at(0).trustStore = trustStore;
    client.server.certificateFault = fault;
    client.GoOffline();
    const std::string said = client.Incident()->friendlyMessage;
    EXPECT_NE(said.find(advice), std::string::npos) << said;
  }
}

// ---- What the gateway itself says ----

TEST(GatewayResponse, ItsStatusDecidesTheIncidentAndTheReplyIsHandledAllTheSame) {
  // An empty expectation means no incident. The forced upgrade status raises none by itself, but
  // newversion with forcedUpgrade does, and its url is appended to the log text, hence the store
  // at the end.
  const std::pair<const char*, const char*> cases[] = {
      {"status: GatewayStatus_GW_FORCED_UPGRADE_REQUIRED", ""},
      {"status: GatewayStatus_GW_UNDER_MAINTENANCE",
       "In maintenance. [errorCode= 0, DebugMessage= ]"},
      {"status: GatewayStatus_GW_ACCESS_DENIED",
       "Gateway response error. [errorCode= 10, DebugMessage= GW_ACCESS_DENIED]"},
      {"newversion { forcedUpgrade: true androidUpgradeUrl: 'store' }",
       "Upgrade required. [errorCode= 0, DebugMessage= ]store"},
  };
  for (const auto& [header, expected] : cases) {
    TestClient client;
    client.server.editResponse = [text = header](NetworkResponse& reply) {
      reply.header = FromText<network::ServerClientMessageHeader>(text);
    };
    const VornServiceResult result = client.Online().Execute(kCall, NoBody);
    client.Flush();

    const auto& incident = client.Incident();
    EXPECT_EQ(incident ? incident->GetLogString() + incident->upgradeUrl.value_or("") : "",
              expected);
    EXPECT_TRUE(result.Response());
  }
}

TEST_F(VornNetworkTest, ANewVersionIsOfferedOnceAnHour) {
  server.editResponse = [](auto& reply) {
    reply.header.newversion.Ensure().androidUpgradeUrl = "x";
  };
  std::string offers;
  const Subscription offered = online.upgradeAvailable.Subscribe([&](auto& url) { offers += url; });
  // The waits add up, so the calls come about 0, 59 and 60 minutes after the first offer, and only
  // the last may bring a second x.
  for (const auto& [wait, expected] : {std::pair{0min, "x"}, {59min, "x"}, {1min, "xx"}}) {
    client.Pass(wait);
    Call();
    client.Flush();
    EXPECT_EQ(offers, expected);
  }
}

TEST_F(VornNetworkTest, OfUnsolicitedMessagesOnlyAnErrorIsAnIncident) {
  NetworkResponse message;
  message.header.status = network::GatewayStatus::GW_ERROR;
  message.header.tokenid = "hello";
  server.Push(message);
  EXPECT_FALSE(client.Incident());
  // The status is still GW_ERROR as before; the token alone decides whether it becomes an
  // incident.
  message.header.tokenid = "ERROR";
  server.Push(message);
  EXPECT_EQ(client.Incident().value().debugMessage, "GW_ERROR");
}

}  // namespace
}  // namespace vorn
