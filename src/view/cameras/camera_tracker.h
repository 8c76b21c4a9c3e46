// Records among a battle's inputs where the attacker looked, so that a replay can show it: one
// input for where he began, and one for each move, up to a limit.
#pragma once

#include <cstdint>

#include "engine/scene/handle.h"
#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class IsoCamera;

class CameraTracker : public TileWorldComponent {
 public:
  static constexpr uint32_t COMMIT_INTERVAL = 10;  // [ticks] a move lasts longer
  static constexpr int32_t MAX_COMMITS = 50;

  void Tick(float) override { TrackCamera(); }
  void OnPromotedToPrimaryWorld() override;
  void OnDemotedFromPrimaryWorld() override;

 private:
  void TrackCamera();
  model::PlayerInputTO& OpenInput();
  void WriteOutlook(model::PlayerInputTO& input, uint32_t ticks) const;

  Handle<IsoCamera> camera_;
  Subscription onDragOrZoom_;
  bool started_ = false;
  int32_t commitCount_ = 0;

  // The move under way. Its input is handed over when it opens, and filled in when it is done.
  model::PlayerInputTO* input_ = nullptr;
  Vector2 startPan_;
  float startHeight_ = 0;
  uint32_t trackingTick_ = 0;
};

}  // namespace vorn
