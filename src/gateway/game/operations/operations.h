// What the server does for each type of request. The other files of this folder fill the table, a
// subject each. A step that the player can't have taken throws, which fails the whole batch. One
// that isn't served is declined, by the status of its response.
#pragma once

#include <fmt/format.h>

#include <functional>
#include <map>
#include <stdexcept>
#include <string_view>

#include "net/client/service_command.h"
#include "records/net/envelope.h"

namespace vorn {

class ServedPlayer;

class Operations {
 public:
  static const Operations& All();

  VornServiceResp Apply(ServedPlayer& player, const VornServiceReq& request) const;

  // ---- Filling it ----
  using Handler = std::function<void(ServedPlayer&, const VornServiceReq&, VornServiceResp&)>;
  void Add(ReqRepType type, Handler handler) {
    if (!handlers_.emplace(type, std::move(handler)).second) {
      throw std::logic_error("Two operations serve the same request");
    }
  }

  // `apply(player, body)` keeps what the client has done, and the response only confirms it.
  template <class Body, class Keep>
  void Audit(ReqRepType type, veskel::Box<Body> VornServiceReq::*body, Keep apply) {
    Add(type, [=](ServedPlayer& player, const VornServiceReq& request, VornServiceResp&) {
      apply(player, BodyOf(request.*body));
    });
  }

  // `answer(player, body)` gives the body of the response. Without one the request is declined.
  template <class Body, class Reply, class Respond>
  void Answer(ReqRepType type, veskel::Box<Body> VornServiceReq::*body,
              veskel::Box<Reply> VornServiceResp::*reply, Respond answer) {
    Add(type, [=](ServedPlayer& player, const VornServiceReq& request, VornServiceResp& response) {
      response.*reply = answer(player, BodyOf(request.*body));
      if (!(response.*reply)) Decline(response);
    });
  }

  template <class Body>
  static const Body& BodyOf(const veskel::Box<Body>& body) {
    if (!body) throw std::invalid_argument("The request is incomplete");
    return *body;
  }

 private:
  static void Decline(VornServiceResp& response);

  std::map<ReqRepType, Handler> handlers_;
};

void AddSessionOperations(Operations& operations);
void AddProfileOperations(Operations& operations);
void AddHomeOperations(Operations& operations);
void AddArmyOperations(Operations& operations);
void AddBattleOperations(Operations& operations);
void AddRewardOperations(Operations& operations);
void AddPurchaseOperations(Operations& operations);
void AddContestOperations(Operations& operations);
void AddRaidOperations(Operations& operations);
void AddWarOperations(Operations& operations);
void AddRankingOperations(Operations& operations);
void AddAllianceOperations(Operations& operations);
void AddMembershipOperations(Operations& operations);
void AddProjectOperations(Operations& operations);
void AddChatOperations(Operations& operations);

// ---- For operations; both throw std::invalid_argument ----

inline void Require(bool holds, const char* otherwise) {
  if (!holds) throw std::invalid_argument(otherwise);
}

// What the pointer points at: the `what` that a request has named by `id`.
template <class Pointer>
auto& Known(const Pointer& found, std::string_view what, std::string_view id) {
  if (!found) throw std::invalid_argument(fmt::format("There is no {} \"{}\"", what, id));
  return *found;
}

}  // namespace vorn
