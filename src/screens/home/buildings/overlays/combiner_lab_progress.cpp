/*
 * Reduces the state of all the user's combiners to the one job that the lab's overlay shows.
 * ResolveState works it out anew at each call and keeps nothing; the constructor only turns the
 * combiners' events into needsRefresh, on which the overlay asks again.
 */
#include "screens/home/buildings/overlays/combiner_lab_progress.h"

#include <algorithm>

#include "model/army/combiners/player_combiners.h"
#include "screens/army/combiners/combiner_lab_dialog.h"

namespace vorn {

CombinerLabProgress::CombinerLabProgress(PlayerCombiners& combiners) : combiners_(combiners) {
  onUpdated_ = combiners.combinerUpdated.Subscribe([this](Combiner&) { needsRefresh.Raise(); });
  onActivated_ = combiners.activated.Subscribe([this] { needsRefresh.Raise(); });
}

JobProgress CombinerLabProgress::ResolveState() const {
  using enum ProgressState;
  // Something due comes before any running job, so that the user can collect it.
  if (combiners_.DueCombiner()) return {Ready};
  Combiner* active = combiners_.ActiveCombiner();
  // An active combiner hides the one in the lab, but its own unlocking, levelling or ranking is
  // told before its activation time.
  Combiner* combiner = active ? active : combiners_.CombinerInLab();
  if (!combiner) return {};
  if (combiner->UnlockStatus() == Combiner::UnlockState::Unlocking) {
    return {InProgress, "combiner-lab-unlocking-combiner", combiner->UnlockTime()};
  }
  if (combiner->LevelUpStatus() == Combiner::LevelUpState::LevelingUp) {
    return {InProgress, "combiner-lab-levelling-combiner", combiner->LevelUpFinishTime()};
  }
  if (combiner->RankUpStatus() == Combiner::RankUpState::RankingUp) {
    return {InProgress, "combiner-lab-ranking-combiner", combiner->RankUpFinishTime()};
  }
  if (active) return {InProgress, "combiner-lab-active", combiners_.ActivatedUntil()};
  // With nothing running, what counts is when a combiner can next be activated.
  return combiners_.CanBeActivated() ? FindNextReady() : JobProgress();
}

// While each that could be activated would cost more than usual, the first who no longer will.
JobProgress CombinerLabProgress::FindNextReady() const {
  std::optional<DateTime> rechargedAt;
  for (const Combiner* combiner : combiners_.Combiners()) {
    if (!combiner->ReadyToUse()) continue;
    // One that isn't recharging is enough, whatever the others' times are.
    if (!combiner->IsInReactivationTime()) {
      return {ProgressState::Inactive, "combiner-lab-inactive"};
    }
    const DateTime time = combiner->ReactivationTime();
    // Keeps the earliest: value_or lets the first time stand against itself, and of 15:00 and then
    // 14:00 the result is 14:00.
    rechargedAt = std::min(rechargedAt.value_or(time), time);
  }
  return {ProgressState::InProgress, "combiner-recharging", rechargedAt};
}

void CombinerLabProgress::OnReadyClicked() {
  CombinerLabDialog::Show();
}

}  // namespace vorn
