// A war between alliances: attacking and scouting the rival's bases, and looking back.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "net/commands/battle/attack_player_command.h"
#include "records/net/contest.h"

namespace vorn {

class Alliance;
class VisitWorldSetup;

// What each attack costs the user, by his alliance's league; null where it is free.
const config::Resource* GetWarBattleCost(const OnlineState& online);

// Execute spends a strike and some morale. They stay spent unless the operation itself has failed.
class AttackWarNodeCommand final : public AttackPlayerCommand {
 public:
  AttackWarNodeCommand(OnlineState& online, std::string nodeId)
      : AttackPlayerCommand(online), nodeId_(std::move(nodeId)) {}

  const config::Resource* Cost() const override { return GetWarBattleCost(online_); }
  int32_t RecommendedPower() const override { return 0; }
  std::string GetBattleZoneId() const override { return "NA"; }
  VornServiceResult Execute() override;

  // For the player, when the server's answer gave no setup.
  std::string GetFailureText() const;

 private:
  const commands::PlayerToAttackTO* GetPlayerToAttack(const VornServiceResp& reply) override;
  void PrepareWorldSetup(PVPWorldSetup& setup) override;

  const std::string nodeId_;
  commands::RespAttackContestNode::AttackContestNodeStatus respStatus_{};
};

// A look at a node's base as it stood when the war began.
class ScoutWarRivalCommand {
 public:
  ScoutWarRivalCommand(OnlineState& online, model::WarNodeTO node)
      : online_(online), node_(std::move(node)) {}

  VornServiceResult Execute();
  // When that has ended. Null without a connection or a base; mocked play visits the user's own.
  std::unique_ptr<VisitWorldSetup> MakeWorldSetup(const VornServiceResult& result);

 private:
  OnlineState& online_;
  const model::WarNodeTO node_;
};

// Into the alliance's `warHistory`, if the alliance is still there by then.
namespace GetRecentAllianceWarsCommand {
VornServiceResult Request(OnlineState& online, const Alliance& alliance);
}

}  // namespace vorn
