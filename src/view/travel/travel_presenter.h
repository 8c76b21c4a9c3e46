// Adds to the view's presenter the way home, which a world's session asks for at its end. Whoever
// knows the screens derives from it.
#pragma once

#include "view/travel/scene_transitions.h"
#include "view/world/view_presenter.h"

namespace vorn {

class TravelPresenter : public ViewPresenter {
 public:
  void GoToHomeOrLastAttack() override { Scenes().GoToHomeOrLastAttack(); }
};

}  // namespace vorn
