/*
 * Places rings in the world's view and colours them by what a deployment at that point would do.
 * OnFrame turns the pointer into a point on the ground and hands it to the virtual UpdatePosition,
 * where the troop's ring looks for a landing place and the boost's ring for a tile and its
 * targets. The Create methods must set the unit or the boost before their first OnFrame, since
 * UpdatePosition reads it. What a ring has put into the world besides itself, a preview or marks
 * on entities, it takes back in OnDestroyed.
 */
#include "screens/battle/hud/markers/deploy_radius_view.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/input/input.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"
#include "screens/battle/hud/boosts/deploy_boost_button.h"
#include "screens/battle/hud/previews/troop_visualiser.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/combat/abilities/target_filter.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/dialogs/root_ui.h"
#include "view/effects/material_tinter.h"
#include "view/grids/world_deployability_asset.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr Color kRefused{0.5f, 0.5f, 0.5f, 0.6f};
constexpr Color kReachesSomebody{1, 0.58f, 0, 1};

}  // namespace

DeployRadiusView* DeployRadiusView::CreateAny(
    const config::MavelAsset* (config::BattleConfig::*asset)() const) {
  // The member pointer chooses which ring of the battle config is read, so that all kinds share
  // this one path.
  const config::MavelAsset* named = (Config::WorldConfig().*asset)();
  if (!named || !WorldView::Current()) return nullptr;
  const auto* look = Service<ResourceLoader>().Load<ObjectTemplate>(named);
  if (!look) return nullptr;
  return look->Instantiate(&WorldView::Current()->Object()).Get<DeployRadiusView>();
}

void DeployRadiusView::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Require("ring", ring_);
  settings.Add("tinter", tinter_);
}

void DeployRadiusView::SetRange(float tiles) {
  // Half a tile comes off the radius: a range of 1.5 gives a diameter of 2, and 3.2 gives 5.4. The
  // ring is one tile across, so the diameter serves directly as its scale.
  const float diameter = (tiles - 0.5f) * 2;  // through the middles of the outermost
  ring_->SetLocalScale({diameter, diameter, diameter});
}

void DeployRadiusView::SetColor(Color color) {
  if (tinter_) tinter_->SetColor(color);
}

void DeployRadiusView::ShowLandingZone() const {
  if (View() && View()->deployabilityAsset) View()->deployabilityAsset->ShowFor(Object());
}

void DeployRadiusView::UpdatePosition(Vector2 point, bool valid) {
  // Only the ring is hidden. The object still moves and stays active, so OnFrame goes on and can
  // show the ring again.
  ring_->SetActive(valid);
  Object().SetPosition(TileViewUtils::ModelToView({point.x, point.y, 0}));
}

void DeployRadiusView::OnFrame() {
  if (!World() || !View()) return;
  const Input& input = Service<Input>();
  const Vector3 ground = View()->GetGroundPointFromScreen(input.PointerPosition());
  UpdatePosition(ToVector2(ground), input.PointerIsMouse() &&
                                        !RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false));
}

// ---- Of a troop ----

DeployTroopRadiusView* DeployTroopRadiusView::Create(const config::EntityTemplate& unit) {
  constexpr float kRange = 1.5f;
  auto* view =
      DeployRadiusView::Create<DeployTroopRadiusView>(&config::BattleConfig::deployTroopRadius);
  if (!view) return nullptr;
  view->unit_ = &unit;
  view->SetRange(kRange);
  view->ShowLandingZone();
  // Runs at once, so that the ring is under the mouse from the start instead of waiting for the
  // next frame.
  view->OnFrame();
  return view;
}

void DeployTroopRadiusView::UpdatePosition(Vector2 point, bool valid) {
  DeployRadiusView::UpdatePosition(point, valid);
  // This may be a place beside the point, or none. The ring stays at the mouse all the same, and
  // only its colour and the preview depend on the result.
  const auto landing = World()->Inputs().GetDeployablePositionNear(point.x, point.y, unit_);
  SetColor(landing ? kWhite : kRefused);

  // The preview has its price, so it waits until the mouse rests.
  constexpr float kRestSeconds = 0.25f;
  // {-1, -1} stands for no place. lastPoint_ moves only when the place is over half a tile from
  // it, so a small tremble doesn't restart the wait, while a slow drift does once it adds up to
  // that much.
  const Vector2 place = valid && landing ? *landing : Vector2{-1, -1};
  if (Distance(place, lastPoint_) > 0.5f) {
    lastPoint_ = place;
    secondsAtRest_ = 0;
    return EndPreview();
  }
  // Holds the time before this frame, while secondsAtRest_ already includes it. The preview starts
  // only in the frame that crosses the limit: from 0.24 to 0.26 s it does, from 0.26 to 0.28 s it
  // doesn't. Unscaled time keeps the wait the same when the battle is slowed.
  const float before =
      std::exchange(secondsAtRest_, secondsAtRest_ + SceneClock().UnscaledDeltaTime());
  if (valid && landing && before < kRestSeconds && secondsAtRest_ >= kRestSeconds) {
    visualiser_ = TroopVisualiser::ShowEntrance(*World(), *unit_, *landing);
  }
}

