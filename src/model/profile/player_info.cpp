/*
 * Keeps a player's level, flag, switches and some fields copied from and to the profile record.
 * Levels rise in a loop: gained experience leads to CheckLevel(), which queues LevelUp() for a
 * time outside battle, and that asks the actions for the next level. SetPlayerLevel() takes the
 * new level and checks again. `levelUpIsQueued_` stays set from the queueing until
 * SetPlayerLevel(), so that one gain can't queue the same level twice.
 */
#include "model/profile/player_info.h"

#include <algorithm>
#include <array>
#include <vector>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/player_profile.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

using config::ResourceType;

constexpr std::string_view kVersionSwitch = "client-version-";

// Whether the switch names a version of the client, such as "client-version-2-14".
bool IsVersionSwitch(std::string_view switchId) {
  if (!switchId.starts_with(kVersionSwitch)) return false;
  const std::string_view version = switchId.substr(kVersionSwitch.size());
  const size_t dash = version.find('-');
  const auto isNumber = [](std::string_view text) {
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
  };
  // Both parts must be all digits and not empty: "client-version-2-" fails, and so does
  // "client-version-2-14-3", whose second part is "14-3".
  return dash != version.npos && isNumber(version.substr(0, dash)) &&
         isNumber(version.substr(dash + 1));
}

// "2.14.3" as "client-version-2-14", "7" as "client-version-7-7".
std::string VersionSwitch(std::string_view version) {
  const size_t dot = version.find('.');
  const std::string_view major = version.substr(0, dot);
  std::string_view minor = dot == version.npos ? major : version.substr(dot + 1);
  // Cuts off the patch number: "14.3" becomes "14". Without another dot `find` gives npos and the
  // text stays whole.
  minor = minor.substr(0, minor.find('.'));
  return std::string(kVersionSwitch).append(major).append("-").append(minor);
}

}  // namespace

void PlayerInfo::Attach() {
  resourcesChanged_ =
      Profile().resources.changed.Subscribe([this](ResourceType type, int32_t, int32_t change) {
        // Only a gain can make a level affordable, so spending experience needs no check.
        if (type == ResourceType::PlayerXp && change > 0) CheckLevel();
      });
}

void PlayerInfo::PopulateFromTO(const model::PlayerTO& to) {
  const model::ProfileTO& profile = *to.profile;
  flag_ = profile.flag;
  leagueLevel = profile.league;
  previousOnlineTime = profile.previousOnlineTime;
  iapBanned = profile.iapBanned;
  nextAllowedAllianceWarStartTime = profile.nextAllowedAllianceWarStartTime;
  lastAllianceRaidEventParticipated = profile.lastAllianceRaidEventParticipated;

  // A stored level below 1 counts as 1.
  level_ = std::max(profile.level, 1);
  const auto& levels = Context().Data().playerLevels;
  const auto record =
      std::find_if(levels.begin(), levels.end(),
                   [this](const config::PlayerLevel& level) { return level.level == level_; });
  // If the config has no record for the level, one found by an earlier load stays in use, and the
  // error is logged only when there is none at all.
  if (record != levels.end()) {
    currentLevel_ = &*record;
  } else if (!currentLevel_) {
    Logger::Error(
        33, "Unable to find PlayerLevel for level '" + std::to_string(level_) + "' in the config.");
  }
}

// A level-up changes the stock, which has its caps only once the home base is there.
void PlayerInfo::FinishedPopulatingFromTO() {
  CheckLevel();
}

void PlayerInfo::PopulateToTO(model::PlayerTO& to) const {
  model::ProfileTO& profile = *to.profile;
  profile.flag = flag_;
  profile.league = leagueLevel;
  profile.previousOnlineTime = previousOnlineTime;
  profile.iapBanned = iapBanned;
  profile.nextAllowedAllianceWarStartTime = nextAllowedAllianceWarStartTime;
  profile.lastAllianceRaidEventParticipated = lastAllianceRaidEventParticipated;
  profile.level = level_;
}

const config::PlayerLevel* PlayerInfo::NextLevel() const {
  // Null while no level record was found, and also after the last level.
  return GetNextPlayerLevel(Context().Data(), currentLevel_);
}

bool PlayerInfo::CanLevelUp(const config::PlayerLevel& current,
                            const config::PlayerLevel& next) const {
  // The new level must be above the one held: at level 5, another 5 is refused and 6 passes.
  if (current.level >= 1 && next.level > std::max(level_, 0)) return true;
  Logger::Warn(current.level < 1 ? "Current player level is null or less that 1"
                                 : "New player level is null, less that 1, or less than equal to "
                                   "our current level",
               "- Cancelling UpdatePlayerLevelCommand.");
  return false;
}

void PlayerInfo::SetPlayerLevel(const config::PlayerLevel& newLevel) {
  // Compares addresses, so setting the record already held raises no event and leaves a queued
  // level-up alone.
  if (&newLevel == currentLevel_) return;
  // Must be cleared before the CheckLevel() below, which would otherwise return at once.
  levelUpIsQueued_ = false;
  currentLevel_ = &newLevel;
  level_ = newLevel.level;
  // Record and number are both updated by now, so handlers see the new level whichever they read.
  levelChanged.Raise();
  CheckLevel();  // the experience may cover the following level too
}

