// What the HUDs of all worlds share: they fade in and out while their groups, each held by a
// UIAnchor, slide from and to the screen's edges; and they end when the view leaves their world.
#pragma once

#include <vector>

#include "engine/tweens/tween.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "view/world/base_scene_view.h"

namespace vorn {

class UIAnchor;

class BaseHudUi : public SceneHud {
 public:
  static constexpr float HudVisibleAnimationTime = 1.5f;  // [s]

  virtual void SetVisible(bool visible, bool animated);
  // From 0, hidden, to 1. Setting it doesn't end an animation.
  float Visibility() const { return visibility_; }
  void SetVisibility(float visibility);

  void Close() override;

 protected:
  // Opens the one that the config names, as the HUD of the current world view. Null without a view,
  // a template, or a T on that.
  template <class T>
  static T* Open(const config::MavelAsset* (config::UIConfig::*asset)() const) {
    return dynamic_cast<T*>(OpenAny(asset));
  }

  void OnCreated() override;  // who overrides it calls it too

 private:
  struct Group {
    Handle<UIAnchor> anchor;
    Vector2 shownOffset;
  };

  static BaseHudUi* OpenAny(const config::MavelAsset* (config::UIConfig::*asset)() const);

  float visibility_ = 1;
  Tween tween_;
  std::vector<Group> groups_;
};

}  // namespace vorn
