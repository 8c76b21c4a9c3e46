// On a grid: as many columns as there is room for, and no more than look good.

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/layout/table.h"
#include "foundation/math/rounding.h"

namespace vorn {

class KzConsoleGridCellStretch : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("minWidth", minWidth_);
    settings.Add("minColumns", minColumns_);
    settings.Add("maxColumns", maxColumns_);
  }

 private:
  void OnCreated() override {
    grid_ = Object().Get<Grid>();
    Listen(grid_->sizeChanged, [this] { UpdateCellSize(); });
    UpdateCellSize();
  }
  void OnFirstFrame() override { UpdateCellSize(); }

  void UpdateCellSize() {
    const auto width = static_cast<float>(grid_->Width());
    if (width == drawnWidth_) return;
    drawnWidth_ = width;
    const int32_t fitting = FloorToInt((width + grid_->Gap()) / (minWidth_ + grid_->Gap()));
    grid_->SetColumns(std::clamp(fitting, minColumns_, maxColumns_));
  }

  Handle<Grid> grid_;
  float minWidth_ = 0;  // [units] of a cell
  int32_t minColumns_ = 1, maxColumns_ = 3;
  float drawnWidth_ = 0;
};
REGISTER_COMPONENT(KzConsoleGridCellStretch);

}  // namespace vorn
