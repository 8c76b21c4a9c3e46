/*
 * Works out what it costs to end the squad's rests now and, once that is paid, sends one command
 * per resting troop. GetRests measures the time left on each call, so the price and the commands
 * come from separate readings. Clicked goes from the sum through the requirement check to
 * SkipRests.
 */
#include "screens/battle/setup/battle_setup_pay_to_skip.h"

#include <chrono>
#include <vector>

#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "net/commands/battle/payment_commands.h"
#include "records/config/entity.h"
#include "screens/battle/setup/shuttle_widget.h"
#include "session/session.h"

namespace vorn {
namespace {

struct Rest {
  const config::TroopTemplate* troop;
  TimeSpan left;
  config::Resource cost;
};

std::vector<Rest> GetRests(const std::vector<const config::TroopTemplate*>& troops) {
  std::vector<Rest> rests;
  for (const config::TroopTemplate* troop : troops) {
    const TimeSpan left = TimeRemainingForTroop(User().Troops(), troop->troopUpgradePath());
    // Awake troops are left out, so an empty list means that nobody rests.
    if (left <= TimeSpan::zero()) continue;
    Rest& rest = rests.emplace_back(Rest{troop, left, {}});
    rest.cost.type = config::ResourceType::Premium;
    rest.cost.amount = TimeCost::GetCostForReturnTime(Data(), left);
  }
  return rests;
}

void SkipRests(const std::vector<const config::TroopTemplate*>& troops) {
  for (const Rest& rest : GetRests(troops)) {
    const auto skipped = std::chrono::duration_cast<std::chrono::milliseconds>(rest.left).count();
    PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(
        Online(), rest.troop->id, rest.cost.amount > 0 ? &rest.cost : nullptr, skipped);
  }
}

}  // namespace

std::optional<int32_t> BattleSetupPayToSkip::GetReturnTimeCost(const ShuttleWidget& squad) {
  const std::vector<Rest> rests = GetRests(squad.GetBattleTroops());
  // None differs from 0: with none there is nothing to skip, with 0 there are rests but they are
  // free. Two troops at 5 and 3 give 8.
  if (rests.empty()) return std::nullopt;
  int32_t cost = 0;
  for (const Rest& rest : rests) cost += rest.cost.amount;
  return cost;
}

void BattleSetupPayToSkip::Clicked(const ShuttleWidget& squad) {
  const std::optional<int32_t> cost = GetReturnTimeCost(squad);
  if (!cost) return;
  const std::vector<const config::TroopTemplate*> troops = squad.GetBattleTroops();
  if (*cost == 0) return SkipRests(troops);
  const config::Resource total{config::ResourceType::Premium, *cost};
  // The list is copied into the callback, so the answer applies to the troops on the pads at the
  // click, even if the pads change meanwhile.
  Requirements::Act(total, {User()}, [troops](RequirementActionResult result) {
    if (result.success) SkipRests(troops);
  });
}

}  // namespace vorn
