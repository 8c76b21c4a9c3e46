// What an alliance says of itself and has achieved.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/collections/event.h"
#include "foundation/math/color.h"
#include "foundation/time/date_time.h"
#include "records/net/model.h"

namespace vorn {

class GameData;

using AllianceType = model::AllianceTO::AllianceType;

struct AllianceInfo {
  // Records come from many places, and some lack what others have told: the level and the wars only
  // grow, and neither the time of the message nor a verification is taken back.
  void PopulateFromTO(const model::AllianceTO& to);
  void PopulateToTO(model::AllianceTO& to) const;

  int32_t level = 1;  // its fame
  int32_t honor = 0;
  int32_t warsWon = 0;
  int32_t eliteWarsWon = 0;
  int32_t warsFought = 0;
  int32_t memberCount = 0;  // as the server last said

  std::string motto;
  std::string motd;  // the message of the day
  DateTime motdDate = kMinDateTime;
  model::VerificationType verification = model::VerificationType::NotVerified;

  AllianceType type = AllianceType::Closed;
  std::string GetOpenCloseString() const;  // the type in the player's words

  std::string factionId;
  const config::FactionConfig* GetFactionConfig(const GameData& data) const;  // null for none

  int32_t leagueLevel = 0;
  int32_t leagueLevelProgress = 0;  // [stars]
  bool leaguePromotionEarned = false;
  const config::LeagueLevelConfig* GetLeagueLevelConfig(const GameData& data) const;  // or null

  veskel::Box<config::AllianceFlag> flag;
  // For a flag that the user has chosen, which screens show at once.
  void SetFlag(const config::AllianceFlag& newFlag);
  Event<const config::AllianceFlag&> flagUpdated;
};

}  // namespace vorn
