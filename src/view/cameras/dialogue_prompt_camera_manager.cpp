/*
 * Shows a configured shot by switching a second camera on and the world's camera off. ApplyCamera
 * looks for a shot by name, or draws one by chance from those with the tag, and passes it or null
 * to SetCameraConfig. That method first undoes the previous swap, then makes the next. shotId_
 * holds the present shot, which the search leaves out.
 */
#include "view/cameras/dialogue_prompt_camera_manager.h"

#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "records/config/action.h"
#include "records/config/event.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

using Shot = config::DialogCameraConfig;

// CanUseCameraConfig dereferences the primary world, so this has to be asked before it.
bool IsCanvasVisible() {
  if (!PrimaryWorld()) return false;
  const config::ClientContext* context = Session::Instance().Context().Current();
  return !context || veskel::As<config::MyCanvasContext>(context) ||
         veskel::As<config::InBattleContext>(context);
}

// An empty list asks for nothing.
bool Allows(const auto& required, const auto& value) {
  return required.empty() || Contains(required, value);
}

}  // namespace

void DialoguePromptCameraManager::OnCreated() {
  camera_ = &SceneObject::Create("Dialogue Camera", &Object()).Add<Camera>();
  camera_->SetEnabled(false);
}

void DialoguePromptCameraManager::ApplyCamera(const config::DialogCameraAction& action) {
  SetCameraConfig(FindSuitableCamera(action));
}

void DialoguePromptCameraManager::SetCameraConfig(const Shot* shot) {
  // The world's camera comes back before any early return, so it is also restored when a shot ends
  // or the dialogue's camera is gone. In a cut from shot to shot it is switched off again below.
  if (Camera* replaced = std::exchange(replaced_, nullptr)) replaced->SetEnabled(true);
  shotId_ = shot ? shot->id : "";
  if (!camera_) return;
  camera_->SetEnabled(shot != nullptr);
  if (!shot) return;

  camera_->Object().SetPosition({shot->worldPositionX, shot->worldPositionY, shot->worldPositionZ});
  camera_->Object().SetRotation(
      Euler(shot->worldRotationX, shot->worldRotationY, shot->worldRotationZ));
  camera_->fieldOfView = shot->fov;
  replaced_ = TileViewUtils::WorldCamera();
  // With no world camera the shot still shows, with the settings that the dialogue's camera
  // already had.
  if (!replaced_) return;
  replaced_->SetEnabled(false);
  // The shot gives only the pose and the field of view; the rest is copied so that this camera
  // draws in the place of the other.
  camera_->isMain = replaced_->isMain;
  camera_->order = replaced_->order;
  camera_->layers = replaced_->layers;
  camera_->background = replaced_->background;
  camera_->far = replaced_->far;
}

const Shot* DialoguePromptCameraManager::FindSuitableCamera(
    const config::DialogCameraAction& action) const {
  if (!IsCanvasVisible()) return nullptr;
  // A named shot that doesn't suit ends the search: the tag is not tried instead.
  if (const Shot* named = action.cameraToMatch())
    return CanUseCameraConfig(*named) ? named : nullptr;

  const std::vector<const Shot*> shots = FindCameraConfigsForTag(action.tagToMatch);
  if (shots.empty()) return nullptr;
  const Shot* picked = *Scene::Current().chance.PickOne(shots);
  std::string report = "Available cameraConfigs:\n";
  for (const Shot* shot : shots) report += "  " + shot->id + "\n";
  Logger::InfoCh(LogChannels::Prompts, report + "Picked: " + picked->id);
  return picked;
}

std::vector<const Shot*> DialoguePromptCameraManager::FindCameraConfigsForTag(
    std::string_view tag) const {
  // These point into the config's own list, so they are good only while that list stays as it is.
  std::vector<const Shot*> shots;
  if (tag.empty()) return shots;
  for (const Shot& shot : Data().dialogCameraConfig) {
    // A shot without tags is not found even by "*"; an action has to name it.
    const bool isTagged = tag == "*" ? !shot.tags.empty() : Contains(shot.tags, tag);
    if (isTagged && CanUseCameraConfig(shot)) shots.push_back(&shot);
  }
  return shots;
}

bool DialoguePromptCameraManager::CanUseCameraConfig(const Shot& shot) const {
  using enum config::DialogCameraCanvasType;
  const WorldSetup& setup = PrimaryWorld()->Setup();
  const EntityOwner* defender = PrimaryWorld()->DefensiveOwner();
  const config::FactionConfig* faction = defender ? defender->Faction() : nullptr;
  // If A is the only shot with a tag, repeated calls give A, then none, then A again, since the
  // null in between clears shotId_. Without a defender or its faction, the list of factions isn't
  // checked.
  return (shotId_.empty() || shot.id != shotId_) &&
         (!faction || Allows(shot.requiredFactions_id, faction->id)) &&
         Allows(shot.requiredGraphicsQuality, Service<VornDevice>().qualityLevel) &&
         Allows(shot.requiredCanvasTypes,
                setup.isUserHomeworld || setup.IsPeaceful() ? Canvas : Battle);
}

}  // namespace vorn
