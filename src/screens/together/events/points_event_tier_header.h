// The ranks that earn the same prizes in an event: ui/together/events/tier.
#pragma once

#include "engine/scene/component.h"
#include "records/config/live.h"

namespace vorn {

class Label;

bool IsInTier(const liveconfig::PointsEventLeaderboardTier& tier, int32_t rank);

class PointsEventTierLeaderboardHeader : public Component {
 public:
  void Populate(const liveconfig::PointsEventLeaderboardTier& tier, bool isMyTier);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> titleLabel_;
  Handle<SceneObject> myTier_, otherTier_;
};

}  // namespace vorn
