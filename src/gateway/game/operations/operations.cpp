/*
 * Builds the table of handlers and sends each request through it. All() has every subject add its
 * handlers on the first call and then shares that one constant table. Apply() starts with a
 * response marked OK, which the handler for the request's type may fill or decline.
 */
#include "gateway/game/operations/operations.h"

namespace vorn {

const Operations& Operations::All() {
  // Two subjects that claim the same type make Add throw here, on first use.
  static const Operations all = [] {
    Operations operations;
    AddSessionOperations(operations);
    AddProfileOperations(operations);
    AddHomeOperations(operations);
    AddArmyOperations(operations);
    AddBattleOperations(operations);
    AddRewardOperations(operations);
    AddPurchaseOperations(operations);
    AddContestOperations(operations);
    AddRaidOperations(operations);
    AddWarOperations(operations);
    AddRankingOperations(operations);
    AddAllianceOperations(operations);
    AddMembershipOperations(operations);
    AddProjectOperations(operations);
    AddChatOperations(operations);
    return operations;
  }();
  return all;
}

VornServiceResp Operations::Apply(ServedPlayer& player, const VornServiceReq& request) const {
  VornServiceResp response;
  response.id = request.id;
  response.type = request.type;
  response.status = commands::RespStatus::OK;
  if (const auto handler = handlers_.find(request.type); handler != handlers_.end()) {
    handler->second(player, request, response);
  } else {
    // Only an unknown type is declined here; what a handler throws passes on to the caller.
    Decline(response);
  }
  return response;
}

void Operations::Decline(VornServiceResp& response) {
  response.status = commands::RespStatus::SERVER_ERROR;
  response.errorMessage = "This server can't do that";
}

}  // namespace vorn
