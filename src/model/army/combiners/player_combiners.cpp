/*
 * Keeps the user's combiner records and builds the list of Combiner objects from them when it is
 * first asked for. Loading only replaces the records and marks the list as stale, so the methods
 * here go through Combiners(), which rebuilds it after a load or a change of faction. The player's
 * steps find a combiner by its identity id, let it change its own state, and raise events only if
 * it accepted the step. Which combiner is active isn't stored: it follows from the end times in
 * the records and the clock at each call.
 */
#include "model/army/combiners/player_combiners.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

// The order of the input is kept, so what comes out is still sorted as the list is.
template <class Match>
std::vector<Combiner*> Filter(const std::vector<Combiner*>& combiners, Match match) {
  std::vector<Combiner*> matching;
  std::ranges::copy_if(combiners, std::back_inserter(matching), match);
  return matching;
}

template <class Match>
Combiner* FindFirst(const std::vector<Combiner*>& combiners, Match match) {
  // Find gives the address of the list's element, which is itself a pointer, hence the second
  // dereference.
  Combiner* const* combiner = Find(combiners, match);
  return combiner ? *combiner : nullptr;
}

bool CanUseCombiner(const config::CombinerIdentity* identity) {
  return identity && !identity->hidden;
}

}  // namespace

// ---- To and from records ----

void PlayerCombiners::Attach() {
  // Goes over combiners_ and not Combiners(), so a newly unlocked troop updates what is listed at
  // that moment and doesn't cause the list to be built.
  onTroopUnlocked_ = Profile().Troops().troopUnlocked.Subscribe([this](const OwnedTroop&) {
    for (Combiner* combiner : combiners_) combiner->UpdateState();
  });
}

void PlayerCombiners::PopulateFromTO(const model::PlayerTO& to) {
  // A player without combiner records gets empty ones, so nothing of an earlier load stays behind.
  ReplaceRecords(to.combinerLevels ? *to.combinerLevels : model::CombinerLevelsTO());
}

void PlayerCombiners::ReplaceRecords(const model::CombinerLevelsTO& to) {
  // The combiners point into combinerLevels_, and assign() ends the life of its elements. The
  // pointers must be cleared first, also in those that have left the list but may still be held
  // elsewhere.
  for (const auto& combiner : made_) combiner->levelTO_ = nullptr;
  combinerLevels_.assign(to.levels.begin(), to.levels.end());
  isListed_ = false;
}

void PlayerCombiners::PopulateToTO(model::PlayerTO& to) const {
  model::CombinerLevelsTO levels;
  levels.levels.assign(combinerLevels_.begin(), combinerLevels_.end());
  // The record as a whole carries the latest end of all its levels: ends of 500 and 900 give 900.
  for (const model::CombinerLevelTO& level : levels.levels) {
    levels.activationEndTime = std::max(levels.activationEndTime, level.activationEndTime);
  }
  to.combinerLevels = std::move(levels);
}

// ---- The list ----

const std::vector<Combiner*>& PlayerCombiners::Combiners() {
  // The player may choose a faction later.
  if (User() && (!isListed_ || listedFaction_ != Profile().Faction().Faction())) {
    // Without a user nothing is built, and the list stays as it was.
    CreateCombinerList();
  }
  // This refers to the member itself, so a later rebuild or sort changes what a caller still
  // holds. Copy it before taking a step that may do either.
  return combiners_;
}

void PlayerCombiners::CreateCombinerList() {
  isListed_ = true;
  // Must be set before an identity is chosen, since ChooseOnlyIdentity() compares with
  // listedFaction_.
  listedFaction_ = Profile().Faction().Faction();
  // Only the list is emptied. made_ keeps the earlier objects, so pointers that were given out
  // stay valid.
  combiners_.clear();
  if (Context().IsFeatureEnabled(ClientFeatureType::MultipleCombiners)) {
    for (const config::CombinerIdentity& identity : Context().Data().combinerIdentities) {
      if (CanUseCombiner(&identity) && SameRecord(identity.faction(), listedFaction_)) {
        AddCombiner(identity);
      }
    }
  } else if (const config::CombinerIdentity* identity = ChooseOnlyIdentity()) {
    AddCombiner(*identity);
  } else {
    Logger::WarnCh(LogChannels::Combiners,
                   "Multiple Combiners is not enabled and we were unable to locate a default "
                   "combiner");
  }
  SortCombiners();
}

