// What players say to and of one another.
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "gateway/game/contests/tournaments.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"

namespace vorn {
namespace {

using Scope = model::ChatTO::Scope;

bool IsContest(const gateway::Society& society, const std::string& id) {
  return Find(society.tournamentRooms, [&](const auto& room) { return room.id == id; }) ||
         Find(society.alliances,
              [&](const auto& alliance) { return alliance.league && alliance.league->id == id; });
}

// A whisper goes to its partner, a tournament's line to its room, a faction's to the faction and
// any other to the alliance. He hears it himself too, and so has it back after a login.
void KeepLine(ServedPlayer& player, const commands::ReqSendChat& request) {
  const bool isWhisper = request.scope == Scope::Whisper;
  const auto partner = isWhisper ? player.FindOther(request.targetClide) : std::nullopt;
  const model::PlayerTO& self = player.Store();
  if (IsForLords(request.scope) && !HearsLords(player)) return;  // he has just lost his rank
  gateway::News news;
  if (isWhisper) {
    if (!partner && request.targetClide != player.Clide()) return;
    news.clides = {request.targetClide, player.Clide()};
  } else if (request.scope == Scope::PersonalTournament) {
    news.clides = ListTournamentRoom(player);
    if (news.clides.empty()) return;  // it has just ended
  } else if (request.scope == Scope::Global || request.scope == Scope::Lumarch ||
             request.scope == Scope::Vorthane) {
    news.factionId = self.profile->faction;
  } else if (self.alliance) {
    news.allianceId = self.alliance->id;
  } else {
    return;  // he has just been kicked
  }
  model::ChatTO line{.message = request.message,
                     .scope = request.scope,
                     .senderClide = player.Clide(),
                     .senderName = self.profile->name,
                     .timestamp = player.nowMs,
                     .flag = self.profile->flag,
                     .actions = request.actions};
  if (IsContest(player.society, request.contestId)) line.contestId = request.contestId;
  if (isWhisper) line.targetClide = request.targetClide;
  if (partner) line.targetName = partner->profile->name;
  PlanReply(player, line);
  news.notification =
      commands::NotificationTO{.type = commands::NotificationType::Chat, .chat = std::move(line)};
  Tell(player, std::move(news));
}

commands::RespGetChat ShowHistory(ServedPlayer& player, const commands::ReqGetChat& page) {
  return {.chatNotifications = ListChat(player, page)};
}

// For the operator, who is the player himself.
void LogReport(ServedPlayer& player, const commands::ReqReportOffence& report) {
  Logger::LogCh(kGameLog, player.Clide(), "reports", Name(report.reason), "of",
                report.clide.empty() ? report.allianceId : report.clide);
}

}  // namespace

void AddChatOperations(Operations& operations) {
  using Req = VornServiceReq;
  operations.Audit(ReqRepType::SendChat, &Req::sendChat, KeepLine);
  operations.Answer(ReqRepType::GetChat, &Req::getChat, &VornServiceResp::getChat, ShowHistory);
  operations.Audit(ReqRepType::ReportOffence, &Req::reportOffence, LogReport);
}

}  // namespace vorn
