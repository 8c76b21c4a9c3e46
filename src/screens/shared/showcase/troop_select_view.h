// The stages with a row of troops: that of the squad before a battle, and that of the results.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "records/forward.h"
#include "screens/shared/showcase/dialog_background_scene.h"

namespace vorn {

class Troop3DContainer;

class GenericTroopSelectView : public DialogBackgroundScene {
 public:
  // Shows so many places. The first call also chooses the camera, by their number.
  void SetUp(int32_t numSlots);
  void ShowTroops(const std::vector<const config::TroopTemplate*>& troops);  // a place for each

  Camera* GetCamera();                                       // null if the stage has none
  void ClearSelectedCamera() { selectedCamera_ = nullptr; }  // the next SetUp chooses anew

  // Puts widgets below their places: in one line, although some places stand further back.
  void PutBelow(const std::vector<std::pair<SceneObject*, const Troop3DContainer*>>& widgets);

  std::vector<Troop3DContainer*> GetActiveTroopContainers() const;  // in the order of the slots
  void HandleTap();  // at the current touch: for a widget's click

  std::vector<Handle<Camera>> GetCameras() const override;
  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<Troop3DContainer>> zarniteContainers_;  // the first stands for the first place
  std::vector<Handle<Camera>> sceneCameras_;                 // for one troop, for two...
  Handle<Camera> fallbackCamera_;  // for any other number; left out, the last of those
  Handle<Camera> selectedCamera_;
  int32_t numTroops_ = 0;
};

class BattleSetupTroopSelectView
    : public OneStage<BattleSetupTroopSelectView, GenericTroopSelectView> {};
class TroopSelectView : public OneStage<TroopSelectView, GenericTroopSelectView> {};

}  // namespace vorn