void DeployTroopRadiusView::EndPreview() {
  // The member is emptied before the call, so a later EndPreview, such as the one from
  // OnDestroyed, doesn't dismiss the same preview twice.
  if (TroopVisualiser* visualiser = std::exchange(visualiser_, nullptr)) visualiser->Dismiss();
}

// ---- Of a boost ----

DeployBoostRadiusView* DeployBoostRadiusView::Create(const config::BattleBoost& boost) {
  constexpr float kLeastRange = 2;
  auto* view =
      DeployRadiusView::Create<DeployBoostRadiusView>(&config::BattleConfig::deploySpellRadius);
  if (!view) return nullptr;
  view->boost_ = &boost;
  const auto* area = boost.ability() ? boost.ability()->areaRange.get() : nullptr;
  // The larger of the area's two ranges counts, but never less than 2 tiles: 0 and 3.5 give 3.5,
  // and a boost without an area gets 2.
  view->SetRange(area ? std::max({kLeastRange, area->min, area->max}) : kLeastRange);
  if (GetBoostSpawnedTroop(boost)) view->ShowLandingZone();
  // The marks hold bare pointers to the world's entities. Forgetting them when the world ends
  // leaves Mark({}) in OnDestroyed with nothing to touch.
  view->onWorldEnding_ = World()->ending.Subscribe([view] { view->marks_.clear(); });
  view->OnFrame();
  return view;
}

void DeployBoostRadiusView::UpdatePosition(Vector2 point, bool valid) {
  const auto tile = valid ? FindBoostTile(*World(), *boost_, point) : std::nullopt;
  // With a tile, the ring snaps to where the effect would be. Without one it follows the mouse,
  // grey and with no targets.
  DeployRadiusView::UpdatePosition(tile ? PlaceOf(*tile) : point, valid);
  const auto targets =
      tile ? FindBoostTargets(*World(), *boost_, *tile) : std::vector<TileEntity*>();
  Marks marks;
  for (TileEntity* entity : FindTargetableEntities()) {
    marks[entity] = EntityStatus::HighlightMode::Targetable;
  }
  // Comes after the loop above, so that an entity in both lists ends up as Targeted.
  for (TileEntity* entity : targets) marks[entity] = EntityStatus::HighlightMode::Targeted;
  Mark(std::move(marks));
  SetColor(targets.empty() ? kRefused : kReachesSomebody);
}

// A building that it sets up has its corner there, not its middle.
Vector2 DeployBoostRadiusView::PlaceOf(TilePosition tile) const {
  const auto* building = boost_->ability() ? boost_->ability()->spawnBuilding() : nullptr;
  const TilePosition size =
      building ? TilePosition{building->width, building->height} : TilePosition();
  // Half the size leads from the corner to the middle: a building of 4 by 2 tiles moves the ring
  // by 2 and 1.
  return tile.ToCentreVector2() + size.ToVector2() * 0.5f;
}

// But for trees and rocks: it would reach them too, and nobody would waste it on them.
std::vector<TileEntity*> DeployBoostRadiusView::FindTargetableEntities() const {
  const TargetFilter filter(World()->OffensiveOwner()->Entity(), boost_->ability());
  std::vector<TileEntity*> found;
  std::ranges::copy_if(World()->Entities().All(), std::back_inserter(found),
                       [&](const TileEntity* entity) {
                         return entity->Status().threat != 0 && filter.Accepts(*entity);
                       });
  return found;
}

// Applies only the difference between the old marks and the new, as this runs in each frame. An
// entity that goes from Targetable to Targeted is in both maps, so it changes over directly,
// without None in between. An empty map removes every mark.
void DeployBoostRadiusView::Mark(Marks marks) {
  const auto set = [](TileEntity& entity, EntityStatus::HighlightMode mode) {
    entity.Status().SetTargetedFromUI(mode, EntityStatus::HighlightTargeter::Spell);
  };
  for (const auto& [entity, mode] : marks_) {
    if (!marks.contains(entity)) set(*entity, EntityStatus::HighlightMode::None);
  }
  for (const auto& [entity, mode] : marks) {
    const auto before = marks_.find(entity);
    if (before == marks_.end() || before->second != mode) set(*entity, mode);
  }
  marks_ = std::move(marks);
}

// ---- For a new player ----

DeployTroopTargetView* DeployTroopTargetView::Create(float x, float y) {
  constexpr float kRange = 3.2f;
  auto* view =
      DeployRadiusView::Create<DeployTroopTargetView>(&config::BattleConfig::deployTargetRadius);
  if (!view) return nullptr;
  view->SetRange(kRange);
  // Placed just once: OnFrame is empty here, so the ring doesn't go to the mouse.
  view->UpdatePosition({x, y}, /*valid=*/true);
  return view;
}

REGISTER_COMPONENT(DeployTroopRadiusView);
REGISTER_COMPONENT(DeployBoostRadiusView);
REGISTER_COMPONENT(DeployTroopTargetView);

}  // namespace vorn
