// Stands over a slot of the mana bar, with the icons of the techniques that cost so much.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class UIScalingSprite;

class ManaBarTechniqueIndicator : public Component {
 public:
  void AddTechnique(const config::TechniqueTemplate* technique);  // as long as it has room
  void SetAffordableState(bool affordable);

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<UIScalingSprite>> icons_;  // hidden in the template
  float unaffordableAlpha_ = 0.4f;
  size_t filledCount_ = 0;
};

}  // namespace vorn
