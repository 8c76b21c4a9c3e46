// What the player's rules ask of the layers above them. The client fills it in; as it stands it
// serves a headless program: nothing is shown or sent.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "records/config/enums.h"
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

  // ---- Contests and events ----
  std::function<config::ContestStageType(config::ContestType)> contestStage = [](auto) {
    return config::ContestStageType::ContestStageNone;
  };
  // Whether the stage of the elite mode lets honour grow no further.
  std::function<bool()> isHonourCapped = [] { return false; };
  // How many raid tokens the event lets a player have; 0 outside of one.
  std::function<int32_t()> raidTokenCap = [] { return 0; };
  // Until the next raid token, during an event that sets it. None: as the game's constants say.
  std::function<int32_t()> raidTokenRechargeSeconds;
};

}  // namespace vorn
