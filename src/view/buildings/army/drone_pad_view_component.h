// The cradle of a builder drone, which waits for its clips "take_off" and "land". Between those it
// plays "full_idle" or "empty_idle". All are on the first clip player of its model.
#pragma once

#include <optional>
#include <string_view>

#include "engine/motion/clip_player.h"
#include "records/forward.h"
#include "sim/movement/home/drone_pad_entity.h"
#include "view/entities/view_component.h"

namespace vorn {

class SceneObject;

class DronePadViewComponent : public ViewComponent, public DronePad {
 public:
  State CurrentState() const override { return state_; }
  void DroneRelease() override;
  void DroneReturn() override;
  std::optional<Vector3> DroneSpawnPosition() const override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnInit() override;
  void OnLateFrame() override;
  void OnRelease() override;
  void OnDestroyed() override { OnRelease(); }

  void Enter(State state, std::string_view clip, ClipWrap wrap);
  SceneObject* SpawnNode() const;
  void PrepareFor3DPortrait(const config::BuildingTemplate* building);

  Handle<ClipPlayer> player_;
  DronePadEntity* pad_ = nullptr;
  State state_ = State::Full;
};

}  // namespace vorn
