// One category of power cores, and how many of them the player has. A tap leads to these.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class BarSymbol;
class ButtonSymbol;
class Label;
class PowerCore2D;
class QVUICameraWidget;
class Sprite;
class UIScalingSprite;
struct PowerCoreCategory;

class PowerCoreCategoryItem : public Component {
 public:
  void Populate(const PowerCoreCategory* category);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  void ShowCount();
  void ShowCarrier();
  void Select();

  Handle<ButtonSymbol> button_;
  Handle<Label> nameLabel_, coreCount_;
  Handle<Sprite> classIcon_;
  Handle<UIScalingSprite> picture_;
  Handle<SceneObject> unavailable_;
  // For a collection: how much of it he has, and somebody with the core that is made for him.
  Handle<BarSymbol> collectionBar_;
  Handle<QVUICameraWidget> carrier_;
  Handle<PowerCore2D> carriersCore_;

  const PowerCoreCategory* category_ = nullptr;
};

}  // namespace vorn
