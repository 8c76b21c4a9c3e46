// Plays one of the shuttle paths of a ground over and over, so that whoever authors it can look at
// it. A scene moves its model to the pose that each frame gives.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "foundation/math/quaternion.h"
#include "records/forward.h"

namespace vorn {

class GameData;
struct GameFeatures;

// Chooses the path, and the point from which its positions count.
class PathProvider {
 public:
  explicit PathProvider(const GameData& data) : data_(data) {}
  virtual ~PathProvider() = default;

  std::string canvasLayoutConfigId;  // an unknown one is replaced by the config's first

  const config::CanvasLayoutConfig* GetCanvasLayoutConfig();  // null when the config has none
  // An empty one where none was authored; null when there is nothing that could have one.
  virtual const config::TimedPath* GetPath() = 0;
  virtual std::optional<Vector3> Origin() = 0;  // in the world; none: wherever it was
  float GetLandingTime();                       // [s]

 protected:
  const GameData& data_;
};

class ApproachPathProvider : public PathProvider {
 public:
  using PathProvider::PathProvider;
  const config::TimedPath* GetPath() override;
  std::optional<Vector3> Origin() override { return Vector3{}; }
};

// The flights of the home base begin and end at its hangar.
class HomeCanvasPathProvider : public PathProvider {
 public:
  using PathProvider::PathProvider;
  std::optional<Vector3> Origin() override;
};

class HomeCanvasBattlePathProvider : public HomeCanvasPathProvider {
 public:
  using HomeCanvasPathProvider::HomeCanvasPathProvider;
  const config::TimedPath* GetPath() override;
};

class HomeCanvasReturnPathProvider : public HomeCanvasPathProvider {
 public:
  using HomeCanvasPathProvider::HomeCanvasPathProvider;
  const config::TimedPath* GetPath() override;
};

class ShuttleLandingZonePathProvider : public PathProvider {
 public:
  enum class EditMode : uint8_t { Launch, HoldingToLand };

  using PathProvider::PathProvider;
  const config::TimedPath* GetPath() override;
  std::optional<Vector3> Origin() override;

  // A zone goes by its centre and size: "12,4 4x2"; "?" without them.
  static std::string LandingPathId(const config::LandingPadTemplate* zone);
  const config::LandingPadTemplate* GetLandingPathTemplate();  // null: no such layout, or no zones

  std::string landingPathTemplateId;  // an unknown one is replaced by the first zone's
  EditMode editMode = EditMode::Launch;
};

class PathDescription {
 public:
  // In the scene's coordinates.
  struct Pose {
    Vector3 position;
    Quaternion rotation;
  };

  PathDescription(std::unique_ptr<PathProvider> provider, const GameFeatures& tunables)
      : provider_(std::move(provider)), tunables_(tunables) {}

  // One frame of so many seconds. Without a path the shuttle stays as it is.
  void Update(float frameTime);
  const Pose& Shuttle() const { return shuttle_; }
  PathProvider& Provider() const { return *provider_; }

  bool play = true;
  float ratio = 0;  // how far along the path; may be set while it doesn't play

 private:
  const std::unique_ptr<PathProvider> provider_;
  const GameFeatures& tunables_;
  float time_ = 0;  // [s] played
  Vector3 origin_;
  Pose shuttle_;
};

}  // namespace vorn
