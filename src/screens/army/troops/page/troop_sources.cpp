/*
 * Fills a panel with the pictures of chests that can give a troop, the name of one chest and a
 * sentence on the troop's sources. SetTroop asks for the source chests in the player's
 * environment, loads a picture into one slot after another and hides the slots left over. The
 * sentence comes from DescribeSources, which adds a campaign if FindCampaignFor knows one.
 */
#include "screens/army/troops/page/troop_sources.h"

#include "config/entities/chests.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/meta.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// The reward is resolved for the user's own faction before it is compared. The first campaign that
// matches wins, and a null line matches none.
const config::CampaignGroup* FindCampaignFor(const config::TroopUpgradePath* line) {
  for (const config::CampaignGroup& campaign : Data().campaignGroups) {
    const auto* prize = veskel::As<config::TroopUnlockReward>(campaign.displayRewardOverride.get());
    if (line && prize && GetTroopUpgradePath(*prize, User().Faction().Faction()) == line) {
      return &campaign;
    }
  }
  return nullptr;
}

std::string DescribeSources(const config::TroopTemplate& troop) {
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  // The first key is used only where the language has it. With either key, a troop without a
  // faction leaves the placeholder empty.
  const char* key = Lang::HasTran("troop-faction-locked-info-bottom")
                        ? "troop-faction-locked-info-bottom"
                        : "troop-locked-info-bottom";
  std::string text =
      Lang::Tran(key, {{"ForcedFaction", faction ? Lang::Tran(faction->nameSingular) : ""}},
                 "This [ForcedFaction] can be found in this Crystal.");
  if (const config::CampaignGroup* campaign = FindCampaignFor(troop.troopUpgradePath())) {
    text += " " + Lang::Tran("troop-locked-campaign", {{"campaign", Lang::Tran(campaign->name)}});
  }
  return text;
}

}  // namespace

void TroopSources::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("crystalPortraits", crystalPortraits_);
  settings.Add("crystalLabel", crystalLabel_);
  settings.Add("infoLabel", infoLabel_);
}

void TroopSources::SetTroop(const config::TroopTemplate& troop) {
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  const QueryEnv env = GetQueryEnv(User());
  std::string name;
  size_t shown = 0;
  if (troop.troopUpgradePath()) {
    for (const auto* chest : GetSourceChests(env, *troop.troopUpgradePath(), faction)) {
      // Null chests are skipped, and so are all further ones once the slots are full.
      if (!chest || shown == crystalPortraits_.size()) continue;
      const config::ChestFactionOverrides details = GetChestDetails(env, *chest, faction);
      if (name.empty()) name = GetChestTexts(env, details).name;
      const config::ScalingSprite* image = GetUIImage(env, details, faction);
      const config::MavelAsset* icon = GetIcon(env, details, faction);
      // A slot is used up only by a chest with a picture, so the filled ones stay in front without
      // gaps: with 3 slots and 1 picture, slots 1 and 2 are hidden below.
      if (!image && !icon) continue;
      LoadPortraitInto(crystalPortraits_[shown++], image ? PortraitOf(image) : PortraitOf(icon));
    }
  }
  for (size_t i = 0; i < crystalPortraits_.size(); ++i) {
    crystalPortraits_[i]->Object().SetActive(i < shown);
  }
  PopulateUtil::Populate(crystalLabel_, std::move(name));
  PopulateUtil::Populate(infoLabel_, DescribeSources(troop));
}

REGISTER_COMPONENT(TroopSources);

}  // namespace vorn
