#include "gateway/game/operations/operations.h"

#include "foundation/collections/lists.h"

namespace vorn {
namespace {

// Not served, and nothing of the player is lost by saying so: the response has no body, and whoever
// asked shows his own failure. Any other request that isn't served fails its batch.
constexpr ReqRepType kDeclined[] = {
    // Nothing is pushed to a device from here, and nobody advertises.
    ReqRepType::RegisterDevice, ReqRepType::UpdateKochavaAttribution,
    // Alliances and chat
    ReqRepType::CreateAlliance, ReqRepType::FindAlliance, ReqRepType::GetAllianceRecommendations,
    ReqRepType::RequestMembership, ReqRepType::GetAllianceMembers, ReqRepType::GetAllianceProjects,
    ReqRepType::ContributeToAllianceProject, ReqRepType::OnlineStatus, ReqRepType::GiftChest,
    ReqRepType::GetChat,
    // Contests
    ReqRepType::StartPersonalTournament, ReqRepType::StartKingdomLeague, ReqRepType::StartEliteMode,
    ReqRepType::GetWarProgress, ReqRepType::ScoutWarRival, ReqRepType::AttackContestNode,
    ReqRepType::GetRecentAllianceWars, ReqRepType::PointsEventContributionLeaderboard,
    ReqRepType::AlliancePointsEventLeaderboard,
    // Raids
    ReqRepType::AllianceRaidBaseStats, ReqRepType::ScoutRaidBase, ReqRepType::LockRaidBase,
    ReqRepType::AttackRaidBase, ReqRepType::RaidBaseDamageContributionLeaderboard};

}  // namespace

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
    AddRankingOperations(operations);
    return operations;
  }();
  return all;
}

VornServiceResp Operations::Apply(ServedPlayer& player, const VornServiceReq& request) const {
  constexpr char kNotServed[] = "This server doesn't serve it";
  VornServiceResp response;
  response.id = request.id;
  response.type = request.type;
  if (const auto handler = handlers_.find(request.type); handler != handlers_.end()) {
    handler->second(player, request, response);
    response.status = commands::RespStatus::OK;
  } else {
    Require(Contains(kDeclined, request.type), kNotServed);
    response.status = commands::RespStatus::SERVER_ERROR;
    response.errorMessage = kNotServed;
  }
  return response;
}

}  // namespace vorn