float PlayerInfo::GetXpAsProportionOfNextLevel() const {
  const config::PlayerLevel* next = NextLevel();
  // At the last level the proportion is 0. A next level that costs nothing gives 1, which also
  // avoids a division by zero. The result isn't capped: 150 of 100 is 1.5.
  if (!next) return 0;
  if (next->xpRequired <= 0) return 1;
  return static_cast<float>(Profile().resources.Get(ResourceType::PlayerXp)) /
         static_cast<float>(next->xpRequired);
}

PlayerInfo::XpProgress PlayerInfo::GetCurrentAndNextXP(bool cumulative) const {
  XpProgress progress;
  if (cumulative) {
    for (const config::PlayerLevel& level : Context().Data().playerLevels) {
      if (level.level <= level_) progress.current += level.xpRequired;
    }
  }
  if (const config::PlayerLevel* next = NextLevel()) {
    // Must come before the stock is added below. Say levels 1 to 3 require 0, 100 and 200, and the
    // player is at level 2 with 50. Cumulative: current starts at 100, next is 300, and current
    // ends at 150. Otherwise it is 50 of 200.
    progress.next = next->xpRequired + progress.current;
  }
  progress.current += Profile().resources.Get(ResourceType::PlayerXp);
  return progress;
}

// Only the user gains levels here, one at a time and never during a battle.
void PlayerInfo::CheckLevel() {
  if (!Profile().IsSessionUser() || levelUpIsQueued_) return;
  const config::PlayerLevel* next = NextLevel();
  if (!next || !Profile().resources.CanAfford(ResourceType::PlayerXp, next->xpRequired)) return;
  levelUpIsQueued_ = true;
  // The queued call holds a bare `this`, so the component must still exist when it runs.
  User()->QueueNonBattle([this] { LevelUp(); });
}

void PlayerInfo::LevelUp() {
  // Looked up again because the level may have changed while the call waited. If SetPlayerLevel()
  // ran meanwhile and queued nothing new, the cleared flag stops it here. A next level exists only
  // if `currentLevel_` isn't null, so that can be dereferenced.
  const config::PlayerLevel* next = NextLevel();
  if (levelUpIsQueued_ && next) {
    Context().Actions().UpdatePlayerLevel(*User(), *currentLevel_, *next);
  }
}

void PlayerInfo::SetPersonalFlag(const config::PersonalFlag& flag) {
  flag_ = flag;
  flagUpdated.Raise(flag);
}

bool PlayerInfo::HasSwitch(std::string_view switchId) const {
  const std::vector<std::string>& switches = Profile().profileExtra.switches;
  return std::find(switches.begin(), switches.end(), switchId) != switches.end();
}

bool PlayerInfo::SetSwitch(std::string_view switchId, bool value, bool sendToServer) {
  if (value && switchId == "tutorialfinished") {
    TrackFBEvent(Context(), "fb_mobile_tutorial_completion");
  }
  // Keeps each switch from being added twice, and makes sure that the erase below finds its
  // element, since erasing at end() is undefined.
  if (HasSwitch(switchId) == value) return false;
  std::vector<std::string>& switches = Profile().profileExtra.switches;
  if (value) {
    switches.emplace_back(switchId);
  } else {
    switches.erase(std::find(switches.begin(), switches.end(), switchId));
  }
  switchesChanged.Raise();
  // Other players' profiles have no User(), so their switches change only locally.
  if (sendToServer && User()) User()->SendSwitches();
  return true;
}

void PlayerInfo::SetVersionSwitch() {
  const std::string current = VersionSwitch(Context().device.appVersion);
  bool changed = false;
  // Loops over a copy, because SetSwitch() erases from the list itself and would invalidate the
  // iterators.
  for (const std::string& switchId : std::vector(Profile().profileExtra.switches)) {
    if (switchId != current && IsVersionSwitch(switchId)) {
      changed |= SetSwitch(switchId, false, /*sendToServer=*/false);
    }
  }
  // After an update from 2.13 to 2.14, "client-version-2-13" has gone by now and
  // "client-version-2-14" is added. Both changes are held back from the server and sent together
  // below.
  changed |= SetSwitch(current, true, /*sendToServer=*/false);
  if (changed && User()) User()->SendSwitches();
}

int32_t PlayerInfo::TutorialGroup() const {
  const int32_t forced = Context().features.Features_OverrideTutorialGroup;
  // An override of 0 or less leaves the player's stored group in force.
  return forced >= 1 ? forced : Profile().profileExtra.tutorialGroup;
}

const config::PlayerLevel* GetNextPlayerLevel(const GameData& data,
                                              const config::PlayerLevel* current) {
  if (!current) return nullptr;
  for (const config::PlayerLevel& level : data.playerLevels) {
    // Searches by number, not by position: with levels 1, 2 and 4 nothing follows 2. The wider
    // type keeps the + 1 from overflowing at the largest int32.
    if (level.level == int64_t{current->level} + 1) return &level;
  }
  return nullptr;
}

}  // namespace vorn
