/*
 * Runs the pad through a cycle of four states: Full, Releasing, Empty, Reclaiming and back to
 * Full. DroneRelease and DroneReturn start the two passing states, and OnLateFrame ends them once
 * their clip no longer plays. While bound, the pad's entity points back to this view, and the
 * release has to clear that pointer. A portrait needs no entity: it loads a drone's model onto the
 * spawn node.
 */
#include "view/buildings/army/drone_pad_view_component.h"

#include <utility>

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "records/config/view.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "view/effects/vfx_nodes.h"

namespace vorn {

REGISTER_COMPONENT(DronePadViewComponent);

void DronePadViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Action("PrepareFor3DPortrait", this, &DronePadViewComponent::PrepareFor3DPortrait);
}

void DronePadViewComponent::OnCreated() {
  player_ = Object().GetInChildren<ClipPlayer>();
}

void DronePadViewComponent::OnInit() {
  // Comes before the pad learns of the view, so that whoever asks through it finds Full and not a
  // state left from an earlier binding.
  Enter(State::Full, "full_idle", ClipWrap::kLoop);
  pad_ = Entity().FindComponent<DronePadEntity>();
  if (pad_) pad_->view = this;
}

void DronePadViewComponent::OnRelease() {
  // OnDestroyed runs this as well; the exchange leaves null behind, so a second call does nothing.
  if (DronePadEntity* pad = std::exchange(pad_, nullptr)) pad->view = nullptr;
}

void DronePadViewComponent::DroneRelease() {
  // A call in any other state is dropped, not queued: a release during "land" has to be asked for
  // again.
  if (state_ == State::Full) Enter(State::Releasing, "take_off", ClipWrap::kOnce);
}

void DronePadViewComponent::DroneReturn() {
  if (state_ == State::Empty) Enter(State::Reclaiming, "land", ClipWrap::kOnce);
}

// A model without those clips must not keep the drone waiting for ever.
void DronePadViewComponent::OnLateFrame() {
  const auto hasEnded = [&](std::string_view clip) {
    return !player_ || !player_->IsPlaying(clip);
  };
  if (state_ == State::Releasing && hasEnded("take_off")) {
    Enter(State::Empty, "empty_idle", ClipWrap::kLoop);
  } else if (state_ == State::Reclaiming && hasEnded("land")) {
    Enter(State::Full, "full_idle", ClipWrap::kLoop);
  }
}

void DronePadViewComponent::Enter(State state, std::string_view clip, ClipWrap wrap) {
  // Set even if the clip is missing, so the cycle goes on without it, while whatever clip was
  // playing is left alone.
  state_ = state;
  if (ClipState* found = player_ ? player_->Find(clip) : nullptr) {
    found->wrap = wrap;
    player_->Play(clip);
  }
}

SceneObject* DronePadViewComponent::SpawnNode() const {
  auto* nodes = Object().GetInChildren<VFXNodeHolder>();
  return nodes ? nodes->GetNodeOfType(config::VFXNodeType::TroopSpawn, VFXNodeHolder::kAnyNode)
               : nullptr;
}

std::optional<Vector3> DronePadViewComponent::DroneSpawnPosition() const {
  const SceneObject* node = SpawnNode();
  return node ? std::optional(node->Position()) : std::nullopt;
}

void DronePadViewComponent::PrepareFor3DPortrait(const config::BuildingTemplate* /*building*/) {
  if (player_) player_->Stop();
  const Handle<SceneObject> dock = SpawnNode();
  const config::TroopTemplate* drone = Data().Globals().defaultDroneTemplate();
  const config::TroopUpgradePath* line = drone ? drone->troopUpgradePath() : nullptr;
  if (!dock || !line || !line->troopPrefab()) return;
  // The load may end after the dock is gone, so the callback holds a handle to it, tests that
  // again, and does not touch the view.
  Service<ResourceLoader>().LoadAsync(line->troopPrefab_id, [dock](Asset* loaded) {
    const auto* model = dynamic_cast<ObjectTemplate*>(loaded);
    if (model && dock) model->Instantiate(dock).SetLayerOfSubtree(dock->layer);
  });
}

}  // namespace vorn
