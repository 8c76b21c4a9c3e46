/*
 * Plays the server's side in memory. Each Transport registers itself with its ScriptedServer and
 * queues the calls sent to it; RunFrame then moves every transport on by one step, which is to
 * connect, fail, wait or answer a single call. Answer decodes the payload by service, builds the
 * reply from the script, and records the header and the request for the test to inspect. The
 * server must outlive its transports, as they hold a reference to it.
 */
#include "net/support/scripted_server.h"

#include <utility>

#include "foundation/collections/lists.h"
#include "foundation/time/device_clock.h"
#include "records/record.h"

namespace vorn {

class ScriptedServer::Transport : public INetwork {
 public:
  explicit Transport(ScriptedServer& server) : server_(server) {
    server.transports_.push_back(this);
  }
  ~Transport() override { std::erase(server_.transports_, this); }

  void Connect() override { state_ = NetworkState::Connecting; }
  // Waiting calls are dropped without a response. The event is raised last, so that its handlers
  // find the state already reset.
  void Disconnect() override {
    state_ = NetworkState::NotConnected;
    if (!server_.reachable) lastSendTime_ = kMinDateTime;  // another attempt has failed
    calls.clear();
    isUnderWay_ = false;
    disconnected.Raise();
  }
  void Pause() override { paused_ = true; }
  void Resume() override { paused_ = false; }
  void Send(NetworkCall call) override { calls.push_back(std::move(call)); }
  // Never waits; it only tells whether nothing is left to send.
  bool FlushCallsBlocking(TimeSpan) override { return calls.empty(); }
  ConnectionInfo Info() const override {
    return {.state = state_,
            .lastSendTime = lastSendTime_,
            .certificateFault = server_.certificateFault};
  }

  void RunFrame() {
    if (paused_ || state_ == NetworkState::NotConnected) return;
    if (!server_.reachable) return Disconnect();
    // The first frame after Connect only raises the event, so the earliest call is handled one
    // frame later.
    if (std::exchange(state_, NetworkState::Connected) == NetworkState::Connecting) {
      return connected.Raise();
    }
    if (calls.empty()) return;
    // Stamped once per call, so a call that waits many frames keeps its original send time.
    if (!std::exchange(isUnderWay_, true)) lastSendTime_ = DeviceClock::Now();
    // Only batches are held back; a login is answered even now.
    if (calls.front().header.service == "gameservice" && !server_.answering) return;
    if (server_.cuts && server_.cuts(calls.front())) return Disconnect();
    // The call leaves the queue before its callback runs, because the callback may send or
    // disconnect and so change the queue.
    const NetworkCall call = std::move(calls.front());
    calls.pop_front();
    isUnderWay_ = false;
    call.onResponse(server_.Answer(call.header, call.payload));
  }

  std::deque<NetworkCall> calls;

 private:
  ScriptedServer& server_;
  NetworkState state_ = NetworkState::NotConnected;
  DateTime lastSendTime_ = kMinDateTime;
  bool isUnderWay_ = false;  // the first call
  bool paused_ = false;
};

std::unique_ptr<INetwork> ScriptedServer::MakeTransport() {
  return std::make_unique<Transport>(*this);
}

void ScriptedServer::RunFrame() {
  // Iterates over a copy, since a frame may create or destroy transports. The check skips those
  // already gone, and new ones wait for the next frame.
  for (Transport* transport : std::vector(transports_)) {
    if (Contains(transports_, transport)) transport->RunFrame();
  }
}

size_t ScriptedServer::CallsWaiting() const {
  return transports_.empty() ? 0 : transports_.back()->calls.size();
}

void ScriptedServer::Push(const NetworkResponse& message) {
  // Needs a living transport; the newest one receives the message.
  transports_.back()->pushMessageReceived.Raise(message);
}

std::vector<VornServiceReq> ScriptedServer::Received() const {
  std::vector<VornServiceReq> all;
  for (const commands::BatchReq& batch : batches) {
    all.insert(all.end(), batch.requests.begin(), batch.requests.end());
  }
  return all;
}

NetworkResponse ScriptedServer::Answer(const network::ClientServerMessageHeader& header,
                                       std::string_view payload) {
  headers.push_back(header);
  NetworkResponse response;
  response.header.tokenid = header.tokenid;
  if (header.service == "gameservice") {
    response.payload = AnswerBatch(veskel::FromBytes<commands::BatchReq>(payload));
  } else if (header.service == "userservice") {
    response.payload = AnswerUser(veskel::FromBytes<userservice::BaseReq>(payload));
  }
  // Runs after serialisation, so it sees the payload as bytes.
  if (editResponse) editResponse(response);
  return response;
}

std::string ScriptedServer::AnswerBatch(commands::BatchReq batch) {
  commands::BatchResp reply;
  reply.status = commands::RespStatus::OK;
  for (const VornServiceReq& request : batch.requests) {
    VornServiceResp& response = reply.responses.emplace_back();
    if (const auto fill = replies.find(request.type); fill != replies.end()) {
      fill->second(request, response);
    }
    // Set after the script has run, because a script may replace the whole response. A status it
    // chose is kept; only an unknown one becomes that of the batch.
    response.type = request.type;
    if (response.status == commands::RespStatus::UNKNOWN_RESP) response.status = reply.status;
  }
  batches.push_back(std::move(batch));
  // Emptied before it is called, so the callback can install another for the batch after.
  if (editNextBatch) std::exchange(editNextBatch, nullptr)(reply);
  return veskel::ToBytes(reply);
}

std::string ScriptedServer::AnswerUser(userservice::BaseReq request) {
  userservice::BaseResp reply;
  reply.id = request.id;
  reply.type = request.type;
  reply.status = userservice::ReqRepStatus::OK;
  if (request.reqAllInOneLogin) {
    userservice::RespAllInOneLogin& login = reply.respAllInOneLogin.Ensure();
    login.authenticationTicket = kTicket;
    login.pelno = kPelno;
    login.clide = kClide;
    if (editLogin) editLogin(reply);
  }
  userRequests.push_back(std::move(request));
  return veskel::ToBytes(reply);
}

}  // namespace vorn
