// <models>: the models and particles below this widget are drawn where it stands among the widgets,
// over those before it and under those after it. Panels neither clip nor fade them.
#pragma once

#include <cstdint>

#include "engine/widgets/widget.h"

namespace vorn {

class ModelSlot : public Widget {
 public:
  void SetDrawOrder(int32_t order);  // its panel does, each frame
};

}  // namespace vorn