void PlayerCombiners::AddCombiner(const config::CombinerIdentity& identity) {
  // Null when the player has no record for this identity. Otherwise it points into the deque,
  // where appending a record leaves the addresses of the others unchanged; a vector would move
  // them.
  model::CombinerLevelTO* levelTO = Find(combinerLevels_, [&](const model::CombinerLevelTO& level) {
    return level.combinerId == identity.id;
  });
  combiners_.push_back(
      made_.emplace_back(std::make_unique<Combiner>(*this, identity, levelTO)).get());
}

const config::CombinerIdentity* PlayerCombiners::ChooseOnlyIdentity() const {
  const GameData& data = Context().Data();
  // The first record wins, whatever its faction, so a combiner that the player already has isn't
  // exchanged for a rival.
  if (!combinerLevels_.empty()) {
    const auto* identity = data.GetCombinerIdentityById(combinerLevels_.front().combinerId);
    if (CanUseCombiner(identity)) return identity;
  }
  const config::CombinerIdentity* identity = data.Globals().defaultCombinerIdentity();
  // The default may be missing or hidden. Then the first visible identity in the config's order
  // takes its place.
  if (!CanUseCombiner(identity)) {
    identity = Find(data.combinerIdentities, [](const config::CombinerIdentity& candidate) {
      return CanUseCombiner(&candidate);
    });
    if (!identity) return nullptr;
    Logger::WarnCh(LogChannels::Combiners,
                   "No default combiner defined in Globals, choosing:", identity->id);
  }
  // A choice from another faction gives way to its rival, but only if that one is visible.
  // Otherwise the choice stands, so the user still gets a combiner.
  const bool isOfUsersFaction = SameRecord(identity->faction(), listedFaction_);
  const config::CombinerIdentity* rival = identity->rivalCombinerIdentity();
  return !isOfUsersFaction && CanUseCombiner(rival) ? rival : identity;
}

void PlayerCombiners::SortCombiners() {
  std::ranges::stable_sort(combiners_, [](const Combiner* a, const Combiner* b) {
    // Unless both are unlocked, only the unlocked one goes first. Two locked ones count as equal,
    // and the stable sort leaves them in their earlier order. An unlocked one of power 300, a
    // locked one and an unlocked one of 500 become 500, 300, locked.
    if (!a->Unlocked() || !b->Unlocked()) return a->Unlocked() && !b->Unlocked();
    const auto power = [](const Combiner* combiner) {
      return combiner->LevelTemplate() ? combiner->LevelTemplate()->offensivePower : 0;
    };
    return power(a) > power(b);
  });
}

std::vector<Combiner*> PlayerCombiners::GetUnlockedCombiners() {
  // Decided by exclusion, so Unlocking and CanCompleteUnlock count as unlocked here.
  return Filter(Combiners(), [](const Combiner* combiner) {
    return combiner->UnlockStatus() != Combiner::UnlockState::Locked &&
           combiner->UnlockStatus() != Combiner::UnlockState::CanBeUnlocked;
  });
}

std::vector<Combiner*> PlayerCombiners::FindCombinersWithTroop(
    const config::TroopUpgradePath* upgradePath) {
  return Filter(Combiners(),
                [=](const Combiner* combiner) { return combiner->UsesThisTroop(upgradePath); });
}

// ---- One of them ----

Combiner* PlayerCombiners::FindCombiner(std::string_view identityId) {
  return FindFirst(Combiners(), [=](const Combiner* combiner) {
    return combiner->IdentityTemplate().id == identityId;
  });
}

Combiner* PlayerCombiners::UnlockingCombiner() {
  return FindFirst(Combiners(), [](const Combiner* combiner) {
    // An unlock whose time is over has the state CanCompleteUnlock and isn't found here;
    // DueCombiner() finds it.
    return combiner->UnlockStatus() == Combiner::UnlockState::Unlocking;
  });
}

