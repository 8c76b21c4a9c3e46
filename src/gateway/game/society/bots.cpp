/*
 * Lets the gateway's own players respond to what a real player does. Nobody acts at once: a
 * function picks who responds, builds the request that a client would send, and puts it among the
 * society's plans with a delay, to be carried out later. IsBot decides who counts as the gateway's
 * own, and keeps them from answering one another without end. Answers that may be provoked
 * repeatedly go through PlanOneAnswer, which looks for one already planned.
 */
#include "gateway/game/society/bots.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "foundation/collections/lists.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/plans.h"
#include "model/alliance/alliance_roles.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using commands::ReqRepType;
using commands::VornServiceReq;
using namespace std::chrono_literals;

bool IsBot(const ServedPlayer& player, const std::string& clide) {
  return player.Service().FindOwnPlayer(clide);
}
bool IsBot(const ServedPlayer& player) {
  return IsBot(player, player.Clide());
}

// Empty without any.
std::string ChooseText(ServedPlayer& player, const std::vector<gateway::Saying>& sayings) {
  const gateway::Saying* saying = player.MakeRandom().PickOne(sayings);
  return saying ? TextFor(player, *saying) : std::string();
}

// Whom it is for.
std::string_view RecipientOf(const VornServiceReq& answer) {
  if (answer.sendChat) return answer.sendChat->targetClide;
  if (answer.giftChest) return answer.giftChest->recipientClide;
  if (answer.approveMembership) return answer.approveMembership->clide;
  // Other requests have no recipient here, so PlanOneAnswer tells them apart by sender and type
  // alone.
  return {};
}

// Whoever speaks, gives or asks again before he has his answer gets one for all.
void PlanOneAnswer(ServedPlayer& player, const std::string& clide, std::chrono::seconds delay,
                   VornServiceReq answer) {
  // The content isn't compared, and a second answer is dropped. If a player gives two chests to
  // the same recipient 10 s apart, one comes back, planned 30 s after the first.
  const bool isToCome = Find(player.society.plans, [&](const gateway::Plan& plan) {
    return plan.clide == clide && plan.request->type == answer.type &&
           RecipientOf(*plan.request) == RecipientOf(answer);
  });
  if (!isToCome) PlanRequest(player, clide, delay, std::move(answer));
}

// To what the alliance builds; nothing once all is complete.
void PlanDonation(ServedPlayer& player, const gateway::AllianceRecord& alliance,
                  const std::string& giver) {
  // Takes the first in the order of the game data that isn't completed. One that the alliance has
  // no status for counts as open: with A completed and B not yet begun, it is B.
  const auto* project = Find(player.Data().allianceProjects, [&](const auto& each) {
    return std::ranges::none_of(alliance.projects, [&](const auto& status) {
      return status.completed && status.projectTemplateId == each.id;
    });
  });
  if (!project) return;
  VornServiceReq request{.type = ReqRepType::ContributeToAllianceProject};
  request.contributeToAllianceProject.Ensure() = {.projectTemplateId = project->id,
                                                  .amount = DonationChunkAmount(project)};
  PlanRequest(player, giver, 30s, std::move(request));
}

}  // namespace

const std::string& TextFor(const ServedPlayer& player, const gateway::Saying& saying) {
  return player.language == "de" ? saying.de : saying.en;
}

void TranslateAllianceWords(ServedPlayer& player) {
  for (gateway::AllianceRecord& alliance : player.society.alliances) {
    for (std::string* text : {&alliance.info->moto, &alliance.info->motd}) {
      // Looked up in both languages, because an earlier run for another player may have left
      // either in the shared record. A text that somebody has changed matches neither and stays.
      const auto* saying = Find(player.Service().Own().allianceWords,
                                [&](auto& each) { return each.en == *text || each.de == *text; });
      if (saying) *text = TextFor(player, *saying);
    }
  }
}

