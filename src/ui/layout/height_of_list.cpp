#include "ui/layout/height_of_list.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/widget.h"
#include "foundation/math/rounding.h"

namespace vorn {

void HeightOfList::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("view", view_);
  settings.Add("least", least_);
  settings.Require("most", most_);
}

void HeightOfList::Fit() {
  Widget* list = Object().Get<Widget>();
  const int32_t needed = CeilToInt(view_->ContentBounds().height);
  if (list) list->SetHeight(std::clamp(needed, least_, std::max(least_, most_)));
}

REGISTER_COMPONENT(HeightOfList);

}  // namespace vorn
