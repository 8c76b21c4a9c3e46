#include "gateway/game/request_limits.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "foundation/text/utf8.h"
#include "net/client/sending_pace.h"
#include "records/config/action.h"
#include "records/net/envelope.h"
#include "records/record_values.h"

namespace vorn {
namespace {

// [UTF-16 units] of a text that has no limit of its own, such as an id.
constexpr size_t kMaxText = 1000;

// 0: whatever length, as for a dialog's input.
void Cut(std::string& text, size_t maxUnits) {
  if (maxUnits > 0) text.resize(BeginningOf(text, maxUnits).size());
}

// A line can offer a battle to watch. Any other action would be run by whoever taps it.
void KeepSharedBattle(const config::Globals& globals,
                      std::vector<veskel::Box<config::BaseAction>>& actions) {
  std::erase_if(actions, [](const auto& action) {
    return !veskel::As<config::ShowReplayAction>(action.get());
  });
  if (actions.empty()) return;
  actions.resize(1);
  auto& battle = static_cast<config::ShowReplayAction&>(*actions.front());
  battle.recordScreen = false;
  Cut(battle.opponentName, globals.maxChatMessageLength);
}

// As the dialogs do in which a player writes them.
void LimitWords(const config::Globals& globals, commands::VornServiceReq& request) {
  if (auto& line = request.sendChat) {
    Cut(line->message, globals.maxChatMessageLength);
    KeepSharedBattle(globals, line->actions);
  }
  if (auto& gift = request.giftChest) Cut(gift->message, globals.maxChatMessageLength);
  if (auto& alliance = request.createAlliance) Cut(alliance->name, globals.maxAllianceName);
  if (auto& settings = request.updateAllianceSettings) {
    Cut(settings->moto, globals.maxAllianceComment);
    Cut(settings->motd, globals.maxAllianceComment);
  }
  if (auto& application = request.requestMembership) {
    Cut(application->comment, globals.maxRequestMembershipCommentLength);
  }
  if (auto& answer = request.approveMembership) {
    Cut(answer->comment, globals.maxApproveMembershipCommentLength);
  }
  if (auto& kick = request.kickMember) Cut(kick->comment, globals.maxKickMemberCommentLength);
}

// What is left of a raid's base is kept for the whole alliance. A building without a word of it
// stays as it was.
void LimitRaidBase(commands::VornServiceReq& request) {
  constexpr size_t kMaxTroops = 1000;
  if (!request.saveRaid) return;
  std::erase_if(request.saveRaid->buildingHealth,
                [](const auto& building) { return !std::isfinite(building.health); });
  auto& troops = request.saveRaid->outpostTroopHealth;
  if (troops.size() > kMaxTroops) troops.resize(kMaxTroops);
}

// What a client tells of has happened: a mine that was emptied tomorrow would stand still for a
// day. Only what lies deeper may be ahead, as the end of a battle's power core is, and a renewed
// charge, which begins when the running one ends.
void LimitTimes(commands::VornServiceReq& request, int64_t latest) {
  constexpr int kDepth = 3;  // that of the troops whom a battle's result sends to rest
  auto charge = std::move(request.chargeBuilding);
  veskel::VisitInt64s(request, kDepth,
                      [=](const veskel::Field&, int64_t& time) { time = std::min(time, latest); });
  request.chargeBuilding = std::move(charge);
}

// A receipt, or a battle's log, which ends with the check of the battle.
bool IsForServerOnly(const veskel::Field& field) {
  return field.Is(veskel::Field::Secret) || field.name == "debugInfo";
}

}  // namespace

void LimitRequests(const GameData& data, int64_t nowMs, commands::BatchReq& batch) {
  constexpr int64_t kUsualDifference = 60'000;  // of a client's clock
  constexpr size_t kMaxRequests = SendingPace::kMaxBatchSize;
  if (batch.requests.size() > kMaxRequests) batch.requests.resize(kMaxRequests);
  for (commands::VornServiceReq& request : batch.requests) {
    LimitWords(data.Globals(), request);
    LimitRaidBase(request);
    LimitTimes(request, nowMs + kUsualDifference);
  }
  veskel::VisitTexts(batch, [](const veskel::Field& field, std::string& text) {
    if (!IsForServerOnly(field)) Cut(text, kMaxText);
  });
  veskel::MakeFinite(batch);
}

}  // namespace vorn
