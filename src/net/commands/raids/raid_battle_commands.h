// Going to a raid base, to look or to fight, and coming back. The routine of the screen calls
// Execute, awaits the result and travels to what MakeWorldSetup gives.
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "net/client/service_command.h"
#include "records/config/live.h"
#include "records/net/battle_ops.h"

namespace vorn {

class OnlineState;
class RaidWorldSetup;
class TileWorld;
class WorldSetup;

class ScoutAllianceRaidBaseCommand {
 public:
  ScoutAllianceRaidBaseCommand(OnlineState& online, std::string eventId, std::string baseId)
      : online_(online), eventId_(std::move(eventId)), baseId_(std::move(baseId)) {}

  VornServiceResult Execute();
  // Null without a connection or an answer, and when the configs have no such base any more.
  // Mocked play visits the user's own.
  std::unique_ptr<WorldSetup> MakeWorldSetup(const VornServiceResult& result);

 private:
  OnlineState& online_;
  const std::string eventId_;
  const std::string baseId_;
};

// For a base whose lock the user holds.
class AttackRaidBaseCommand {
 public:
  AttackRaidBaseCommand(OnlineState& online, std::string eventId, liveconfig::AllianceRaidBase base)
      : online_(online), eventId_(std::move(eventId)), base_(std::move(base)) {}

  VornServiceResult Execute();
  // Once: pays for the battle and gives its setup. Null, and nothing is paid, without a connection
  // or when the base can't be fought.
  std::unique_ptr<RaidWorldSetup> MakeWorldSetup(const VornServiceResult& result);
  // Why it can't. OK: the answer names no reason.
  commands::LockAttemptStatus Refusal() const { return refusal_; }

 private:
  OnlineState& online_;
  const std::string eventId_;
  const liveconfig::AllianceRaidBase base_;
  commands::LockAttemptStatus refusal_ = commands::LockAttemptStatus::OK;
};

// Applies the outcome and sends it at once, with what is left of the base. It runs inside the
// world's last tick. Once the server has taken it, the alliance reads of it in the event's channel;
// else see RaidState::saveRefused.
namespace SaveRaidCommand {
void CreateAndEnqueue(OnlineState& online, TileWorld& world);
}

}  // namespace vorn
