// Somebody who asks to join the alliance, and what has become of it. An officer answers here.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "model/notifications/alliance_membership_notification.h"

namespace vorn {

class ButtonSymbol;
class EmblemSymbol;
class Label;
class ObjectTemplate;

class ChatAllianceRequestItem : public Component {
 public:
  void Set(std::shared_ptr<AllianceMembershipNotification> notification);

  void Declare(Settings& settings) override;

 private:
  void UpdateButtons();
  void ApproveClicked();
  void DeclineClicked();
  void VisitClicked();
  void LineClicked();

  Handle<EmblemSymbol> portrait_;
  Handle<Label> nameLabel_, timeLbl_, label_;
  std::vector<Handle<SceneObject>> whileOpen_;  // the buttons, and the card round them
  Handle<ButtonSymbol> approveButton_, declineButton_;
  Handle<const ObjectTemplate> contextOverlayPrefab_;

  std::shared_ptr<AllianceMembershipNotification> notification_;
};

}  // namespace vorn
