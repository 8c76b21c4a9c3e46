// Stands over a slot of the mana bar, with the icons of the techniques that cost so much.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class UIScalingSprite;
class Widget;

class ManaBarTechniqueIndicator : public Component {
 public:
  void AddTechnique(const config::TechniqueTemplate* technique);  // as long as it has room
  void SetAffordableState(bool affordable);
  size_t Count() const { return filledCount_; }
  void StandAbove(size_t icons);  // of the marks beside it, for it is wider than its slot

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<UIScalingSprite>> icons_;  // hidden in the template
  Handle<Widget> stem_;                         // below them
  float unaffordableAlpha_ = 0.4f;
  size_t filledCount_ = 0;
};

}  // namespace vorn
