/*
 * Copies from the host and its context the values that a world keeps for its whole life. The
 * user's part of the environment is worked out from the frozen client features, so both agree.
 */
#include "sim/host/sim_settings.h"

#include "config/game_data.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "sim/host/world_host.h"

namespace vorn {
namespace {

QueryEnv UsersEnv(const ModelContext& context, const ClientFeatureSet& features) {
  // There may be no user: then the faction is null and the castle level 0.
  const UserProfile* user = context.user;
  return {
      .data = context.Data(),
      .hasProfile = user != nullptr,
      .userFaction = user ? user->Faction().Faction() : nullptr,
      .castleLevel = user ? user->CastleLevel() : 0,
      .boostScaling = features.IsFeatureEnabled(ClientFeatureType::BoostHQScaling),
      .spaceBridgeArrivalForm =
          features.IsFeatureEnabled(ClientFeatureType::UseSpaceBridgeArrivalForm),
  };
}

}  // namespace

// The order counts: `env` reads `clientFeatures`, which is declared, and so initialised, before
// it.
SimSettings::SimSettings(const WorldHost& host, int32_t castleLevel)
    : tunables(host.Context().features),
      clientFeatures(host.Context().clientFeatures.Freeze(host.Context().Data())),
      env(UsersEnv(host.Context(), clientFeatures)),
      appVersion(host.Context().device.appVersion),
      headless(host.headless),
      trace(host.trace) {
  // With 7 the world sees level 7; with 0 the user's own level stays.
  if (castleLevel > 0) env.castleLevel = castleLevel;
}

}  // namespace vorn
