// Mounts what a troop or combiner carries, such as its power core, on the sockets of its model:
//
//   <AttachmentViewComponent sockets="robot.core, car.core"/>
//
// A socket is known by its object's name, and several may share one.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"
#include "view/entities/view_component.h"

namespace vorn {

class AttachmentViewComponent : public ViewComponent {
 public:
  using Records = std::span<const config::AttachmentSocketTemplate>;

  // ---- For screens; with an entity it does this by itself. Each adds to what is mounted ----
  // On a socket the core's record goes before the troop's, and that before an extra one.
  void SetUpFromTroopTemplate(const config::TroopTemplate& troop,
                              const config::PowerCoreTemplate* core, Records extra = {});
  void SetUpAttachments(Records records, const config::FactionConfig* faction);

  SceneObject* GetAttachmentSocket(std::string_view name) const;  // the first; null for none
  void SetAttachmentsVisibleOnSocket(std::string_view name, bool visible);
  // Hides what is mounted there. The replacement, if there is one, stays the caller's to destroy.
  void ReplaceAttachmentsOnSocket(std::string_view name, SceneObject* replacement);
  void RestoreAttachmentsOnSocket(std::string_view name) {
    SetAttachmentsVisibleOnSocket(name, true);
  }

  void Declare(Settings& settings) override;

 private:
  struct Mounted {
    std::string socketName;
    Handle<SceneObject> object;
    const config::AttachmentTemplate* record;
  };

  void OnInit() override;
  void OnRelease() override;

  void Mount(SceneObject& socket, const config::AttachmentTemplate& record,
             const config::FactionConfig* faction);
  void Seat(SceneObject& attachment, SceneObject& socket) const;
  void PlayOnAttachments(std::string_view animation);
  void StopAttachments();

  std::vector<Handle<SceneObject>> sockets_;
  std::vector<Mounted> mounted_;
};

}  // namespace vorn
