#include "screens/army/crystals/space_bridge_results.h"

#include <fmt/format.h>

#include "config/entities/assets.h"
#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/fill_places.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/power_level.h"
#include "model/collections/player_collections.h"
#include "model/profile/player_env.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "records/config/reward.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

void SpaceBridgeResult::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("onContinue", onContinue_);
  settings.Action("Continue", this, &SpaceBridgeResult::Continue);
}

REGISTER_COMPONENT(SpaceBridgeResult);

// ---- A troop ----

void SpaceBridgeTroopOverlay::Declare(Settings& settings) {
  SpaceBridgeResult::Declare(settings);
  settings.Require("troopStars", troopStars_);
  settings.Require("troopName", troopName_);
  settings.Require("troopUnlocked", troopUnlocked_);
  settings.Require("troopDesc", troopDesc_);
  settings.Require("collectionsLabel", collectionsLabel_);
  settings.Require("powerLevel", powerLevel_);
  settings.Require("classIcon", classIcon_);
}

void SpaceBridgeTroopOverlay::SetUp(const config::TroopUnlockReward& reward) {
  const auto* line = GetTroopUpgradePath(reward, User().Faction().Faction());
  const config::TroopIdentityTemplate* identity = line ? line->troopIdentity() : nullptr;
  if (!identity) return;
  Greet(*identity);

  PopulateUtil::Tran(troopName_, identity->name);
  PopulateUtil::Tran(troopDesc_, identity->description);
  troopStars_->SetStars(line->troopStars);
  const config::TroopTemplate* troop = GetTroopLevel(Data(), line, 1);
  PopulateUtil::Populate(
      powerLevel_,
      troop ? Lang::Tran("power-n", {{"Power", AddCommasToNumber(GetTroopPower(User(), troop))}},
                         "Power [Power]")
            : "");
  const config::TroopClass* troopClass = GetTroopClass(troop);
  PopulateUtil::Activate(classIcon_, troopClass ? troopClass->icon_id : "");
  const config::FactionConfig* faction = identity->faction();
  troopUnlocked_->SetText(
      Lang::Tran("spacebridge-troop-faction-unlock",
                 {{"ForceFaction", faction ? Lang::Tran(faction->nameSingular) : ""}},
                 "New [ForceFaction] unlocked!"));
  ShowCollectionTroopDescription(*line);
}

// Its voice may have to be fetched first, and by then the player may have gone on, also to another.
void SpaceBridgeTroopOverlay::Greet(const config::TroopIdentityTemplate& troop) {
  greeting_.Stop();
  const config::MavelAsset* voice = GetTroopDepolySFXAsset(GetQueryEnv(User()), troop.id);
  if (!voice) return;
  const auto arrived = [self = Handle(this), line = troop.id](Asset* audio) {
    Service<Sound>().AddAudioPrefab(line, audio, /*intendedVO=*/true);
    if (self && self->IsActiveAndEnabled()) Service<Sound>().PostVOEvent(line);
  };
  ResourceLoader& loader = Service<ResourceLoader>();
  greeting_ = loader.Start(loader.LoadSoundTask(voice->id, arrived));
}

void SpaceBridgeTroopOverlay::ShowCollectionTroopDescription(const config::TroopUpgradePath& line) {
  const config::TroopGroup* group = line.troopIdentity()->troopGroup();
  std::string text;
  if (group && Online().Context().IsFeatureEnabled(ClientFeatureType::Collections)) {
    const CollectionsTroopGroups& groups = User().Collections().Figures().TroopGroups();
    text = FillPlaces(
        Lang::Tran("collections-spacebridge-collected"),
        {Lang::Tran(group->name), std::to_string(groups.TroopsOwnedInGroup(group).size()),
         std::to_string(groups.TotalTroopsInGroup(group, nullptr))});
  }
  PopulateUtil::Activate(collectionsLabel_, std::move(text));
}

REGISTER_COMPONENT(SpaceBridgeTroopOverlay);

// ---- A power core ----

void PowerCoreSpaceBridgeOverlay::Declare(Settings& settings) {
  SpaceBridgeResult::Declare(settings);
  settings.Require("titleLabel", titleLabel_);
  settings.Require("descriptionLabel", descriptionLabel_);
  settings.Require("classIcon", classIcon_);
}

void PowerCoreSpaceBridgeOverlay::SetUp(const config::PowerCoreReward& reward) {
  const config::PowerCoreTemplate* core = reward.powerCoreTemplate();
  const bool hasLevels = core && !core->upgradeLevels.empty();
  titleLabel_->SetText(core ? Lang::Tran(core->name) : "");
  descriptionLabel_->SetText(hasLevels ? TranslateDescription(core, &core->upgradeLevels.front())
                                       : "");
  const auto owned = reward.powerCoreIds.empty()
                         ? nullptr
                         : User().PowerCores().FindPowerCoreFromId(reward.powerCoreIds.front());
  const config::MavelAsset* icon = owned ? GetClassIcon(Data(), *owned) : nullptr;
  PopulateUtil::Activate(classIcon_, icon ? icon->id : "");
}

REGISTER_COMPONENT(PowerCoreSpaceBridgeOverlay);

}  // namespace vorn
