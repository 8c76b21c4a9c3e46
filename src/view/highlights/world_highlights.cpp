/*
 * Puts an arrow over a place or an entity, and remembers which entity the latest one shows and
 * where the view stood before it was moved to a building. Scripted actions enter through the
 * handlers of Connect, remedies through PointToWorldEntity; both create an arrow that gets its
 * position from a callback. Taps are resolved against the latest arrow only, and the view kept for
 * a building is given back once, to whoever asks with the same id.
 */
#include "view/highlights/world_highlights.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/record.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/dialogs/root_ui.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "ui/highlights/highlights_manager.h"
#include "view/cameras/iso_camera.h"
#include "view/highlights/signs_aside.h"
#include "view/highlights/world_player_ui.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

// The arrow's callback owns this, while LatestArrow only watches it. When the callback goes, the
// signs put aside come back.
struct ShownEntity {
  // Null once it is gone. An upgrade puts another building in its place.
  TileEntity* Find() {
    // A loop, since the replacement may have been replaced in turn: two upgrades take two rounds.
    // The result is stored, so the next call starts from there.
    while (entity && entity->IsRemoved()) {
      entity = entity->Building() ? entity->Building()->ReplacedBy() : nullptr;
    }
    return entity;
  }

  TileEntity* entity = nullptr;
  Subscription onWorldEnding;
  SignsAside signs;
};

struct LatestArrow {
  Handle<ActionHighlightOverlay> arrow;
  std::weak_ptr<ShownEntity> shown;
};

struct LatestPan {
  int32_t buildingId = 0;
  std::optional<Vector2> viewBefore;  // none once the player has moved it or left that world
  Subscription onMovedByPlayer, onLeavingWorld;
};

std::optional<Vector3> OverWorld(Vector3 viewPosition, const SceneObject& arrow) {
  const WorldView* view = WorldView::Current();
  if (!view || !view->IsActiveAndEnabled()) return std::nullopt;
  return TileViewUtils::UIPositionFromWorldView(viewPosition, arrow);
}

IsoCamera* ShownCamera() {
  return WorldView::Current() ? WorldView::Current()->camera.Get() : nullptr;
}

Vector2 GroundUnder(const TileEntity& entity) {
  return {entity.CenterPosition().x, entity.CenterPosition().y};
}

// Whether its next level could be begun now, with a builder and the price.
bool CanRise(const TileEntity& entity) {
  const EntityBuilding* building = entity.Building();
  if (!building || building->WorkInProgress() || !Session::HasProfile()) return false;
  const config::BuildingTemplate* next = building->FindNextLevel();
  return next && Requirements::Eval(next->requirement(), {User()});
}

// How much of what a player is sent for he finds at that building.
int32_t GetYield(const config::BuildingSelector* selector, const TileEntity& entity) {
  // A selector with a level range makes this a yes or no, 1 or 0. Otherwise it is the amount to
  // harvest, with 0 for a building that produces nothing or not enough yet.
  if (selector && selector->levelRange) return CanRise(entity) ? 1 : 0;
  const auto* producer = entity.FindComponent<ResourceHarvestEntity>();
  return producer && producer->HasProducedEnoughForHarvesting()
             ? producer->GetResourceAmountForTime(entity.World().Now())
             : 0;
}

ActionHighlightOverlay* HighlightBuilding(const config::HighlightBuildingAction& action) {
  if (!WorldView::IsReady()) return nullptr;
  TileEntity* building = WorldHighlights::FindBuilding(action.selector.get());
  if (!building) {
    Logger::WarnCh(LogChannels::Actions, "Could not find building for", veskel::ToJson(action));
    return nullptr;
  }
  if (IsoCamera* camera = ShownCamera()) {
    // Before the pan, or the view kept would be one already on its way to the building.
    WorldHighlights::KeepViewBefore(building->Id(), *camera);
    camera->SoftPanToPosition(GroundUnder(*building));
  }
  return WorldHighlights::CreateForWorld(*building);
}

}  // namespace

// Needs a current view with a world, which HighlightBuilding checks beforehand.
TileEntity* WorldHighlights::FindBuilding(const config::BuildingSelector* selector) {
  TileEntity* best = nullptr;
  // Below a yield of 0, so a match that offers nothing is still better than none.
  int32_t bestYield = -1;
  for (TileEntity* entity : WorldView::Current()->World()->Entities().All()) {
    if (entity->IsRemoved() || !entity->Matches(selector)) continue;
    const int32_t yield = GetYield(selector, *entity);
    // A tie keeps the earlier one: of yields 0, 40 and 40 the second wins.
    if (yield <= bestYield) continue;
    bestYield = yield;
    best = entity;
  }
  return best;
}

