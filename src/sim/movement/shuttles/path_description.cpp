/*
 * Works out, frame by frame, where a previewed shuttle is and which way it faces.
 * PathDescription::Update asks its provider for an origin and a path, turns played time into a
 * ratio along the path and evaluates the pose there. The providers look both up in the canvas
 * layout. Their lookups also write to the public id fields when an id is unknown, so a mere query
 * can change the selection.
 */
#include "sim/movement/shuttles/path_description.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "sim/movement/shuttles/shuttle_paths.h"

namespace vorn {
namespace {

// A model that is further than this from the path's direction turns a part of the way each frame.
constexpr float kSnapDot = 0.95f;
// Counted per frame, whatever the frame time: a model 90 degrees off is 67.5 off after one frame
// and about 51 after two.
constexpr float kTurnPerFrame = 0.25f;

const config::TimedPath& EmptyPath() {
  static const config::TimedPath kEmpty;
  return kEmpty;
}

// The member pointer picks which of the layout's paths is meant, so each provider needs one line.
// The result points into the config data or at the shared empty path, and the caller owns neither.
const config::TimedPath* PathOf(const config::CanvasLayoutConfig* layout,
                                veskel::Box<config::TimedPath> config::CanvasLayoutConfig::*field) {
  if (!layout) return nullptr;
  return layout->*field ? &*(layout->*field) : &EmptyPath();
}

// One template of the upgrade line that provides shuttles is enough, whatever its place in the
// line.
bool ProvidesShuttles(const GameData& data, std::string_view line) {
  return std::ranges::any_of(data.buildings, [line](const config::BuildingTemplate& building) {
    return building.buildingUpgradePath_id == line && !building.providesShuttles_id.empty();
  });
}

// A minimum of (10, 3) and a size of 4x2 give (12, 4, 0). Bounds that lack either part count as no
// centre.
std::optional<Vector3> CenterOf(const config::LandingPadTemplate* zone) {
  if (!zone || !zone->bounds || !zone->bounds->min || !zone->bounds->size) return std::nullopt;
  const auto& min = *zone->bounds->min;
  const auto& size = *zone->bounds->size;
  return Vector3{min.x + size.x * 0.5f, min.y + size.y * 0.5f, 0};
}

}  // namespace

const config::CanvasLayoutConfig* PathProvider::GetCanvasLayoutConfig() {
  if (const auto* named = data_.GetCanvasLayoutById(canvasLayoutConfigId)) return named;
  const auto& layouts = data_.canvasLayouts;
  if (layouts.empty()) return nullptr;
  canvasLayoutConfigId = layouts.front().id;
  return &layouts.front();
}

float PathProvider::GetLandingTime() {
  const config::TimedPath* path = GetPath();
  return path ? path->duration : 0;
}

const config::TimedPath* ApproachPathProvider::GetPath() {
  return PathOf(GetCanvasLayoutConfig(), &config::CanvasLayoutConfig::approachToHoldingPoint);
}

std::optional<Vector3> HomeCanvasPathProvider::Origin() {
  if (const config::CanvasLayoutConfig* layout = GetCanvasLayoutConfig()) {
    // The first matching building wins. Without one the path is played around the world's origin.
    for (const config::BuildingPosition& place : layout->setBuildingPositions) {
      if (ProvidesShuttles(data_, place.upgradePath_id)) return Vector3{place.x, place.y, 0};
    }
  }
  return Vector3{};
}

const config::TimedPath* HomeCanvasBattlePathProvider::GetPath() {
  return PathOf(GetCanvasLayoutConfig(), &config::CanvasLayoutConfig::homeCanvasBattlePath);
}

const config::TimedPath* HomeCanvasReturnPathProvider::GetPath() {
  return PathOf(GetCanvasLayoutConfig(), &config::CanvasLayoutConfig::homeCanvasReturnPath);
}

const config::TimedPath* ShuttleLandingZonePathProvider::GetPath() {
  const config::LandingPadTemplate* zone = GetLandingPathTemplate();
  if (!zone) return nullptr;
  const auto& path = editMode == EditMode::Launch ? zone->launch : zone->holdingToLand;
  return path && !path->positions.empty() ? &*path : &EmptyPath();
}

std::optional<Vector3> ShuttleLandingZonePathProvider::Origin() {
  return CenterOf(GetLandingPathTemplate());
}

std::string ShuttleLandingZonePathProvider::LandingPathId(const config::LandingPadTemplate* zone) {
  const std::optional<Vector3> center = CenterOf(zone);
  if (!center) return "?";
  // CenterOf has already checked that the bounds and their size exist.
  const auto& size = *zone->bounds->size;
  return fmt::format("{},{} {}x{}", center->x, center->y, size.x, size.y);
}

const config::LandingPadTemplate* ShuttleLandingZonePathProvider::GetLandingPathTemplate() {
  // There is no fallback to the first layout here, unlike in GetCanvasLayoutConfig.
  const config::CanvasLayoutConfig* layout = data_.GetCanvasLayoutById(canvasLayoutConfigId);
  if (!layout) return nullptr;
  const auto* zone = Find(layout->landingZones, [&](const config::LandingPadTemplate& candidate) {
    return LandingPathId(&candidate) == landingPathTemplateId;
  });
  if (!zone && !layout->landingZones.empty()) zone = &layout->landingZones.front();
  // Since the id is made from the bounds, moving or resizing a zone changes it, and the next
  // lookup may fall back to the first zone. Without a zone the id becomes "?".
  landingPathTemplateId = LandingPathId(zone);
  return zone;
}

void PathDescription::Update(float frameTime) {
  origin_ = provider_->Origin().value_or(origin_);
  if (play) time_ += frameTime;
  const config::TimedPath* path = provider_->GetPath();
  if (!path || path->positions.empty()) return;

  // After 9 s of a 4 s path this is 0.25. Played time is kept apart from the ratio, so a ratio set
  // by hand while paused is overwritten once play resumes.
  if (play && path->duration > 0) ratio = std::fmod(time_ / path->duration, 1.0f);
  const std::vector<Vector3> points = ShuttlePaths::PreparePath(path->positions, {});
  shuttle_.position = SwapYZ(origin_ + ShuttlePaths::Evaluate(points, ratio));

  const Quaternion wanted = ShuttlePaths::GetPathOrientation(tunables_, points, ratio);
  // For unit quaternions the dot product is the cosine of half the angle between them, so 0.95
  // means about 36 degrees. Below that the model follows the path exactly.
  shuttle_.rotation = Dot(shuttle_.rotation, wanted) < kSnapDot
                          ? Slerp(shuttle_.rotation, wanted, kTurnPerFrame)
                          : wanted;
}

}  // namespace vorn
