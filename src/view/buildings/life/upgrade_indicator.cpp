/*
 * Decides when the mark for a possible upgrade comes and goes. Each evaluation of the session's
 * context sets a time for a look, and Update makes that look once when it is due. Work that starts
 * hides the mark in the next update, without waiting for a look.
 */
#include "view/buildings/life/upgrade_indicator.h"

#include <utility>

#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "engine/scene/scene.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/tile_entity.h"
#include "view/effects/vfx_fade_out.h"

namespace vorn {

UpgradeIndicator::UpgradeIndicator(TileEntity& building, SceneObject& model)
    : building_(building), model_(&model) {
  Session* session = Session::Find();
  // There are so many walls that their marks would hide the others.
  if (!session || building.IsWall()) return;
  // Each building waits for a time of its own, so that no frame has to test them all.
  onContextEvaluated_ = session->Context().evaluated.Subscribe([this](auto) {
    // At time 10 the look falls between 10.1 and 12.5. A further evaluation before then replaces
    // the time, so looks don't pile up.
    nextLook_ = SceneClock().Time() + Scene::Current().chance.Range(0.1f, 2.5f);
  });
}

void UpgradeIndicator::Update() {
  if (mark_ && building_.Building()->WorkInProgress()) Hide();
  if (!nextLook_ || SceneClock().Time() < *nextLook_) return;
  // Reset before the look, so that one evaluation leads to one look.
  nextLook_.reset();
  if (Session::HasProfile()) CanUpgradeNow() ? Show() : Hide();
}

bool UpgradeIndicator::CanUpgradeNow() {
  if (building_.Selectable() && building_.Selectable()->placeholder) return false;
  const EntityBuilding& building = *building_.Building();
  if (building.WorkInProgress()) return false;
  const config::BuildingTemplate* next = building.FindNextLevel();
  if (!next) {
    // With no next level there is nothing to wait for, so later evaluations plan no more looks.
    onContextEvaluated_.Reset();
    return false;
  }
  const PredicatePtr needs =
      Requirements::GetBuildingPredicate(*next, User(), /*includeResourceCosts=*/true);
  // A level without a predicate has no needs and counts as startable.
  return !needs || needs->Evaluate({User(), next});
}

void UpgradeIndicator::Show() {
  const TileWorld& world = building_.World();
  const config::MavelAsset* asset = world.Data().WorldConfig().buildingUpgradeOverlay();
  // A mark that is already up is kept, so a repeated yes doesn't load a second.
  if (mark_ || !asset || !world.Tunables().Display_BuildingUpgradeIndicators) return;
  mark_ = LoadInto(model_, asset, {});
  if (mark_) mark_->Send("SetBuildingSize", building_.TemplateAsBuilding()->width);
}

void UpgradeIndicator::Hide() {
  VFXFadeOut::FadeOrDestroy(std::exchange(mark_, nullptr));
}

}  // namespace vorn
