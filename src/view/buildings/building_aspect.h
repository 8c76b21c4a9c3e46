// The base of the views that stand beside a BuildingViewComponent, and give one kind of building
// its own behaviour.
#pragma once

#include <string_view>

#include "view/buildings/building_view_component.h"

namespace vorn {

class BuildingAspect : public ViewComponent {
 protected:
  BuildingSubViewComponent* SubView() const;        // the one that is shown; may be null
  void Play(std::string_view clip, ClipWrap wrap);  // on that; one that is playing goes on
  bool IsRunning() const;  // it has a building that stands, in a world that isn't paused

  // Keeps from the attacker what the building can do until it first casts: its ranges and, if
  // `conceal`, the building itself.
  void KeepSecretUntilFirstCast(bool conceal);

 private:
  void SetSecret(bool secret, bool conceal);
};

}  // namespace vorn
