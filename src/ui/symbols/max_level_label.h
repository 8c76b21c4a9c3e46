// A level, "LV 3", with a look of its own for the highest; see ui/parts/level.
#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class MaxLevelLabel : public Component {
 public:
  void SetLevel(int32_t level);
  void SetMax(int32_t max);
  void SetShouldShowMax(bool shouldShow);  // no screen turns it off yet
  void Clear();                            // the texts

  void Declare(Settings& settings) override;

 private:
  void ApplyMaxLook();

  std::vector<Handle<Label>> labels_;
  std::string key_;  // of a text with the mark [number]
  Handle<SceneObject> showOnMaxLevel_, hideOnMaxLevel_;

  int32_t level_ = 0;
  int32_t max_ = std::numeric_limits<int32_t>::max();
  bool shouldShowMax_ = true;
};

}  // namespace vorn
