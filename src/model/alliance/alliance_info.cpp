#include "model/alliance/alliance_info.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/text/color_text.h"
#include "foundation/text/lang.h"
#include "model/contests/leagues.h"

namespace vorn {

void AllianceInfo::PopulateFromTO(const model::AllianceTO& to) {
  level = std::max(level, to.level);
  warsWon = std::max(warsWon, to.warsWon);
  eliteWarsWon = std::max(eliteWarsWon, to.eliteWarsWon);
  warsFought = std::max(warsFought, warsWon);
  if (to.motdTimestamp > 0) motdDate = UnixMsToDateTime(to.motdTimestamp);
  if (to.verification != model::VerificationType::NotVerified) verification = to.verification;

  type = to.type;
  honor = to.honor;
  flag = to.flag;
  leagueLevel = to.league;
  leagueLevelProgress = to.leagueProgress;
  leaguePromotionEarned = to.leaguePromotionEarned;
  motto = to.moto;
  motd = to.motd;
  memberCount = to.membersCount;
  factionId = to.faction;
}

void AllianceInfo::PopulateToTO(model::AllianceTO& to) const {
  to.type = type;
  to.level = level;
  to.warsWon = warsWon;
  to.eliteWarsWon = eliteWarsWon;
  to.honor = honor;
  to.flag = flag;
  to.league = leagueLevel;
  to.leagueProgress = leagueLevelProgress;
  to.leaguePromotionEarned = leaguePromotionEarned;
  to.moto = motto;
  to.motd = motd;
  if (motdDate != kMinDateTime) to.motdTimestamp = DateTimeToUnixMs(motdDate);
  to.verification = verification;
  to.faction = factionId;
  to.membersCount = memberCount;
}

std::string AllianceInfo::GetOpenCloseString() const {
  switch (type) {
    case AllianceType::Open:
      return Lang::Tran("alliance-setting-open", "Open");
    case AllianceType::ByRequest:
      return Lang::Tran("alliance-setting-byrequest", "By Request");
    default:
      return Lang::Tran("alliance-setting-closed", "Closed");
  }
}

const config::FactionConfig* AllianceInfo::GetFactionConfig(const GameData& data) const {
  return data.GetFactionConfigById(factionId);
}

const config::LeagueLevelConfig* AllianceInfo::GetLeagueLevelConfig(const GameData& data) const {
  return FindLeagueLevel(data, leagueLevel);
}

void AllianceInfo::SetFlag(const config::AllianceFlag& newFlag) {
  flag = newFlag;
  flagUpdated.Raise(*flag);
}

}  // namespace vorn
