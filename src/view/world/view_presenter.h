// What a world's session asks for and the view can do: the camera, routines, music and the loads of
// strollers. Whoever knows the screens derives from it.
#pragma once

#include "engine/scene/scene.h"
#include "view/cameras/camera_presenter.h"

namespace vorn {

class WorldHost;

// Gives the host's worlds the scene's time, by which views move things between two ticks.
void ConnectWorldClock(WorldHost& host);
// The same, and its worlds are built to be seen: a home base has its strollers, drones and shuttle.
void ConnectWorldView(WorldHost& host);

class ViewPresenter : public CameraPresenter {
 public:
  void StartRoutine(TickRoutine routine) override;
  void StopMusic() override;
  bool HasDialog() const override;
  bool ShuttleShouldDepart() const override;
  int32_t MaxCanvasTroops() const override;
  void LoadCanvasTroop(const config::TroopTemplate& troop, const config::PowerCoreTemplate* core,
                       std::function<void()> done) override;

 private:
  // Not the view's, which end when it is hidden.
  RoutineOwner routines_{Scene::Current().Routines()};
};

}  // namespace vorn
