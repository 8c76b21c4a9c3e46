// The counts behind the badges of the screens, and when the player last looked at each. The server
// keeps them, so they survive a new install. A "rooster" is such a badge; the roster is the list of
// his troops.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "model/profile/player_component.h"

namespace vorn {

// The names are what is stored. Those with "Time" are in Unix seconds.
enum class RoosterType : uint8_t {
  LogViewTime,
  TroopsAvailableCount,
  TitansAvailableCount,
  TitanDefendersCount,
  TitanTroopsCount,
  TroopsViewTime,
  TitansViewTime,
  InventoryViewTime,
  TournamentToldTime,
  LeagueToldTime,
  EventToldTime,
  EliteDayToldTime,
  MembershipToldTime,
  WarToldTime,
  MessageToldTime,
  DefenceShownTime,
  AlertToldTime,
};

class UserRoosterData : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void PopulateFromTO(const model::PlayerTO& to) override;

  // 0 and the start of 1970 for what was never set.
  int32_t GetRoosterValue(RoosterType rooster) const;
  DateTime GetRoosterValueAsTime(RoosterType rooster) const;

  void SetRoosterCount(RoosterType rooster, int32_t count, bool andSave = true);
  void SetRoosterToCurrentTime(RoosterType rooster, bool andSave = true);
  void SetCountAndCurrentTime(RoosterType countType, int32_t count, RoosterType timeType);

  // Whether the player has looked at the troops of that upgrade path.
  bool HasTroopBeenViewed(std::string_view upgradePathId) const;
  void SetTroopViewed(std::string_view upgradePathId, bool andSave = true);

  // All of them go to the server together.
  void SaveRoosters();

 private:
  const model::RoosterDataTO* Find(std::string_view key) const;
  bool Store(std::string_view key, int32_t value);

  // The counts are in the profile's own record; this has their places there.
  std::map<std::string, size_t, std::less<>> places_;
};

}  // namespace vorn
