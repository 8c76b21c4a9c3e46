// The step that leads into the replay of one of the demo's battles.

#include <memory>

#include "config/game_data.h"
#include "driver/driver.h"
#include "records/record.h"
#include "screens/battle/replay/replay_hud.h"
#include "session/session.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/validation/packaged_battles.h"
#include "system/files/packaged_resources.h"
#include "view/travel/scene_transitions.h"
#include "view/world/world_view.h"

namespace vorn {

void Driver::Replay(Step& step) {
  ExpectPlayer();
  validator::ReqValidateBattle battle = PackagedBattles(PackagedResources()).Load(step.Word());
  veskel::Link(battle, Data().Root());
  // The words come in a fixed order: the battle, then `defence` with its age in minutes, then
  // `video`.
  const bool isDefence = step.Take("defence");
  if (isDefence) {
    // The cast drops fractions, so 2.9 counts as 2 minutes.
    const auto age = std::chrono::minutes(static_cast<int64_t>(step.Number()));
    battle.battleResult->timestamp = DateTimeToUnixMs(Online().Context().Now() - age);
    // The recorded defender is replaced by the player, so that the battle is one against him.
    battle.battleResult->defenderClide = User().clide;
  }

  auto setup = std::make_unique<ReplayWorldSetup>(
      Online().Host(), battle.villageLayout.Ensure(), battle.battleResult.Ensure(),
      battle.troopLevels.Ensure(), battle.powerCoreLevels.Ensure());
  setup->isUserAttackedReplay = isDefence;
  setup->recordScreen = step.Take("video");
  Scenes().GoToWorldSetup(std::move(setup));
  // The view can be null on the way, and the HUD alone doesn't show that the travel is over, so
  // all three are asked before the next step runs.
  WaitUntil(
      [] {
        const WorldView* view = WorldView::Current();
        return view && dynamic_cast<const ReplayHud*>(view->hud.Get()) &&
               !Scenes().TravellingOrTransitioning();
      },
      "the replay's HUD didn't come");
}

}  // namespace vorn
