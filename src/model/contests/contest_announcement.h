// News of a contest that is due to be shown now; see ModelEvents::contestAnnounced.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class ContestStageBase;

struct ContestAnnouncement {
  enum class Kind : uint8_t {
    StageEntered,  // by the contest's main dialog
    WarStarted,    // likewise, where `dialog` is none or no announcement of a war
    TournamentResult,
    LeagueResult,
    EliteInvitation,
    EliteDayBegun,
    EliteDayWon,
    EliteDayLost,
  };

  Kind kind;
  ContestStageBase& stage;  // whose news it is; the contest may have moved on since
  const config::MavelAsset* dialog = nullptr;  // null only for the first two kinds
};

}  // namespace vorn
