/*
 * Turns the start and finish of a building's work into effects, sounds, scaffolding and an
 * overlay. Raise and Clear are a pair joined by raised_, so that scaffolding, overlay and work
 * sound begin once and end once. In the two handlers a null target means a removal; elsewhere the
 * building's UpgradeTarget() makes the same choice.
 */
#include "view/buildings/life/building_site.h"

#include <chrono>
#include <string_view>
#include <utility>

#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "records/config/view.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_overlays.h"
#include "view/buildings/building_view_utils.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_utils.h"

namespace vorn {
namespace {

constexpr std::string_view kWorkSound = "construction_inprogress";

// A removal sounds like any other work unless it has a sound of its own.
void PostWorkSound(bool isRemoval, std::string_view ofRemoval, std::string_view ofConstruction) {
  Sound& sound = Service<Sound>();
  if (!isRemoval || !sound.PostEvent(ofRemoval)) sound.PostEvent(ofConstruction);
}

}  // namespace

BuildingSite::BuildingSite(TileEntity& building, SceneObject& model)
    : building_(building), model_(&model) {
  EntityBuilding& work = *building.Building();
  onStarted_ = work.workStarted.Subscribe([this](auto target) { HandleWorkStarted(target); });
  onFinished_ = work.workFinished.Subscribe([this](auto target) { HandleWorkFinished(target); });
  // Work already under way gets its scaffolding here. It goes straight to Raise, so it has no
  // start sound, and the test for the last second isn't made.
  if (work.WorkInProgress()) Raise();
}

void BuildingSite::HandleWorkStarted(const config::BuildingTemplate* target) {
  // Work with a second or less to go gets no start and no scaffolding. Its finish is still shown,
  // and Clear then finds nothing raised.
  if (building_.Building()->GetTimeRemainingToFinish() <= std::chrono::seconds(1)) return;
  PostWorkSound(!target, "remove_start", "construction_start");
  Raise();
}

void BuildingSite::HandleWorkFinished(const config::BuildingTemplate* target) {
  Clear();
  const GameData& data = building_.World().Data();
  const config::BuildingFxGroup* fx = building_.TemplateAsBuilding()->fxGroup();
  // The building's own finishing effect goes before the common one. A removal uses neither.
  const config::MavelAsset* finished =
      fx && fx->onConstructed() ? fx->onConstructed() : data.Globals().buildingFinished();
  ShowInWorld(target ? finished : data.WorldConfig().buildingRemovedPrefab(),
              building_.ViewPosition());
  PostWorkSound(!target, "remove_finish", "construction_finish");
}

void BuildingSite::Raise() {
  const TileWorld& world = building_.World();
  // Stands before the test of raised_, so the starting effect is spawned even when the scaffolding
  // is already up.
  VFXUtils::Spawn(building_.Building()->UpgradeTarget()
                      ? world.Data().Globals().buildingStarted()
                      : world.Data().WorldConfig().buildingStartRemovePrefab(),
                  building_.ViewPosition());
  if (std::exchange(raised_, true)) return;
  if (const auto* asset = ScaffoldingAsset()) scaffolding_ = LoadInto(model_, asset, {});
  if (world.Setup().showUIOverlays) {
    Service<BuildingOverlays>().underConstruction.Raise(building_, true);
  }
  Service<Sound>().PostEvent(kWorkSound, model_);
}

void BuildingSite::Clear() {
  // Clear is called at the finish, by the destructor and from outside. Without a Raise before it,
  // no overlay is lowered and no stop event is posted.
  if (!std::exchange(raised_, false)) return;
  VFXFadeOut::FadeOrDestroy(std::exchange(scaffolding_, nullptr));
  if (building_.World().Setup().showUIOverlays) {
    Service<BuildingOverlays>().underConstruction.Raise(building_, false);
  }
  // The stop goes to the same object that the work sound was posted on in Raise.
  if (model_) Service<Sound>().PostStopEvent(kWorkSound, model_);
}

const config::MavelAsset* BuildingSite::ScaffoldingAsset() const {
  const config::BattleConfig& world = building_.World().Data().WorldConfig();
  const config::FactionConfig* faction = building_.Owner().Faction();
  const config::MavelAsset* usual = building_.Building()->UpgradeTarget()
                                        ? VFXUtils::ForFaction(world.construction, faction, nullptr)
                                        : world.buildingRemovingPrefab();
  const config::BuildingFxGroup* fx = building_.TemplateAsBuilding()->fxGroup();
  // A building with an fx group goes through that group's construction assets even for a removal;
  // the removal prefab is then handed on as the usual one.
  return fx ? VFXUtils::ForFaction(fx->construction, faction, usual) : usual;
}

}  // namespace vorn
