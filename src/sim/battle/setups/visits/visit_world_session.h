// The session of a visit, be it to a player or to a raid base.
#pragma once

#include <functional>

#include "sim/battle/setups/world_session.h"

namespace vorn {

class VisitWorldSession : public WorldSession {
 public:
  // The override is the setup's, and may be set later. `cameraRaisedBy`: for taller buildings.
  VisitWorldSession(const std::function<void()>& exitOverride, float cameraRaisedBy)
      : exitOverride_(exitOverride), cameraRaisedBy_(cameraRaisedBy) {}

  TickRoutine OnAfterWorldViewLoaded() override;
  TickRoutine OnWorldViewArrival() override;
  void OnEndOfSession() override { LeaveBy(exitOverride_); }

 private:
  const std::function<void()>& exitOverride_;
  const float cameraRaisedBy_;
};

}  // namespace vorn
