// A channel in the chat's lobby: its name, who said what last, and how much the player hasn't read.
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "foundation/math/color.h"

namespace vorn {

class ChatChannel;
class EmblemSymbol;
class Label;
class RoosterSymbol;

class SideBarLobbyItem : public Component {
 public:
  void Populate(const ChatChannel& channel, std::function<void()> onClick);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override { ShowActivity(); }
  void ShowActivity();

  Handle<EmblemSymbol> emblem_;
  Handle<SceneObject> groupChat_;  // in the place of an emblem
  Handle<Label> nameLbl_, lastChatLbl_;
  Handle<RoosterSymbol> rooster_;
  Color unreadMsgColor_, readChannelColor_;  // of the name
  Handle<SceneObject> activitySprite_;       // on a partner who is here now

  const ChatChannel* channel_ = nullptr;  // it lasts as long as the session
};

}  // namespace vorn
