/*
 * Works out what the overlay over the workshop shows from the user's troops each time it is asked,
 * and caches no result. Upgrades that wait to be finished come first, then the running one that
 * ends soonest, then a hint that some troop could start one. The start and the finish of an
 * upgrade both raise needsRefresh.
 */
#include "screens/home/buildings/overlays/research_lab_progress.h"

#include <algorithm>

#include "config/entities/troop_progress.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

ResearchLabProgress::ResearchLabProgress(const TileEntity& workshop, UserProfile& user)
    : workshop_(workshop), user_(user) {
  const auto refresh = [this](int32_t, const OwnedTroop&) { needsRefresh.Raise(); };
  onStarted_ = user.Troops().upgradeStarted.Subscribe(refresh);
  onFinished_ = user.Troops().upgradeFinished.Subscribe(refresh);
}

JobProgress ResearchLabProgress::ResolveState() const {
  const PlayerTroops& troops = user_.Troops();
  if (!troops.PendingUpgradeStages().empty()) return {ProgressState::Ready};

  std::optional<DateTime> earliest;
  for (const OwnedTroop& troop : troops.UpgradingStages()) {
    const DateTime finish = GetUpgradingFinishTime(user_.Context().Data(), troop.get());
    // With nothing found yet, value_or yields finish itself, so the first troop sets the minimum.
    // Finishes at 12:30 and then 12:10 leave 12:10.
    earliest = std::min(earliest.value_or(finish), finish);
  }
  if (earliest) return {ProgressState::InProgress, "research-lab-upgrade-inprogress", earliest};
  if (CanStartUpgrade()) return {ProgressState::InProgress, "research-lab-upgrade-available"};
  return {};
}

bool ResearchLabProgress::CanStartUpgrade() const {
  return std::ranges::any_of(user_.Troops().FindStageUpgradeableTroops(), [this](auto* troop) {
    return !IsTroopAtCap(user_.Context().Data(), *troop, workshop_.TemplateAsBuilding());
  });
}

void ResearchLabProgress::OnReadyClicked() {
  user_.Troops().TryFinishUpgrades();
}

}  // namespace vorn