void PlanApplications(ServedPlayer& founder, const gateway::AllianceRecord& alliance) {
  if (IsBot(founder)) return;
  for (std::chrono::seconds delay = 20s;
       const model::PlayerTO& bot : founder.Service().OwnPlayers()) {
    const std::string& clide = bot.profile->clide;
    if (bot.profile->faction != alliance.info->faction) continue;
    if (FindMembership(founder.society, clide)) continue;
    VornServiceReq request{.type = ReqRepType::RequestMembership};
    request.requestMembership.Ensure() = {
        .allianceId = alliance.info->id,
        .comment = ChooseText(founder, founder.Service().Own().applications)};
    PlanRequest(founder, clide, delay, std::move(request));
    // The exchange returns the old delay: 20 s for the first applicant, which lets the loop go on,
    // and 60 s for the second, which ends it. Those skipped above use up no turn.
    if (std::exchange(delay, 60s) == 60s) return;
  }
}

void PlanAnswer(ServedPlayer& applicant, const gateway::AllianceRecord& alliance) {
  if (IsBot(applicant)) return;
  // Only a member who is the gateway's own and whose role may approve will do. Without one nothing
  // is planned, and the application waits for somebody else.
  const auto* officer = Find(alliance.members, [&](const model::AllianceMemberTO& member) {
    const config::AllianceRole* role = GetRole(applicant.Data(), member.role);
    return IsBot(applicant, member.clide) && role && role->approveJoiner;
  });
  if (!officer) return;
  VornServiceReq request{.type = ReqRepType::ApproveMembership};
  request.approveMembership.Ensure() = {.approved = true, .clide = applicant.Clide()};
  PlanOneAnswer(applicant, officer->clide, 5s, std::move(request));
}

void PlanToJoin(ServedPlayer& player, const gateway::AllianceRecord& alliance,
                const std::string& approvedClide) {
  // The test is of the one who was approved, not of the player being served.
  if (!IsBot(player, approvedClide)) return;
  VornServiceReq request{.type = ReqRepType::ClaimMembership};
  request.claimMembership.Ensure().allianceId = alliance.info->id;
  // Planned for 1 s from now, well before the donation at 30 s, which is meant to come from a
  // member.
  PlanRequest(player, approvedClide, 1s, std::move(request));
  PlanDonation(player, alliance, approvedClide);
}

void PlanThanks(ServedPlayer& giver, const commands::ReqGiftChest& gift) {
  // Without the first test a chest given in thanks could be thanked for in turn.
  if (IsBot(giver) || !IsBot(giver, gift.recipientClide)) return;
  VornServiceReq request{.type = ReqRepType::GiftChest, .giftChest = gift};
  request.giftChest->recipientClide = giver.Clide();
  request.giftChest->message = ChooseText(giver, giver.Service().Own().thanks);
  PlanOneAnswer(giver, gift.recipientClide, 30s, std::move(request));
}

void PlanReply(ServedPlayer& speaker, const model::ChatTO& line) {
  if (IsBot(speaker)) return;
  std::vector<std::string> listeners;
  if (line.scope == model::ChatTO::Scope::Whisper) {
    listeners = {line.targetClide};
  } else if (line.scope == model::ChatTO::Scope::Alliance) {
    const Membership own = FindMembership(speaker);
    for (const auto& member : own.alliance->members) listeners.push_back(member.clide);
  }
  // A line of any other scope has left the list empty, so it gets no reply.
  std::erase_if(listeners, [&](const std::string& clide) { return !IsBot(speaker, clide); });
  if (listeners.empty()) return;
  VornServiceReq request{.type = ReqRepType::SendChat};
  commands::ReqSendChat& reply = request.sendChat.Ensure();
  reply.message = ChooseText(speaker, speaker.Service().Own().replies);
  reply.scope = line.scope;
  // A whisper is answered to the speaker himself. A line to the alliance has no target, and
  // neither has its reply.
  if (!line.targetClide.empty()) reply.targetClide = speaker.Clide();
  // The list isn't empty here, so there is one to pick. PlanOneAnswer checks only the one picked:
  // two quick lines in the alliance may get replies from two members.
  PlanOneAnswer(speaker, *speaker.MakeRandom().PickOne(listeners), 4s, std::move(request));
}

}  // namespace vorn
