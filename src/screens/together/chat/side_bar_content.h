// What is in the chat's bar: a stack of pages, of which the last is seen. They lie side by side,
// and slide when one comes or goes. While the bar is closed a new line shows in a bubble beside it.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/tweens/tween.h"

namespace vorn {

class ChatChannel;
class ChatItem;
class ObjectTemplate;
class RoosterSymbol;
class SideBarContent;
class SideSpeechBubble;
class Widget;

// On the root of a page, which fills the bar.
class SideBarPage : public Component {
 public:
  void SetPageStack(SideBarContent& stack) { pageStack_ = &stack; }

 protected:
  // Not while the bar or its pages move.
  bool Interactable() const;
  // Null for a page that is shown by itself.
  SideBarContent* PageStack() const { return pageStack_; }

 private:
  Handle<SideBarContent> pageStack_;
};

class SideBarContent : public Component {
 public:
  void Show();
  void Hide();
  void SetInteractable(bool interactable) { parentInteractable_ = interactable; }
  bool CanInteract() const { return parentInteractable_ && !tween_.IsRunning(); }

  SideBarPage* PushPage(const ObjectTemplate& page, bool animate);
  void PopPage();                   // never the first
  void GoTo(ChatChannel& channel);  // to its page, from any other

  // The place of the page that is seen; between two while they slide.
  float ContentPanelPageScroll() const { return scroll_; }
  void SetContentPanelPageScroll(float page);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void HandleAdded(const ChatChannel& channel, const ChatItem& item);
  void EnsureLobby();
  void SlideToTop();
  void ShowOnlyTopPage();

  Handle<const ObjectTemplate> lobbyPrefab_, channelPage_;
  Handle<Widget> contentPanel_;  // it clips the pages
  Handle<SceneObject> pagesHolder_;
  Handle<RoosterSymbol> unreadRooster_;
  Handle<const ObjectTemplate> speechBubblePrefab_;
  Handle<SceneObject> speechBubbleSpawnPoint_;

  std::vector<Handle<SideBarPage>> pages_;  // the first below
  Handle<SideBarPage> leavingPage_;         // it is still sliding
  Handle<SideSpeechBubble> speechBubble_;
  float scroll_ = 0;
  bool parentInteractable_ = false;
  bool shown_ = false;
  Tween tween_;
};

}  // namespace vorn
