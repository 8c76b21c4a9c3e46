// A line of the chat: who said it, when and what, and what it offers, such as a battle to watch.
#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "model/chat/chat_notification.h"

namespace vorn {

class ButtonSymbol;
class EmblemSymbol;
class Label;
class ObjectTemplate;

class ChatMessageItem : public Component {
 public:
  void Populate(std::shared_ptr<const ChatNotification> line);

  void Declare(Settings& settings) override;

 private:
  void ShowEmblem();
  void ShowReplay(const config::ShowReplayAction* replay);
  void LineClicked();
  void CtaClicked();

  Handle<EmblemSymbol> emblem_;
  Handle<Label> senderLbl_, timeLbl_, messageLbl_;
  Color ownColour_, othersColour_;  // of the sender's name
  Handle<SceneObject> offer_;       // on a line that has something to show
  Handle<ButtonSymbol> ctaButton_;
  Handle<SceneObject> replayInfo_;
  Handle<Label> replayLbl_, resultLbl_;  // the battle, as whoever shares it has fought it
  Color victoryColour_, defeatColour_;
  Handle<const ObjectTemplate> contextOverlayPrefab_;

  std::shared_ptr<const ChatNotification> line_;
};

}  // namespace vorn
