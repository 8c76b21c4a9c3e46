// The gate of start-up: nothing about the player is collected before he has consented. The device
// remembers that for each server environment.
#pragma once

#include "system/routines/frame_routine.h"

namespace vorn {

class BakedText;
class DeviceSettings;

class GdprPermissions {
 public:
  explicit GdprPermissions(DeviceSettings& settings) : settings_(settings) {}  // for one start

  bool HasAcceptedGDPR() const;
  bool JustAcceptedGDPR() const { return justAccepted_; }

  // Shows the dialog, and ends when he has accepted. Both arguments outlive the routine.
  FrameRoutine Ask(const BakedText& texts);

 private:
  DeviceSettings& settings_;
  bool justAccepted_ = false;
};

}  // namespace vorn
