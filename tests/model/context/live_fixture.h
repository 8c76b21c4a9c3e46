// Live configs for tests, written as text.
#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "model/context/model_context.h"
#include "records/config/live.h"
#include "records/support/text_records.h"

namespace vorn {

// Gives the context this live config, which stays alive as a replaced one does.
inline const liveconfig::LiveConfig& SetLive(ModelContext& context, std::string_view text) {
  static std::deque<liveconfig::LiveConfig> all;
  context.SetLive(all.emplace_back(FromText<liveconfig::LiveConfig>(text)));
  return context.Live();
}

// A points event that always runs.
inline std::string EndlessEvent(const std::string& more = "") {
  return R"(pointsEvents { id: "endless" liveStatus: LiveStatus_Live
      eventEndTime: 9000000000000 visibleEndTime: 9000000000000 )" +
         more + "}";
}

// One in which alliances raid a base. A player begins with 2 tokens and can have 4.
inline std::string EndlessRaid() {
  return EndlessEvent(R"(
      allianceRaidBases { id: "fort" reward { amount: 500 } }
      allianceRaidConfig { maximumRaidTokens: 4 seededRaidTokens: 2
                           raidTokenRechargeTimeSeconds: 600 })");
}

}  // namespace vorn
