// Labels by number, each with a background that is there only while it has a text:
//
//   <LabelSymbol labels="name, note" backgrounds=", noteRibbon"/>
#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class LabelSymbol : public Component {
 public:
  void SetText(std::string text, size_t index = 0);  // nothing for an index beyond the labels
  Label* GetLabel(size_t index) const;               // null for none

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<Label>> labels_;
  std::vector<Handle<SceneObject>> backgrounds_;
};

}  // namespace vorn
