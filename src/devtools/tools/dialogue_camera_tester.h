// Holds the camera of dialogues outside of any dialogue, to try a shot of the config.
#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class Camera;
class DialoguePromptCameraManager;

class DialogueCameraTester : public Component {
 public:
  static DialogueCameraTester& Instance();  // the one in the scene, or a new one
  static void Cleanup();                    // ends the shot, and removes it

  void SetCameraConfig(const config::DialogCameraConfig* shot);  // null ends the shot
  Camera* GetCamera() const;                                     // null without a shot
  std::optional<Vector3> GetCameraPosition() const;
  std::optional<Vector3> GetCameraRotation() const;  // [degrees] about x, y and z

 private:
  void OnCreated() override;

  Handle<DialoguePromptCameraManager> dialoguePromptCameraManager_;
};

}  // namespace vorn
