/*
 * Answers what a stage has to know of a troop, a combiner or a building, mostly straight from its
 * config record. The views hold that record by reference, so it must outlive them. The two
 * searches at the top rest on GetTechniques alone and so serve all three kinds; a building keeps
 * the base's empty list and finds nothing. The troop view also looks up its power core, once, in
 * the constructor.
 */
#include "screens/shared/showcase/entity_3d_view.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/entities/combiners.h"
#include "config/entities/forms.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "session/client.h"
#include "session/session.h"
#include "view/buildings/building_view_component.h"

namespace vorn {

// ---- For all ----

const config::TechniqueTemplate* IEntity3DView::GetTechniqueForForm(
    config::TransformedFormType form) const {
  // The list may hold nulls, which are skipped. If several techniques lead to the same form, the
  // first one wins.
  for (const config::TechniqueTemplate* technique : GetTechniques()) {
    if (technique && GetTransformedForm(technique) == form) return technique;
  }
  return nullptr;
}

// Goes from each technique to the ability that it casts and on to the troops of that ability, in
// this order. Nothing is merged: a troop that two techniques spawn is added twice.
TroopList IEntity3DView::GetSpawnedTroops() const {
  TroopList spawned;
  for (const config::TechniqueTemplate* technique : GetTechniques()) {
    const auto* ability = technique ? technique->abilityToCast() : nullptr;
    if (!ability) continue;
    for (const config::TroopTemplate* troop : ability->spawnTroops()) {
      if (troop) spawned.push_back(troop);
    }
  }
  return spawned;
}

// ---- Troops ----

TroopEntity3DView::TroopEntity3DView(const config::TroopTemplate& troop) : troop_(troop) {
  // Without a profile there is no player whose cores could be searched, and the troop is shown
  // without one.
  if (!Session::HasProfile()) return;
  const auto core = User().PowerCores().FindPowerCoreAssignedTroop(&troop);
  // A core without visual changes is dropped here, so that GetVisualPowerCore gives null and
  // GetAttachments just the troop's own. A core assigned later shows only in a new view.
  if (core && core->HasVisualChanges()) core_ = core->Template();
}

std::string TroopEntity3DView::TroopId() const {
  return troop_.id;
}

const config::FactionConfig* TroopEntity3DView::GetFaction() const {
  return GetTroopFaction(&troop_);
}

const config::MavelAsset* TroopEntity3DView::GetUiPrefabAsset(bool forceLowLod) const {
  // The qualified name is needed: inside the class the member of the same name hides the free
  // function.
  return vorn::GetUiPrefabAsset(GetQueryEnv(User()), &troop_, forceLowLod);
}

float TroopEntity3DView::GetUi3DPortraitScale() const {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(&troop_);
  const config::TroopView* view = Tunables().UI_TroopScale ? GetView(&troop_) : nullptr;
  // What is missing counts as 1. A portrait scale of 1.5 and a view factor of 0.8 give 1.2, or 1.5
  // while UI_TroopScale is off.
  return (identity ? identity->ui3DPortraitScale : 1) * (view ? view->scaleFactor : 1);
}

// On a socket the first counts, and so the core's before the troop's own.
std::vector<config::AttachmentSocketTemplate> TroopEntity3DView::GetAttachments() const {
  std::vector<config::AttachmentSocketTemplate> all = troop_.attachments;
  if (core_) all.insert(all.begin(), core_->attachments.begin(), core_->attachments.end());
  return all;
}

std::vector<const config::TechniqueTemplate*> TroopEntity3DView::GetTechniques() const {
  const TechniqueList techniques = vorn::GetTechniques(&troop_);
  return {techniques.begin(), techniques.end()};
}

// ---- Combiners ----

std::string CombinerEntity3DView::TroopId() const {
  return level_.combiner_id;
}

const config::FactionConfig* CombinerEntity3DView::GetFaction() const {
  return level_.combiner() ? level_.combiner()->faction() : nullptr;
}

const config::MavelAsset* CombinerEntity3DView::GetUiPrefabAsset(bool forceLowLod) const {
  const config::CombinerIdentity* identity = level_.combiner();
  if (!identity) return nullptr;
  // The detailed model needs both a record that names one and a caller who doesn't insist on the
  // low one. Otherwise it is the troop prefab.
  return identity->detailPrefab() && !forceLowLod ? identity->detailPrefab()
                                                  : identity->troopPrefab();
}

float CombinerEntity3DView::GetUi3DPortraitScale() const {
  return Tunables().UI_CombinerUIScale;
}

std::vector<config::AttachmentSocketTemplate> CombinerEntity3DView::GetAttachments() const {
  return level_.attachments;
}

std::vector<const config::TechniqueTemplate*> CombinerEntity3DView::GetTechniques() const {
  const config::CombinerStarLevelTemplate* stars = GetStarLevelTemplate(&level_);
  // The techniques hang on the star level, not on the level itself, so without that record there
  // are none.
  if (!stars) return {};
  return {stars->techniques().begin(), stars->techniques().end()};
}

// ---- Buildings ----

std::string BuildingEntity3DView::TroopId() const {
  return building_.id;
}

const config::MavelAsset* BuildingEntity3DView::GetUiPrefabAsset(bool /*forceLowLod*/) const {
  return GetPrefab(GetQueryEnv(User()), &building_, faction_);
}

std::vector<config::AttachmentSocketTemplate> BuildingEntity3DView::GetAttachments() const {
  return building_.attachments;
}

void BuildingEntity3DView::Prepare(SceneObject& model) const {
  // Added before the broadcast, so that it is on the model when the message goes out. A model that
  // has one already keeps it.
  model.GetOrAdd<BuildingViewComponent>();
  model.Broadcast("PrepareFor3DPortrait", &building_);
}

}  // namespace vorn
