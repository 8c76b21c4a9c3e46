/*
 * Shows a troop's weapon at its present stage, with one line on what stands between it and a
 * better one. The picture and the stage text both derive from GetWeaponStage, through two free
 * functions that work without the card.
 */
#include "screens/army/troops/page/weapon_info.h"

#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "records/config/entity.h"
#include "screens/army/workshop/workshop_state.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

std::string GetWeaponStageText(const config::TroopTemplate& troop) {
  return Lang::Tran("weapon-stage", {{"stage", std::to_string(GetWeaponStage(Data(), troop))}},
                    "Stage [stage]");
}

void LoadWeaponInto(UIScalingSprite* sprite, const config::TroopTemplate& troop) {
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  // The asset's id needs a class. Without one the sprite is left as it was.
  if (!troopClass) return;
  const std::string stage = std::to_string(GetWeaponStage(Data(), troop));
  LoadPortraitInto(sprite,
                   PortraitOf(Data().GetMavelAssetById("weapon-" + troopClass->id + "-" + stage)));
}

void WeaponInfo::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("picture", picture_);
  settings.Require("stageLabel", stageLabel_);
  settings.Require("description", description_);
  settings.Add("canBeBetter", canBeBetter_);
}

void WeaponInfo::Setup(const config::TroopTemplate& troop) {
  LoadWeaponInto(picture_, troop);
  stageLabel_->SetText(GetWeaponStageText(troop));
  const bool isTrained = IsStageUpgradeAvailable(Data(), &troop);
  const bool canBeBetter = isTrained && !IsWorkshopTooLowFor(troop);
  const bool isBest = !FindNextStage(Data(), troop);
  // The order of the tests matters. canBeBetter implies isTrained, so the second case is left for
  // a workshop that is too low. isBest counts only when no upgrade is available, and what remains
  // has a next stage that the troop isn't ready for.
  PopulateUtil::Tran(description_, canBeBetter ? "weapon-can-be-better"
                                   : isTrained ? "weapon-needs-workshop"
                                   : isBest    ? "weapon-best"
                                               : "weapon-needs-training");
  SceneObjectUtils::SetActiveIfExists(canBeBetter_, canBeBetter);
}

REGISTER_COMPONENT(WeaponInfo);

}  // namespace vorn
