// A power core as a flat picture of three layers; see ui/parts/core_picture.
#pragma once

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class PowerCore;
class Sprite;

class PowerCore2D : public Component {
 public:
  void SetUpFromPowerCore(const config::PowerCoreTemplate* core);  // empty for null

  // Grey if the user can't use it, unless `greyOverride`.
  void SetUpFromPowerCore(const PowerCore& core, bool greyOverride = false);

  void Declare(Settings& settings) override;

 private:
  void Show(const config::PowerCoreTemplate* core, bool grey);

  Handle<Sprite> coreBackground_, core_, frame_;
};

}  // namespace vorn
