// What the player's rules ask of the layers above them. The client fills it in; as it stands it
// serves a headless program: nothing is shown or sent.
#pragma once

#include <functional>
#include <memory>

#include "records/forward.h"

namespace vorn {

class HomeWorld;
class PlayerActions;
class PlayerProfile;
class PlayerUi;
class RequirementWorld;

struct ModelPorts {
  ModelPorts();
  ~ModelPorts();

  std::unique_ptr<PlayerUi> ui;            // never null
  std::unique_ptr<PlayerActions> actions;  // never null

  // Builds the home base of a layout. None: profiles stay without one.
  std::function<std::unique_ptr<HomeWorld>(const config::VillageLayout&, PlayerProfile&)>
      makeHomeWorld;
  const RequirementWorld* shownWorld = nullptr;  // the world on the screen, if any
};

}  // namespace vorn
