/*
 * Keeps small named integers in the profile's own roosterData list, with places_ as an index from
 * each known key to its position there. PopulateFromTO rebuilds both; afterwards reads go through
 * Find and writes through Store, which only appends or overwrites, so the positions stay right as
 * long as nothing else removes or reorders entries. Changing a value and sending it are separate
 * steps: the setters call SaveRoosters unless told not to, and it acts only for the session user.
 */
#include "model/profile/user_rooster_data.h"

#include <charconv>
#include <iterator>
#include <utility>

#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/player_profile.h"

namespace vorn {
namespace {

// In the order of RoosterType, because Name indexes by the enum's value. The position is also the
// number found in old profiles, so a new name belongs at the end of both.
constexpr std::string_view kNames[] = {
    "LogViewTime",        "TroopsAvailableCount", "TitansAvailableCount", "TitanDefendersCount",
    "TitanTroopsCount",   "TroopsViewTime",       "TitansViewTime",       "InventoryViewTime",
    "TournamentToldTime", "LeagueToldTime",       "EventToldTime",        "EliteDayToldTime",
    "MembershipToldTime", "WarToldTime",          "MessageToldTime",      "DefenceShownTime",
    "AlertToldTime",
};

std::string_view Name(RoosterType rooster) {
  return kNames[static_cast<size_t>(rooster)];
}

constexpr std::string_view kTroopViewed = "vt_";

std::string TroopKey(std::string_view upgradePathId) {
  return std::string(kTroopViewed).append(upgradePathId);
}

// Empty for an id that is none. Old profiles have numbers in place of names.
std::string_view KeyOf(std::string_view id) {
  // The result points into the argument here, so it lasts only as long as the id does.
  if (id.starts_with(kTroopViewed)) return id;
  size_t number = 0;
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
  // The whole id must be a number in range: "3" gives TitanDefendersCount, while "3x" and "17" go
  // on to the comparison by name and end up empty.
  if (error == std::errc() && end == id.data() + id.size() && number < std::size(kNames)) {
    return kNames[number];
  }
  for (std::string_view name : kNames) {
    if (id == name) return name;
  }
  return {};
}

}  // namespace

void UserRoosterData::PopulateFromTO(const model::PlayerTO& to) {
  // List and index are cleared together, since old positions would point at the wrong entries of
  // the new list.
  Profile().profileExtra.roosterData.clear();
  places_.clear();
  for (const model::RoosterDataTO& rooster : to.profileExtra->roosterData) {
    const std::string_view key = KeyOf(rooster.roosterId);
    if (key.empty()) {
      Logger::ErrorCh(LogChannels::UI, 35,
                      "Error trying to parse rooster " + rooster.roosterId + ": no such counter");
      // Kept in the list but without a place in places_, so Find doesn't see it and Store doesn't
      // change it.
      Profile().profileExtra.roosterData.push_back(rooster);  // a newer version's
    } else {
      // An old number and its name share one key, so "3" and "TitanDefendersCount" become one
      // entry with the later value.
      Store(key, rooster.roosterValue);
    }
  }
}

int32_t UserRoosterData::GetRoosterValue(RoosterType rooster) const {
  const model::RoosterDataTO* found = Find(Name(rooster));
  return found ? found->roosterValue : 0;
}

DateTime UserRoosterData::GetRoosterValueAsTime(RoosterType rooster) const {
  return UnixSecondsToDateTime(GetRoosterValue(rooster));
}

void UserRoosterData::SetRoosterCount(RoosterType rooster, int32_t count, bool andSave) {
  // Store comes first in the condition, so the count is written even without andSave. An unchanged
  // count sends nothing.
  if (Store(Name(rooster), count) && andSave) SaveRoosters();
}

void UserRoosterData::SetRoosterToCurrentTime(RoosterType rooster, bool andSave) {
  Store(Name(rooster), DateTimeToUnixSecs(Context().Now()));
  if (andSave) SaveRoosters();
}

void UserRoosterData::SetCountAndCurrentTime(RoosterType countType, int32_t count,
                                             RoosterType timeType) {
  // Stored without saving, because the time setter below saves whether or not its value changed;
  // both go out in one call.
  SetRoosterCount(countType, count, /*andSave=*/false);
  SetRoosterToCurrentTime(timeType);
}

bool UserRoosterData::HasTroopBeenViewed(std::string_view upgradePathId) const {
  const model::RoosterDataTO* found = Find(TroopKey(upgradePathId));
  return found && found->roosterValue > 0;
}

void UserRoosterData::SetTroopViewed(std::string_view upgradePathId, bool andSave) {
  if (Store(TroopKey(upgradePathId), 1) && andSave) SaveRoosters();
}

void UserRoosterData::SaveRoosters() {
  if (Profile().IsSessionUser()) Context().Actions().UpdateRoosters(*User());
}

const model::RoosterDataTO* UserRoosterData::Find(std::string_view key) const {
  const auto place = places_.find(key);
  // Points into the vector, so it may dangle once Store appends another entry.
  return place == places_.end() ? nullptr : &Profile().profileExtra.roosterData[place->second];
}

// Gives whether that changed anything.
bool UserRoosterData::Store(std::string_view key, int32_t value) {
  std::vector<model::RoosterDataTO>& roosters = Profile().profileExtra.roosterData;
  // The size before the push is the new entry's position: with three entries a new key gets 3. For
  // a known key emplace changes nothing and gives the old place.
  const auto [place, isNew] = places_.emplace(key, roosters.size());
  if (isNew) {
    roosters.push_back({std::string(key), value});
    return true;
  }
  // Writes the value and compares the former one with it: 5 over 5 gives false. A new key counts
  // as a change even with value 0.
  return std::exchange(roosters[place->second].roosterValue, value) != value;
}

}  // namespace vorn
