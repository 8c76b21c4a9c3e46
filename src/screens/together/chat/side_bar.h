// The chat, which slides in from the left edge beside the base. There is one; it stays while the
// player travels between bases, and ends before a battle. He pulls it out by its handle.
#pragma once

#include <optional>

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"
#include "records/config/event.h"
#include "session/context/session_client_context.h"

namespace vorn {

class ButtonSymbol;
class ChatChannel;
class SideBarContent;
class Widget;

class SideBar : public Component {
 public:
  static SideBar* Find();        // null for none
  static SideBar* EnsureInit();  // makes it if need be; null if the config names no template
  static void Remove();

  void Open();
  void OpenAt(ChatChannel& channel);
  void Close();
  void ToggleOpenClose();
  bool Opened() const { return opened_ && !locked_; }
  Event<bool> sideStateChanged;  // whether it is open; while it is pulled, whether it will be

  // Out of the way and without its handle, until it comes back as it was.
  void SetLock(bool locked);

  // How far it is out: 0 closed, 1 open, and a little beyond either while it is pulled.
  float Visibility() const { return visibility_; }
  void SetVisibility(float visibility);
  Event<float> visibilityChanged;

  void Declare(Settings& settings) override;

 private:
  // One pull at the handle.
  struct Pull {
    float startX;  // [units] of the pointer
    float startVisibility;
    float velocity = 0;  // [visibility a frame], smoothed
  };

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;

  void AnimateTo(float visibility, float seconds, std::function<void()> arrived = {});
  void Place();
  float WithinReach(float visibility) const;
  void TellState(bool opened);
  void PressHandle(bool down);
  void FollowPointer();
  float PointerX() const;

  Handle<Widget> slidableContainer_;
  Handle<ButtonSymbol> slideDragger_;
  Handle<Widget> holder_;  // all but the handle
  Handle<SideBarContent> content_;

  float visibility_ = 0;  // as it was asked for, however far that is out of reach
  bool opened_ = false;
  bool toldOpened_ = false;
  bool locked_ = false;
  std::optional<Pull> pull_;
  Tween tween_;
  config::DialogTypeContext context_;
  std::optional<ScopedContext> pushed_;
};

}  // namespace vorn
