/*
 * Tracks one combiner through unlock, level-ups and rank-ups by comparing the times in its stored
 * record with the current time. The unlock and level-up states are cached and change when an
 * update runs, while the rank-up state is worked out at each call. Without a record the state
 * follows from the player's troops, whose best lines are cached until the troops' version changes.
 * The step methods write the record first and then refresh the cached values that depend on it.
 * They raise no event here; UpdateState and LevelUpViewed do when a cached state has changed.
 */
#include "model/army/combiners/combiner.h"

#include <algorithm>

#include "config/entities/combiners.h"
#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

// A stored 0 means that no time is set, so it becomes an empty value and not the start of 1970.
std::optional<DateTime> ToDateTime(int64_t unixMs) {
  if (unixMs == 0) return {};
  return UnixMsToDateTime(unixMs);
}

}  // namespace

Combiner::Combiner(PlayerCombiners& owner, const config::CombinerIdentity& identity,
                   model::CombinerLevelTO* levelTO)
    : owner_(owner), identity_(identity), levelTO_(levelTO) {
  // This has to come first: without a record, UpdateLevelUpState finds the next level by way of
  // levelTemplate_.
  ResolveLevelTemplate();
  UpdateUnlockState();
  UpdateLevelUpState();
}

const GameData& Combiner::Data() const {
  return owner_.Context().Data();
}

int64_t Combiner::NowMs() const {
  return DateTimeToUnixMs(owner_.Context().Now());
}

// ---- Where it stands ----

Combiner::RankUpState Combiner::RankUpStatus() const {
  if (!levelTO_) return RankUpState::None;
  const config::CombinerStarLevelTemplate* highest = GetMaxStarLevelTemplate(&identity_);
  // The highest rank is tested before the times, so MaxRank wins over whatever finish time the
  // record holds.
  if (!highest || GetStarRating() >= highest->stars) return RankUpState::MaxRank;
  if (levelTO_->willFinishRankUpAtTime <= 0) {
    return CanStartRankUp() ? RankUpState::CouldStartRankUp : RankUpState::None;
  }
  // The finish time itself counts as finished: with an end at 5000, 4999 gives RankingUp and 5000
  // gives ReadyToComplete.
  return NowMs() < levelTO_->willFinishRankUpAtTime ? RankUpState::RankingUp
                                                    : RankUpState::ReadyToComplete;
}

bool Combiner::CanStartRankUp() const {
  // Each line needs more stars than the combiner has now: at rank 3, lines with 4 and 5 stars pass
  // and one with 3 fails. The record is read unchecked, so the caller must have made sure that
  // there is one.
  return std::ranges::all_of(GetCurrentTroops(), [this](const auto* path) {
    return path->troopStars > levelTO_->starRank;
  });
}

bool Combiner::ReadyToUse() const {
  const RankUpState rankUpStatus = RankUpStatus();
  // A step whose time is over still blocks use until the player completes it, or, for a level-up,
  // until it counts as viewed.
  return Unlocked() && levelUpStatus_ != LevelUpState::LevelingUp &&
         levelUpStatus_ != LevelUpState::ReadyToComplete &&
         rankUpStatus != RankUpState::RankingUp && rankUpStatus != RankUpState::ReadyToComplete;
}

void Combiner::UpdateState() {
  const bool unlockChanged = UpdateUnlockState();
  // UpdateLevelUpState stands first in the condition so that it runs even when the unlock state
  // has changed. One event then tells of both changes.
  if (UpdateLevelUpState() || unlockChanged) owner_.combinerUpdated.Raise(*this);
}

void Combiner::CheckIfReadyToUpdateState() {
  // The cached states still say Unlocking or LevelingUp when the time has just run out. That lets
  // a call at the end of a countdown pass this check and refresh them.
  if (unlockStatus_ == UnlockState::Unlocking || levelUpStatus_ == LevelUpState::LevelingUp ||
      RankUpStatus() == RankUpState::RankingUp) {
    UpdateState();
  }
}

void Combiner::LevelUpViewed() {
  if (levelUpStatus_ == LevelUpState::LevelingUp) return;
  // Only the cached state is cleared. The record stays as it is, so a later plain update works the
  // state out from it again.
  if (UpdateLevelUpState(true)) owner_.combinerUpdated.Raise(*this);
}

