// The signs that float over the buildings, while one of these is pointed out. Those of the others
// would cover it and take the tap on it, so they are put aside until this ends. A panel that the
// player has opened stays.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class TileEntity;
class WorldTrackingUI;

class SignsAside {
 public:
  SignsAside() = default;
  SignsAside(const SignsAside&) = delete;
  SignsAside& operator=(const SignsAside&) = delete;
  ~SignsAside();

  // In every frame, for the view moves. Gives the top of what floats over the building itself, in
  // the scene; the lowest number without anything.
  float MakeRoomFor(const TileEntity& building);

 private:
  std::vector<Handle<WorldTrackingUI>> aside_;
};

}  // namespace vorn
