// What a troop's weapon or its abilities are, and what they become: in the research lab, in the
// dialogs that it leads to and when it is done. See ui/army/workshop/card.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class ResourceAmountSymbol;
class SimpleStatBarSymbol;
class UIScalingSprite;

class UpgradePreview : public Component {
 public:
  // From that level to the next stage, however far that is.
  void ShowWeapon(const config::TroopTemplate& troop);
  // From that level of the troop's techniques to the next one. Of several it shows one after the
  // other, by itself or when it is told to.
  void ShowTechniques(const config::TroopTemplate& troop, int32_t level);
  void NextTechnique();
  // How far the techniques' stats have risen from the one level's to the other's; usually 1.
  float Progress() const { return progress_; }
  void SetProgress(float progress);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void ShowTechnique();
  void ShowStats();
  void ShowPrice(const std::vector<config::Resource>& costs);
  FrameRoutine CycleTechniques();

  Handle<Label> title_, description_, before_, after_, time_, result_;
  Handle<UIScalingSprite> pictureBefore_, pictureAfter_;
  std::vector<Handle<SceneObject>> whenBetter_;  // what tells of the next one
  std::vector<Handle<SimpleStatBarSymbol>> stats_;
  Handle<ResourceAmountSymbol> price_, tooDearPrice_;
  bool cycles_ = false;

  const config::TroopTemplate* techniquesOf_ = nullptr;  // null while it shows a weapon
  int32_t level_ = 0, techniqueIndex_ = 0;
  float progress_ = 1;
};

}  // namespace vorn