Combiner* PlayerCombiners::UpgradingCombiner() {
  return FindFirst(Combiners(), [](const Combiner* combiner) {
    // A raise that is over but not yet finished by the player still counts, unlike in
    // UnlockingCombiner().
    const Combiner::LevelUpState levelUp = combiner->LevelUpStatus();
    const Combiner::RankUpState rankUp = combiner->RankUpStatus();
    return levelUp == Combiner::LevelUpState::LevelingUp ||
           levelUp == Combiner::LevelUpState::ReadyToComplete ||
           rankUp == Combiner::RankUpState::RankingUp ||
           rankUp == Combiner::RankUpState::ReadyToComplete;
  });
}

Combiner* PlayerCombiners::DueCombiner() {
  for (Combiner* combiner : Combiners()) {
    // The state is brought up to date before it is read, so that a step whose time has just run
    // out counts as due. The loop ends at the first one found and leaves those after it as they
    // were.
    combiner->CheckIfReadyToUpdateState();
    if (combiner->UnlockStatus() == Combiner::UnlockState::CanCompleteUnlock ||
        combiner->LevelUpStatus() == Combiner::LevelUpState::ReadyToComplete ||
        combiner->RankUpStatus() == Combiner::RankUpState::ReadyToComplete) {
      return combiner;
    }
  }
  return nullptr;
}

Combiner* PlayerCombiners::FirstCombiner() {
  // The order of preference is one being raised, one ready to use, one that can be unlocked, and
  // then simply the first in the list.
  if (Combiner* upgrading = UpgradingCombiner()) return upgrading;
  const auto isReady = [](const Combiner* combiner) { return combiner->ReadyToUse(); };
  if (Combiner* ready = FindFirst(Combiners(), isReady)) return ready;
  const std::vector<Combiner*> unlockable = Filter(Combiners(), [](const Combiner* combiner) {
    return combiner->UnlockStatus() == Combiner::UnlockState::CanBeUnlocked;
  });
  if (!unlockable.empty()) return unlockable.back();
  // The bare field will do here, because the calls above have already brought the list up to date.
  return combiners_.empty() ? nullptr : combiners_.front();
}

Combiner* PlayerCombiners::CombinerInLab() {
  // Asked first also for its effect: when nothing is due, it has refreshed the state of each
  // listed combiner, and the choices below read those states.
  if (Combiner* due = DueCombiner()) return due;
  Combiner* unlocking = UnlockingCombiner();
  return unlocking ? unlocking : FirstCombiner();
}

Combiner* PlayerCombiners::GetCombiner(const Combiner* combiner, bool next) {
  const std::vector<Combiner*>& combiners = Combiners();
  if (combiners.empty()) return nullptr;
  const auto place = std::ranges::find(combiners, combiner);
  // Null or a combiner that has left the list gives the first one, in either direction. In a list
  // A, B, C the one after C is A, and the one before A is C.
  if (place == combiners.end()) return combiners.front();
  if (next) return place + 1 == combiners.end() ? combiners.front() : place[1];
  return place == combiners.begin() ? combiners.back() : place[-1];
}

// ---- The active one ----

// One that is being raised is taken apart, and so it can't fight. Then it goes on, for that is
// paid.
Combiner* PlayerCombiners::ActiveCombiner() {
  Combiner* active = nullptr;
  // Starting from the present, one comparison both drops what has ended and finds the latest end.
  // At 1000, ends of 900, 1500 and 1200 give the one with 1500. Of equal ends the first in the
  // list wins.
  int64_t until = DateTimeToUnixMs(Context().Now());
  for (Combiner* combiner : Combiners()) {
    const model::CombinerLevelTO* level = combiner->LevelTO();
    if (!level || level->activationEndTime <= until || !combiner->ReadyToUse()) continue;
    active = combiner;
    until = level->activationEndTime;
  }
  return active;
}