bool Combiner::UpdateUnlockState() {
  const UnlockState before = unlockStatus_;
  if (levelTO_) {
    // The time is tested before the flag. With an unlock time of 10000, 9999 is Unlocking whatever
    // the flag says; from 10000 on it is CanCompleteUnlock until playerHasUnlocked is set.
    unlockStatus_ = NowMs() < levelTO_->willUnlockAtTime ? UnlockState::Unlocking
                    : levelTO_->playerHasUnlocked        ? UnlockState::Unlocked
                                                         : UnlockState::CanCompleteUnlock;
  } else {
    // Comparing sizes is enough because GetCurrentTroops keeps at most one line for each identity
    // and drops those that aren't required. With three required identities, two lines mean Locked
    // and three mean CanBeUnlocked.
    unlockStatus_ = GetCurrentTroops().size() == identity_.requiredTroopIdentities().size()
                        ? UnlockState::CanBeUnlocked
                        : UnlockState::Locked;
  }
  return unlockStatus_ != before;
}

bool Combiner::UpdateLevelUpState(bool viewed) {
  const LevelUpState before = levelUpStatus_;
  // Having no next level at the present rank goes before everything else, so even a viewed
  // level-up ends in MaxLevel here.
  if (!GetNextLevelTemplate()) {
    levelUpStatus_ = LevelUpState::MaxLevel;
  } else if (viewed || !levelTO_ || levelTO_->willFinishUpgradeAtTime <= 0 ||
             levelTO_->playerHasFinishedUpgrade) {
    levelUpStatus_ = LevelUpState::None;
  } else {
    levelUpStatus_ = NowMs() < levelTO_->willFinishUpgradeAtTime ? LevelUpState::LevelingUp
                                                                 : LevelUpState::ReadyToComplete;
  }
  return levelUpStatus_ != before;
}

std::optional<DateTime> Combiner::UnlockTime() const {
  return ToDateTime(levelTO_ ? levelTO_->willUnlockAtTime : 0);
}

std::optional<DateTime> Combiner::LevelUpFinishTime() const {
  return ToDateTime(levelTO_ ? levelTO_->willFinishUpgradeAtTime : 0);
}

std::optional<DateTime> Combiner::RankUpFinishTime() const {
  return ToDateTime(levelTO_ ? levelTO_->willFinishRankUpAtTime : 0);
}

// ---- Level and stars ----

void Combiner::ResolveLevelTemplate() {
  // Has to run again whenever the record's level or rank changes, as LevelTemplate() hands out
  // this stored pointer. The lowest level steps in when there is no record or the lookup finds
  // nothing.
  levelTemplate_ =
      levelTO_ ? GetLevelTemplateUpTo(Data(), identity_, levelTO_->starRank, levelTO_->level)
               : nullptr;
  if (!levelTemplate_) levelTemplate_ = GetLowestLevelTemplate(Data(), identity_);
}

const config::CombinerLevelTemplate* Combiner::GetNextLevelTemplate() const {
  // The config may lack his own level just now, and then shows him at another.
  if (levelTO_) {
    // The level is widened before 1 is added, so that the sum can't overflow the field's own type.
    return GetLevelTemplate(Data(), identity_, levelTO_->starRank, int64_t{levelTO_->level} + 1);
  }
  return levelTemplate_ ? GetLevelTemplate(Data(), identity_, levelTemplate_->stars,
                                           int64_t{levelTemplate_->level} + 1)
                        : nullptr;
}

const config::CombinerLevelTemplate* Combiner::GetLevelTemplateAtNextRank() const {
  // Only the rank goes up by one while the level stays the limit: rank 3 with level 12 asks for
  // rank 4 and level 12.
  const config::CombinerLevelTemplate* level =
      levelTO_ ? GetLevelTemplateUpTo(Data(), identity_, int64_t{levelTO_->starRank} + 1,
                                      levelTO_->level)
               : nullptr;
  return level ? level : GetLowestLevelTemplate(Data(), identity_);
}

const config::CombinerStarLevelTemplate* Combiner::StarTemplate() const {
  return GetStarLevelTemplate(levelTemplate_);
}

const config::CombinerStarLevelTemplate* Combiner::GetNextStarLevelTemplate() const {
  return GetStarLevelTemplate(&identity_, int64_t{GetStarRating()} + 1);
}

int32_t Combiner::GetStarRating() const {
  // Without a record this is the lowest rank, the same one that StartUnlock writes into a new
  // record.
  return levelTO_ ? levelTO_->starRank : MinimumStarRating();
}

