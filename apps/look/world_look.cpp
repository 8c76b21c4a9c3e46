/*
 * Plays a battle or a base in a stepped client and pastes a picture of each requested moment into
 * one sheet. DrawWorld() runs a single world forward through the sorted moments instead of
 * starting anew for each. The place to look at is searched again at every moment, so the camera
 * can follow an entity that moves.
 */
#include "look/world_look.h"

#include <algorithm>

#include "config/operations/entity_levels.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "foundation/logging/logger.h"
#include "look/sheet.h"
#include "session/stepped_client.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/world/world_entities.h"
#include "ui/connect_ui.h"
#include "view/world/world_preview.h"

namespace vorn {
namespace {

TileWorld& ShowRequested(WorldPreview& preview, const WorldLookRequest& request) {
  if (request.home.empty()) return preview.ShowBattle(request.battle).World();
  // With both given, the base must have its new layout before ShowHome() shows it.
  if (!request.battle.empty()) WorldPreview::BuildHomeLike(request.battle);
  return preview.ShowHome();
}

std::optional<Vector2> PlaceToShow(const TileWorld& world, const WorldLookRequest& request) {
  // A tile given outright wins over an entity to follow. With neither, or with no match, no place
  // is passed on to the camera.
  if (request.on) return Vector2{request.on->first, request.on->second};
  if (request.follow.empty()) return {};
  for (const TileEntity* entity : world.Entities().All()) {
    if (GetId(&entity->Template()).starts_with(request.follow)) {
      return Vector2{entity->CenterPosition().x, entity->CenterPosition().y};
    }
  }
  Logger::Warn("There is no", request.follow, "at tick", world.TickNumber());
  return {};
}

}  // namespace

Image DrawWorld(const WorldLookRequest& request, std::pair<int, int> size) {
  const auto [width, height] = size;
  std::vector<float> moments = request.moments;
  // The world only runs forward, so the moments must ascend; with 5 and 2 requested, second 2
  // comes first on the sheet.
  std::ranges::sort(moments);
  const int count = static_cast<int>(moments.size()), columns = std::min(count, 2);
  // The rows are rounded up: five moments need (5 + 1) / 2 = 3.
  Image sheet(width * columns, height * ((count + 1) / 2), PixelFormat::kRgb);

  SteppedClient client;
  Service<Screen>().Resize(width, height);
  client.StartDrawing(request.low);
  client.PlayMocked(request.home.empty() ? "lumarch" : request.home, [](Session& session) {
    ConnectUi(session);
    WorldPreview::Connect(session);
  });
  WorldPreview preview(client);
  const TileWorld& world = ShowRequested(preview, request);

  const double start = SceneClock().Time();
  for (int i = 0; i < count; ++i) {
    while (SceneClock().Time() - start < moments[i]) {
      client.RunFrames();
    }
    preview.LookAt(PlaceToShow(world, request), request.height);
    client.RunFrames();
    Service<Drawing>().DrawFrame();
    PasteIntoSheet(sheet, Service<Drawing>().ReadScreen(), i % 2, i / 2);
  }
  return sheet;
}

}  // namespace vorn