ActionHighlightOverlay* WorldHighlights::CreateForWorld(Vector3 position) {
  // The position is converted to the view at each call, so the arrow keeps to its place while the
  // camera moves.
  return ActionHighlightOverlay::Create(false, [position](const SceneObject& arrow) {
    return OverWorld(TileViewUtils::ModelToView(position), arrow);
  });
}

ActionHighlightOverlay* WorldHighlights::CreateForWorld(TileEntity& entity) {
  const auto followed = std::make_shared<ShownEntity>();
  followed->entity = &entity;
  // The callback takes a plain reference, because a shared pointer held by its own subscription
  // would keep the struct alive for good.
  followed->onWorldEnding =
      entity.World().ending.Subscribe([&of = *followed] { of.entity = nullptr; });

  // One and a half radii up: a radius of 2 puts the arrow 3 above the entity.
  const Vector3 roof =
      TileViewUtils::ModelToView({0, 0, 1.5f * entity.Position().PhysicalRadius()});
  auto* overlay = ActionHighlightOverlay::Create(false, [followed, roof](const SceneObject& arrow) {
    const TileEntity* target = followed->Find();
    if (!target || &target->World() != PrimaryWorld()) return std::optional<Vector3>();
    std::optional<Vector3> position = OverWorld(target->ViewPosition() + roof, arrow);
    // The signs can only raise the arrow. Without any, MakeRoomFor gives the lowest number and the
    // roof decides.
    if (position) position->y = std::max(position->y, followed->signs.MakeRoomFor(*target));
    return position;
  });
  // An earlier arrow is no longer the one that taps are matched with.
  Service<LatestArrow>() = {overlay, followed};
  return overlay;
}

TileEntity* WorldHighlights::FindShownBuildingAt(Vector2 pixel) {
  const LatestArrow& latest = Service<LatestArrow>();
  const auto shown = latest.shown.lock();
  TileEntity* entity = shown ? shown->Find() : nullptr;
  const bool isHit = entity && latest.arrow && latest.arrow->IsHitAt(pixel);
  return isHit && entity->Building() ? entity : nullptr;
}

void WorldHighlights::KeepViewBefore(int32_t buildingId, IsoCamera& camera) {
  LatestPan& pan = Service<LatestPan>();
  // The id is stored in either case. A second pan to the same building keeps the first view, as
  // the camera may be at the building by now; another building, or a view since forgotten, records
  // a new one.
  if (std::exchange(pan.buildingId, buildingId) == buildingId && pan.viewBefore) return;
  pan.viewBefore = camera.GetCurrentPan();
  const auto forget = [&pan] { pan.viewBefore.reset(); };
  pan.onMovedByPlayer = camera.movedByPlayer.Subscribe(forget);
  pan.onLeavingWorld =
      Service<WorldViewEvents>().leavingWorld.Subscribe([=](WorldView&) { forget(); });
}

void WorldHighlights::PanBackFrom(int32_t buildingId) {
  const std::optional<Vector2> before = TakeViewBefore(buildingId);
  // Taking the view also clears it, so a second call does nothing.
  if (before && ShownCamera()) ShownCamera()->SoftPanToPosition(*before);
}

std::optional<Vector2> WorldHighlights::TakeViewBefore(int32_t buildingId) {
  LatestPan& pan = Service<LatestPan>();
  // Asking with another id leaves the view in place for the building it belongs to.
  if (pan.buildingId != buildingId) return std::nullopt;
  return std::exchange(pan.viewBefore, std::nullopt);
}

bool WorldHighlights::CanPointToWorldEntity() {
  // The order counts: the current view and the user are read only after the checks that they
  // exist.
  return WorldView::IsReady() && Session::HasProfile() &&
         WorldView::Current()->World() == FindHomeTileWorld(User());
}

void WorldHighlights::PointToWorldEntity(TileEntity& entity) {
  if (!CanPointToWorldEntity()) return;
  RootUI::Instance().CloseAllDialogs();
  if (ActionHighlightOverlay* arrow = CreateForWorld(entity)) arrow->lifeLeft = 3;
  // The view before isn't kept here, unlike in HighlightBuilding.
  if (ShownCamera()) ShownCamera()->PanToPosition(GroundUnder(entity));
}

void WorldHighlights::Connect(Session& session) {
  session.Online().Context().ports.ui = std::make_unique<WorldPlayerUi>(session);
  // The handlers hold this by reference, so the manager has to live as long as they can be called.
  HighlightsManager& highlights = *session.Get<HighlightsManager>();
  session.Actions().Register<config::HighlightBuildingAction>(
      [&highlights](const auto& action) { highlights.SetWorldOverlay(HighlightBuilding(action)); });
  session.Actions().Register<config::HighlightWorldAction>([&highlights](const auto& action) {
    highlights.SetWorldOverlay(WorldView::IsReady() ? CreateForWorld({action.x, action.y, 0})
                                                    : nullptr);
  });
}

}  // namespace vorn
