// A line that tells of a mistake and then fades, ui/parts/error_note. It keeps its room.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class FadingNote : public Component {
 public:
  void Show(std::string text);  // in full, however far the last one had faded

  void Declare(Settings& settings) override;

 private:
  Handle<Label> note_;
  float seconds_ = 10;
};

}  // namespace vorn
