/*
 * Estimates the power of a battle zone and finds the config's difficulty band for a power relative
 * to the player's own squad.
 */
#include "model/progress/battle_zone_utils.h"

#include <cmath>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn::BattleZoneUtils {

float GetPower(const config::BattleZoneTemplate* zone, const UserProfile& user) {
  if (!zone) return 0;
  if (zone->recommendedPower > 0) return static_cast<float>(zone->recommendedPower);
  if (!zone->powerRange) return 0;

  constexpr float kStep = 25;
  auto power = static_cast<float>(zone->powerRange->min);
  // A higher skill lowers the estimate: a minimum of 1000 with skill 1.25 gives 800, which is
  // already 32 steps of 25. A factor close to 0 is left out, as dividing by it would blow up the
  // result.
  if (std::fabs(user.skillFactor) > 0.01f) power /= user.skillFactor;
  return static_cast<float>(RoundToEven(power / kStep)) * kStep;
}

const config::BattleDifficultyTemplate* GetDifficulty(float power, const UserProfile& user,
                                                      bool useMax) {
  const int32_t playerPower =
      useMax ? user.Troops().GetMaxSquadPower() : user.Squads().GetCurrentSquadPower();
  const float ratio = power / static_cast<float>(playerPower);  // infinite without troops
  // A bound of 0 leaves that side open, and both bounds are inclusive. Where bands meet, say at
  // 1.5, the first in config order wins. An infinite ratio fits only a band without an upper
  // bound.
  for (const auto& band : user.Context().Data().battleDifficultyConfig) {
    if ((band.minZoneRelativePower == 0 || ratio >= band.minZoneRelativePower) &&
        (band.maxZoneRelativePower == 0 || ratio <= band.maxZoneRelativePower)) {
      return &band;
    }
  }
  Logger::WarnCh(LogChannels::Config, "No valid difficulty template for power ratio", ratio,
                 "player power:", playerPower, "battlezone power:", power);
  return nullptr;
}

}  // namespace vorn::BattleZoneUtils
