// Stands where the transport would, and answers as the test says. Requests and replies pass through
// their bytes, as they would on the wire.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "net/client/service_command.h"
#include "net/transport/network.h"
#include "records/net/user.h"

namespace vorn {

class ScriptedServer {
 public:
  static constexpr char kTicket[] = "secret-ticket";
  static constexpr char kPelno[] = "secret-pelno";
  static constexpr char kClide[] = "player-1";

  // ---- What it answers ----
  // Fills the reply to every request of a type. Any other is confirmed without a body.
  std::map<ReqRepType, std::function<void(const VornServiceReq&, VornServiceResp&)>> replies;
  // Changes the next reply to a batch, once.
  std::function<void(commands::BatchResp&)> editNextBatch;
  // Change every reply to a login, and every reply of either service as it leaves.
  std::function<void(userservice::BaseResp&)> editLogin;
  std::function<void(NetworkResponse&)> editResponse;

  std::function<bool(const NetworkCall&)> cuts;  // the connection ends over that call

  bool answering = false;                                      // while it isn't, batches wait
  bool reachable = true;                                       // while it isn't, connections fail
  CertificateFault certificateFault = CertificateFault::None;  // and this is why

  // ---- What it has answered ----
  std::vector<commands::BatchReq> batches;
  std::vector<userservice::BaseReq> userRequests;
  std::vector<network::ClientServerMessageHeader> headers;
  std::vector<VornServiceReq> Received() const;  // of all batches

  // The reply of a server that knows the script above.
  NetworkResponse Answer(const network::ClientServerMessageHeader& header,
                         std::string_view payload);

  // ---- As a transport ----
  std::unique_ptr<INetwork> MakeTransport();
  void RunFrame();
  size_t CallsWaiting() const;
  void Push(const NetworkResponse& message);

 private:
  class Transport;

  std::string AnswerBatch(commands::BatchReq batch);
  std::string AnswerUser(userservice::BaseReq request);

  std::vector<Transport*> transports_;  // the newest last
};

}  // namespace vorn
