// Each stay at home: the camera's intro when the player comes, and the launch of his shuttles when
// he leaves for a battle.
#pragma once

#include <vector>

#include "model/context/delayed_calls.h"
#include "sim/battle/setups/world_session.h"

namespace vorn {

class ShuttleNavigation;

class CanvasWorldSession : public WorldSession {
 public:
  TickRoutine OnAfterWorldViewLoaded() override;
  TickRoutine OnWorldViewArrival() override;
  TickRoutine OnWorldViewDeparture() override;

 private:
  void LoadAutoDownloadBundles();
  TickRoutine CanvasIntroSequence();
  std::vector<ShuttleNavigation*> ShuttlesToLaunch() const;

  DelayedCalls::Ticket download_;  // it doesn't end with the scene, as a routine would
  bool startedLoadingAutoDownloadBundles_ = false;
};

}  // namespace vorn
