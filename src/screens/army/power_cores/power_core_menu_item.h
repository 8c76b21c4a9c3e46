// One slot for a power core: the core with its name, level and effect, or that there is none, or
// the level at which the slot opens. See ui/parts/core_item. It keeps no pointer to the core.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "engine/templates/action_call.h"

namespace vorn {

class Label;
class LimitedTimeBanner;
class MaxLevelLabel;
class PowerCore;
class PowerCore2D;
class QVUICameraWidget;
class Sprite;

class PowerCoreMenuItem : public Component {
 public:
  // `unlocksAtLevel` counts without a core, and from 1 on.
  void Populate(const PowerCore* core, bool canChangeCore = false, int32_t unlocksAtLevel = -1);

  void HideButtons(bool hide);  // until it is filled again

  void Declare(Settings& settings) override;

 private:
  void SetUpDetails(const PowerCore& core);
  void ShowPicture(const PowerCore& core);

  Handle<SceneObject> equipped_, unequipped_, foreshadowing_;  // one of them shows
  Handle<Label> nameLabel_, descriptionLabel_, emptyCoreTitleLabel_, foreshadowingLabel_;
  Handle<MaxLevelLabel> coreLevelLabel_;
  Handle<Sprite> classIcon_, buildingIcon_;
  Handle<PowerCore2D> corePicture_;
  Handle<QVUICameraWidget> coreModel_;                  // if it has one, in the picture's place
  std::vector<Handle<SceneObject>> rarityBackgrounds_;  // by tier; the last serves all higher ones
  Handle<SceneObject> changeButton_, installButton_;
  Handle<LimitedTimeBanner> limitedTime_;
  ActionCall onCoreShown_;  // when its model has come

  bool hasCore_ = false, canChangeCore_ = false;
  int32_t unlocksAtLevel_ = -1;
  Subscription onExpired_, onModelShown_;
};

}  // namespace vorn
