/*
 * Remembers one troop line for the workshop: Send overwrites what was there, and Take hands it out
 * and clears it.
 */
#include "screens/army/workshop/workshop_errand.h"

#include <string>
#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "records/config/entity.h"
#include "session/session.h"

namespace vorn {
namespace {

constexpr double kRememberedSeconds = 30;

struct Errand {
  std::string lineId;
  double sentAt = 0;
};

}  // namespace

void WorkshopErrand::Send(const config::TroopUpgradePath& line) {
  Service<Errand>() = {line.id, SceneClock().UnscaledTime()};
}

const config::TroopUpgradePath* WorkshopErrand::Take() {
  const Errand errand = std::exchange(Service<Errand>(), {});
  // A line sent at second 100 is still given at 129.9, but at 130 the result is null.
  const bool isRecent = SceneClock().UnscaledTime() - errand.sentAt < kRememberedSeconds;
  return isRecent ? Data().GetTroopUpgradePathById(errand.lineId) : nullptr;
}

}  // namespace vorn