int32_t Combiner::MinimumStarRating() const {
  const config::CombinerStarLevelTemplate* lowest = GetMinStarLevelTemplate(&identity_);
  // The 2 serves when the config has no star levels for this identity.
  return lowest ? lowest->stars : 2;
}

config::ResourceType Combiner::SparkCurrency() const {
  // Starts at the lowest level of the present rank and climbs to the first one with a cost. If
  // level 1 is free and level 2 isn't, the first cost of level 2 gives the type.
  const config::CombinerStarLevelTemplate* rank = StarTemplate();
  const config::CombinerLevelTemplate* level =
      rank ? GetLowestLevelTemplate(Data(), identity_, *rank)
           : GetLowestLevelTemplate(Data(), identity_);
  // The first level may cost nothing.
  while (level && level->costs.empty()) {
    // Past the last level this gives null, which ends the loop and makes the result NA.
    level = GetLevelTemplate(Data(), identity_, level->stars, int64_t{level->level} + 1);
  }
  return level ? level->costs.front().type : config::ResourceType::NA;
}

// ---- The troops that form it ----

const std::vector<const config::TroopUpgradePath*>& Combiner::GetCurrentTroops() const {
  const PlayerTroops& troops = owner_.Profile().Troops();
  // The version is empty at first, so the first call builds the list. The reference returned is to
  // this cache, and a call after a change of troops alters what its holder sees.
  if (troopsVersion_ == troops.Version()) return currentPaths_;
  troopsVersion_ = troops.Version();
  currentPaths_.clear();
  const config::FactionConfig* faction = owner_.Profile().Faction().Faction();
  if (!faction) return currentPaths_;
  for (const config::TroopTemplate* troop : troops.GetTroopsUnlocked(faction->id)) {
    const config::TroopUpgradePath* path = troop->troopUpgradePath();
    // Lines below the combiner's lowest rank don't count, so they can't help to unlock it either.
    if (!path || path->troopStars < MinimumStarRating() || !UsesTroop(path->troopIdentity())) {
      continue;
    }
    // Keeps one line for each identity: of lines with 3 and 5 stars the one with 5 stays, and
    // among equals the first one found.
    const auto place = std::ranges::find_if(currentPaths_, [&](const auto* current) {
      return SameRecord(current->troopIdentity(), path->troopIdentity());
    });
    if (place == currentPaths_.end()) {
      currentPaths_.push_back(path);
    } else if ((*place)->troopStars < path->troopStars) {
      *place = path;
    }
  }
  return currentPaths_;
}

bool Combiner::UsesTroop(const config::TroopIdentityTemplate* identity) const {
  return identity && Find(identity_.requiredTroopIdentities(),
                          [&](const auto* required) { return SameRecord(required, identity); });
}

bool Combiner::UsesThisTroop(const config::TroopUpgradePath* path) const {
  // True only for the line that counts at present. A weaker line of the same identity gives false,
  // although UsesTroop accepts its identity.
  return path && SameRecord(GetCurrentTroopUpgradePath(path->troopIdentity()), path);
}

const config::TroopUpgradePath* Combiner::GetCurrentTroopUpgradePath(
    const config::TroopIdentityTemplate* identity) const {
  const auto* const* path = Find(GetCurrentTroops(), [&](const auto* current) {
    return SameRecord(current->troopIdentity(), identity);
  });
  return path ? *path : nullptr;
}

int32_t Combiner::GetNumTroopsUnlocked(int32_t stars) const {
  // As each identity has one line in the list, this counts identities: lines with 3, 4 and 5 stars
  // give 2 for `stars` 4.
  return static_cast<int32_t>(std::ranges::count_if(
      GetCurrentTroops(), [=](const auto* path) { return path->troopStars >= stars; }));
}

// ---- Activation ----

DateTime Combiner::ReactivationTime() const {
  // Without a record this is the start of 1970, which has long passed, so IsInReactivationTime is
  // then false.
  return UnixMsToDateTime(levelTO_ ? levelTO_->reactivationCooldownEndTime : 0);
}

bool Combiner::IsInReactivationTime() const {
  return owner_.Context().Now() < ReactivationTime() &&
         owner_.Context().IsFeatureEnabled(ClientFeatureType::CombinersReactivateCooldownPrice);
}

// ---- The player's steps ----