const config::CombinerLevelTemplate* PlayerCombiners::ActiveCombinerLevelTemplate() {
  const Combiner* active = ActiveCombiner();
  return active ? active->LevelTemplate() : nullptr;
}

DateTime PlayerCombiners::ActivatedUntil() {
  const Combiner* active = ActiveCombiner();
  // The record can't be null here, since ActiveCombiner() passes over combiners without one.
  return active ? UnixMsToDateTime(active->LevelTO()->activationEndTime) : kMinDateTime;
}

bool PlayerCombiners::CanBeActivated() {
  // A reactivation time that is still running doesn't matter here, for it changes only the price.
  return !Activated() &&
         FindFirst(Combiners(), [](const Combiner* combiner) { return combiner->ReadyToUse(); });
}

void PlayerCombiners::Activate(int64_t endTime, int64_t reactivationTime,
                               std::string_view identityId) {
  Combiner* combiner = FindCombiner(identityId);
  if (!combiner) {
    Logger::WarnCh(LogChannels::Combiners, "Was unable to find combiner to activate ", identityId);
    return;
  }
  if (!combiner->ReadyToUse()) {
    Logger::WarnCh(LogChannels::Combiners, "Tried activating a combiner that was not ready to use ",
                   identityId);
    return;
  }
  // The end times of other combiners are left alone; ActiveCombiner() settles on the latest.
  combiner->levelTO_->activationEndTime = endTime;
  combiner->levelTO_->reactivationCooldownEndTime = reactivationTime;
  activated.Raise();
}

// ---- The player's steps ----

void PlayerCombiners::StartUnlock(std::string_view identityId, int64_t unlockTime) {
  Combiner* combiner = FindCombiner(identityId);
  // Unlike Started(), this raises no backgroundDecombine.
  if (combiner && combiner->StartUnlock(unlockTime)) combinerUpdated.Raise(*combiner);
}

void PlayerCombiners::CompleteUnlock(std::string_view identityId, int64_t unlockTime) {
  Combiner* combiner = FindCombiner(identityId);
  if (!combiner || !combiner->CompleteUnlock(unlockTime)) return;
  // Sorted before anyone is told, so that the UI and the listeners find the combiner in its new
  // place among the unlocked ones.
  SortCombiners();
  Completed(*combiner, PlayerUi::CombinerStep::Unlocked);
}

void PlayerCombiners::StartLevelUp(std::string_view identityId, int64_t startTime) {
  Combiner* combiner = FindCombiner(identityId);
  if (combiner && combiner->StartLevelUp(startTime)) Started(*combiner);
}

void PlayerCombiners::CompleteLevelUp(std::string_view identityId, int64_t finishTime) {
  Combiner* combiner = FindCombiner(identityId);
  if (!combiner || !combiner->CompleteLevelUp(finishTime)) return;
  Completed(*combiner, PlayerUi::CombinerStep::UpgradeLevel);
}

void PlayerCombiners::StartRankUp(std::string_view identityId, int64_t startTime) {
  Combiner* combiner = FindCombiner(identityId);
  if (combiner && combiner->StartRankUp(startTime)) Started(*combiner);
}

void PlayerCombiners::CompleteRankUp(std::string_view identityId) {
  Combiner* combiner = FindCombiner(identityId);
  if (!combiner || !combiner->CompleteRankUp()) return;
  Completed(*combiner, PlayerUi::CombinerStep::RankUp);
}

void PlayerCombiners::Started(Combiner& combiner) {
  combiner.backgroundDecombine.Raise();
  combinerUpdated.Raise(combiner);
}

void PlayerCombiners::Completed(Combiner& combiner, PlayerUi::CombinerStep step) {
  // The UI is told before the events are raised, so listeners run after the step has been handed
  // to it.
  Context().Ui().ShowCombinerStep(combiner, step);
  combiner.backgroundCombine.Raise();
  combinerUpdated.Raise(combiner);
}

void PlayerCombiners::ResetForDebug() {
  // Combiners that are still held elsewhere stay alive, but lose their records. The list is made
  // anew at the next call to Combiners().
  ReplaceRecords({});
}

}  // namespace vorn
