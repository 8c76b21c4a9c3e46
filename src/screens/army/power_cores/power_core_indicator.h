// The small badge on a troop's cell or button, in the colours of its power core; see
// ui/parts/core_indicator. Its holder hides it for a troop without one.
#pragma once

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class PowerCore;
class Sprite;

class PowerCoreIndicator : public Component {
 public:
  void Setup(const config::PowerCoreTemplate* core);  // white for null, or where it has no colour
  void Setup(const PowerCore& core);

  void Declare(Settings& settings) override;

 private:
  Handle<Sprite> flare_, core_;
};

}  // namespace vorn