bool Combiner::StartUnlock(int64_t unlockTime) {
  // CanBeUnlocked arises only without a record, so this check also keeps a second record from
  // being added.
  if (unlockStatus_ != UnlockState::CanBeUnlocked) {
    WarnOfWrongState();
    return false;
  }
  // The owner holds the record and this pointer is kept for later steps, so the element must stay
  // at its address when the container grows.
  levelTO_ = &owner_.combinerLevels_.emplace_back();
  levelTO_->combinerId = identity_.id;
  levelTO_->willUnlockAtTime = unlockTime;
  levelTO_->starRank = MinimumStarRating();
  UpdateUnlockState();
  return true;
}

bool Combiner::CompleteUnlock(int64_t unlockTime) {
  // Unlocking is accepted too, as an unlock may be finished ahead of its time. Both states arise
  // only with a record, which makes the writes below valid.
  if (unlockStatus_ != UnlockState::Unlocking && unlockStatus_ != UnlockState::CanCompleteUnlock) {
    WarnOfWrongState();
    return false;
  }
  // Without the new time an early finish would remain Unlocking, since UpdateUnlockState looks at
  // the time before the flag. An unlock due at 9000 and finished at 5000 thus counts as unlocked
  // from 5000 on.
  levelTO_->willUnlockAtTime = unlockTime;
  levelTO_->playerHasUnlocked = true;
  UpdateUnlockState();
  return true;
}

void Combiner::WarnOfWrongState() const {
  Logger::WarnCh(LogChannels::Troops,
                 "Just tried to unlock combiner " + identity_.id +
                     " in the wrong state:" + std::string(Name(unlockStatus_)));
}

bool Combiner::StartLevelUp(int64_t startTime) {
  const config::CombinerLevelTemplate* next = GetNextLevelTemplate();
  if (!levelTO_ || !next) return false;
  // The seconds are widened before they are multiplied: a start at 1000 with 90 seconds ends at
  // 91000.
  levelTO_->willFinishUpgradeAtTime = startTime + int64_t{next->upgradeSecs} * 1000;
  // The flag is still set from the last level-up, and would make UpdateLevelUpState report None
  // while this one runs.
  levelTO_->playerHasFinishedUpgrade = false;
  UpdateLevelUpState();
  return true;
}

bool Combiner::CompleteLevelUp(int64_t finishTime) {
  // Whether the time is over isn't asked, so that a level-up can be finished early.
  const bool isRunning =
      levelTO_ && levelTO_->willFinishUpgradeAtTime > 0 && !levelTO_->playerHasFinishedUpgrade;
  if (!isRunning || !GetNextLevelTemplate()) return false;
  ++levelTO_->level;
  // The time is kept, not cleared, so that LevelUpFinishTime can tell when the last level-up
  // ended. The flag is what marks it as done.
  levelTO_->willFinishUpgradeAtTime = finishTime;
  levelTO_->playerHasFinishedUpgrade = true;
  ResolveLevelTemplate();
  UpdateLevelUpState();
  return true;
}

bool Combiner::StartRankUp(int64_t startTime) {
  const config::CombinerStarLevelTemplate* next = GetNextStarLevelTemplate();
  if (!levelTO_ || !next) return false;
  // No update follows because RankUpStatus reads this time afresh at each call.
  levelTO_->willFinishRankUpAtTime = startTime + int64_t{next->rankUpTimeSeconds} * 1000;
  return true;
}

bool Combiner::CompleteRankUp() {
  if (!levelTO_ || levelTO_->willFinishRankUpAtTime <= 0) return false;
  // Zero marks that no rank-up is running, so RankUpFinishTime is empty afterwards.
  levelTO_->willFinishRankUpAtTime = 0;
  ++levelTO_->starRank;
  ResolveLevelTemplate();
  // The new rank can have levels beyond the present one, so a MaxLevel from the old rank may no
  // longer hold.
  UpdateLevelUpState();
  return true;
}

std::string_view Name(Combiner::UnlockState state) {
  switch (state) {
    case Combiner::UnlockState::Locked:
      return "Locked";
    case Combiner::UnlockState::CanBeUnlocked:
      return "CanBeUnlocked";
    case Combiner::UnlockState::Unlocking:
      return "Unlocking";
    case Combiner::UnlockState::CanCompleteUnlock:
      return "CanCompleteUnlock";
    case Combiner::UnlockState::Unlocked:
      return "Unlocked";
  }
  // Reached only by a value outside the enum.
  return {};
}

}  // namespace vorn
