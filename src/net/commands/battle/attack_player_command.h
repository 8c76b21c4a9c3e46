// An attack on another player's base, up to the setup of its world. The routine of the screen that
// starts one goes the same way for each kind: it asks the SearchGuard, calls Execute, has the
// player agree to the Cost, awaits the result, and travels to what MakeWorldSetup gives.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;
class PVPWorldSetup;
class UserProfile;

// Keeps a double tap from starting two searches.
class SearchGuard {
 public:
  bool MayStart(float nowSeconds);  // by the frames' clock

 private:
  float lastSearchTime_ = 0;  // [s]; 0: never
};

class AttackPlayerCommand {
 public:
  explicit AttackPlayerCommand(OnlineState& online) : online_(online) {}
  virtual ~AttackPlayerCommand() = default;

  virtual const config::Resource* Cost() const = 0;  // null for none
  virtual int32_t RecommendedPower() const = 0;
  virtual std::string GetBattleZoneId() const = 0;  // "NA" for none

  // Asks the server for the opponent. Nothing is paid yet.
  virtual VornServiceResult Execute() = 0;

  // Once, when that has ended: pays for the battle and gives its setup. Null, and nothing is paid,
  // when there is no opponent, or one too large to be played, or no connection. Mocked play has an
  // opponent of its own.
  std::unique_ptr<PVPWorldSetup> MakeWorldSetup(const VornServiceResult& result);

 protected:
  virtual const commands::PlayerToAttackTO* GetPlayerToAttack(const VornServiceResp& reply) = 0;
  virtual void PrepareWorldSetup(PVPWorldSetup& setup) = 0;

  OnlineState& online_;
};

// Matchmaking finds the opponent.
class FindPlayerToAttackPvPCommand final : public AttackPlayerCommand {
 public:
  // The battles of a personal tournament have no zone.
  FindPlayerToAttackPvPCommand(OnlineState& online, const config::BattleZoneTemplate* battleZone);
  FindPlayerToAttackPvPCommand(OnlineState& online,
                               const config::EventBattleZoneTemplate& eventZone);

  const config::Resource* Cost() const override;
  int32_t RecommendedPower() const override;
  std::string GetBattleZoneId() const override;
  VornServiceResult Execute() override;

 private:
  const commands::PlayerToAttackTO* GetPlayerToAttack(const VornServiceResp& reply) override;
  void PrepareWorldSetup(PVPWorldSetup& setup) override;

  const config::BattleZoneTemplate* battleZone_;
  config::BattleType type_;
};

// The user's active squad, with his combiner if it is of the squad's faction.
model::BattleSetupTO CreateAttackSetupTO(UserProfile& user);

}  // namespace vorn
