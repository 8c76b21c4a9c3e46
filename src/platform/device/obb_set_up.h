// The first step of start-up: gets leave to use the storage and, for a package that comes without
// its large content, fetches the expansion file and launches the game anew.
#pragma once

#include <string>

#include "system/routines/frame_routine.h"

namespace vorn {

class Activity;
class BakedText;
class ClientProcess;

class ObbSetUp {
 public:
  // All three outlive it, and it outlives its routine.
  ObbSetUp(Activity& activity, ClientProcess& process, const BakedText& bakedText)
      : activity_(activity), process_(process), bakedText_(bakedText) {}

  // It doesn't end while the player refuses the permission.
  FrameRoutine GetOBB();
  const std::string& Error() const { return obbError_; }  // why there is no file; empty for none

 private:
  FrameRoutine DoPermissionCheck();
  bool CheckForObbOnStart() const;  // whether it must be downloaded
  FrameRoutine Load();
  void Save(const std::string& bytes);

  Activity& activity_;
  ClientProcess& process_;
  const BakedText& bakedText_;
  std::string obbError_;
};

}  // namespace vorn
