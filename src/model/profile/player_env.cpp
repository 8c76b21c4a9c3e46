#include "model/profile/player_env.h"

#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"

namespace vorn {
namespace {

// The translator decides on its own whether a faction's wording goes first.
class LangTexts : public EntityTexts {
 public:
  bool HasTran(std::string_view id) const override { return !Lang::Tran(id, "").empty(); }
  std::string Tran(std::string_view id, Replacements replacements,
                   std::optional<std::string_view> fallback, bool) const override {
    return Lang::Tran(id, replacements, fallback);
  }
};

}  // namespace

QueryEnv GetQueryEnv(const PlayerProfile& player) {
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
