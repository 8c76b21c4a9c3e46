#include "gateway/game/operations/operations.h"

namespace vorn {

const Operations& Operations::All() {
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
  if (const auto handler = handlers_.find(request.type); handler != handlers_.end()) {
    handler->second(player, request, response);
    response.status = commands::RespStatus::OK;
  } else {
    response.status = commands::RespStatus::SERVER_ERROR;
    response.errorMessage = "This server doesn't serve it";
  }
  return response;
}

bool Operations::IsDeclined(const VornServiceResp& response) const {
  const auto answered = hasBody_.find(response.type);
  return !handlers_.contains(response.type) ||
         (answered != hasBody_.end() && !answered->second(response));
}

}  // namespace vorn
