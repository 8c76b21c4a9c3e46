// The arrow of the scripts and of the remedies, over a place or a building of the world.
#pragma once

#include <cstdint>
#include <optional>

#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class ActionHighlightOverlay;
class IsoCamera;
class Session;
class TileEntity;

namespace WorldHighlights {

// Each is null if there is no template, and ends with the view.
ActionHighlightOverlay* CreateForWorld(Vector3 position);    // in the simulation's space
ActionHighlightOverlay* CreateForWorld(TileEntity& entity);  // above the signs over it

// The building that an arrow at that pixel shows. Who taps the arrow means that, and not what
// stands behind it.
TileEntity* FindShownBuildingAt(Vector2 pixel);

// Who moves the view to a building, to show it, keeps the one before. Once the player has
// tapped the building, the view goes back, unless he has moved it himself: at once or, where a
// panel opens, after that.
void KeepViewBefore(int32_t buildingId, IsoCamera& camera);
void PanBackFrom(int32_t buildingId);
std::optional<Vector2> TakeViewBefore(int32_t buildingId);

// The shown world's first that matches, or null. Who asks for a level wants it to rise: there one
// that can goes first. Of producers it's the one with the largest harvest.
TileEntity* FindBuilding(const config::BuildingSelector* selector);

// Closes all dialogs, and shows the player the entity for a few seconds.
bool CanPointToWorldEntity();
void PointToWorldEntity(TileEntity& entity);

// Serves the actions and the remedies that point into the world. After ConnectUi.
void Connect(Session& session);

}  // namespace WorldHighlights
}  // namespace vorn
