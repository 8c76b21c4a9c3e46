/*
 * Writes a level into its labels and switches between two objects, one for the highest level and
 * one for those below. Level, maximum and switch may be set in any order, as each setter works out
 * the look anew from all three.
 */
#include "ui/symbols/max_level_label.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void MaxLevelLabel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("labels", labels_);
  settings.Add("key", key_);
  settings.Add("showOnMaxLevel", showOnMaxLevel_);
  settings.Add("hideOnMaxLevel", hideOnMaxLevel_);
}

void MaxLevelLabel::SetLevel(int32_t level) {
  level_ = level;
  const std::string text = Lang::Tran(key_, {{"number", std::to_string(level)}}, "LV [number]");
  for (Label* label : labels_) PopulateUtil::Populate(label, text);
  ApplyMaxLook();
}

void MaxLevelLabel::SetMax(int32_t max) {
  max_ = max;
  ApplyMaxLook();
}

void MaxLevelLabel::SetShouldShowMax(bool shouldShow) {
  shouldShowMax_ = shouldShow;
  ApplyMaxLook();
}

// Level and look stay as they were.
void MaxLevelLabel::Clear() {
  for (Label* label : labels_) PopulateUtil::Populate(label, std::string());
}

void MaxLevelLabel::ApplyMaxLook() {
  // A level above the maximum counts as highest too. Before SetMax the limit is the largest
  // int32_t, which no ordinary level reaches.
  const bool showsMax = shouldShowMax_ && level_ >= max_;
  SceneObjectUtils::SetActiveIfExists(showOnMaxLevel_, showsMax);
  SceneObjectUtils::SetActiveIfExists(hideOnMaxLevel_, !showsMax);
}

REGISTER_COMPONENT(MaxLevelLabel);

}  // namespace vorn
