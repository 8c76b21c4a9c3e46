// The live config comes round: when its last event is over all of them begin anew, and so do the
// offers after the last of these, each under another id. So there is always something on, however
// long the server has been running. An event that has begun ends as it would have, whatever the
// operator writes meanwhile.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "records/config/live.h"
#include "records/gateway/game.h"

namespace vorn {

// What clients are served at that time [Unix ms]. It brings the course up to there; one without any
// rounds begins at `first`. The game config of that version has the prizes of what begins now.
liveconfig::LiveConfig AdvanceLive(gateway::LiveCourse& course,
                                   const liveconfig::LiveConfig& written,
                                   const std::string& gameConfig, int64_t first, int64_t now);

// The same in every round: "ember-hunt" for "ember-hunt@2".
std::string_view NameOfEvent(std::string_view eventId);

}  // namespace vorn
