/*
 * Gathers what record queries need to know about a player into one QueryEnv. Faction, castle level
 * and feature flags are read at the time of the call, so ask for a new one after they change
 * instead of storing it.
 */
#include "model/profile/player_env.h"

#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"

namespace vorn {
namespace {

// Forwards the EntityTexts interface to the static functions of `Lang` and has no state of its
// own.
class LangTexts : public EntityTexts {
 public:
  bool HasTran(std::string_view id) const override { return Lang::HasTran(id); }
  std::string Tran(std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback,
                   bool allowFactionLookup) const override {
    return Lang::Tran(id, replacements, fallback, allowFactionLookup);
  }
  std::string_view CurrentLanguage() const override { return Lang::CurrentLanguage(); }
};

}  // namespace

QueryEnv GetQueryEnv(const PlayerProfile& player) {
  // Static because the result carries a pointer to it, which must stay valid after the return;
  // having no state, one instance serves all players.
  static const LangTexts texts;
  const ModelContext& context = player.Context();
  return {
      .data = context.Data(),
      .hasProfile = true,
      .userFaction = player.Faction().Faction(),
      .castleLevel = player.CastleLevel(),
      .boostScaling = context.IsFeatureEnabled(ClientFeatureType::BoostHQScaling),
      .spaceBridgeArrivalForm =
          context.IsFeatureEnabled(ClientFeatureType::UseSpaceBridgeArrivalForm),
      .texts = &texts,
  };
}

}  // namespace vorn
