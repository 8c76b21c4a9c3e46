/*
 * Writes texts into labels by index and switches the background of the same index with them.
 */
#include "ui/symbols/label_symbol.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void LabelSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("labels", labels_);
  settings.Add("backgrounds", backgrounds_);
}

void LabelSymbol::SetText(std::string text, size_t index) {
  if (index >= labels_.size()) return;
  // There may be fewer backgrounds than labels. The text is tested here because the next step
  // moves it away.
  if (index < backgrounds_.size()) {
    SceneObjectUtils::SetActiveIfExists(backgrounds_[index], !text.empty());
  }
  PopulateUtil::Populate(labels_[index], std::move(text));
}

Label* LabelSymbol::GetLabel(size_t index) const {
  return index < labels_.size() ? labels_[index].Get() : nullptr;
}

REGISTER_COMPONENT(LabelSymbol);

}  // namespace vorn
