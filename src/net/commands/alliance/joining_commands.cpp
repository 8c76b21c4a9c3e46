/*
 * Turns each step on the way into an alliance into a request to the server. Searching, asking for
 * recommendations and applying go through Execute and give the caller a result; cancelling,
 * answering and claiming are put in the queue, and the latter two flush it as well. An application
 * reaches the profile only once the reply accepts it, while cancelling and claiming change the
 * user as soon as the request is built. The texts for a refusal are shared by the check made
 * beforehand and the one made on the reply.
 */
#include "net/commands/alliance/joining_commands.h"

#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_effects.h"
#include "model/context/player_actions.h"
#include "net/client/refusal.h"
#include "net/commands/chat/chat_commands.h"
#include "net/online_state.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

using JoinStatus = commands::RespRequestMembership::RequestMembershipStatus;

// A reply without this part counts as Unknown, which GetRefusalText words as a general refusal.
JoinStatus GetJoinStatus(const VornServiceResp& resp) {
  return resp.requestMembership ? resp.requestMembership->status : JoinStatus::Unknown;
}

std::string SayFull(const std::string& allianceName) {
  return Lang::Tran(
      "alliance-join-full", {{"alliance", allianceName}},
      "There was a problem requesting to join this kingdom. Kingdom is at max capacity");
}

std::string SayRefused(const std::string& allianceName) {
  return Lang::Tran("alliance-join-fail", {{"alliance", allianceName}},
                    "There was a problem requesting to join this kingdom");
}

// Thirty alliances, honor falling and level rising with the place: the first has 100'000 honor and
// level 0, the fourth 100'000 / 4 = 25'000 and level 3. The number is added to the search term, so
// each name still matches what was typed.
VornServiceResp MadeUpSearchResults(const std::string& searchTerm) {
  VornServiceResp resp;
  for (int32_t i = 0; i < 30; ++i) {
    model::AllianceTO& alliance =
        resp.findAlliance.Ensure().allianceSearch.emplace_back().alliance.Ensure();
    alliance.id = std::to_string(i);
    alliance.name = searchTerm + alliance.id;
    alliance.honor = 100'000 / (i + 1);
    alliance.level = i;
  }
  return resp;
}

// Approve and Decline both end here and differ in `approved` and the message, which is empty for
// an approval. Nothing changes on this device when the answer is sent.
void AnswerApplication(OnlineState& online, const std::string& clide, bool approved,
                       const std::string& message) {
  online.Enqueue(ReqRepType::ApproveMembership, [&](VornServiceReq& req) {
    commands::ReqApproveMembership& answer = req.approveMembership.Ensure();
    answer.clide = clide;
    answer.approved = approved;
    answer.comment = message;
  });
  online.FlushASAP();  // he is waiting
}

}  // namespace

VornServiceResult SearchAllianceCommand::Request(OnlineState& online, const std::string& searchTerm,
                                                 const config::FactionConfig* faction) {
  const auto build = [&](VornServiceReq& req) {
    req.findAlliance.Ensure().searchTerm = searchTerm;
    if (faction) req.findAlliance->factionId = faction->id;
  };
  // The term is copied for the made-up reply, which may be wanted after the caller's string is
  // gone.
  return online.Execute(ReqRepType::FindAlliance, build,
                        {.mockedReply = [searchTerm] { return MadeUpSearchResults(searchTerm); }});
}

VornServiceResult GetAllianceRecommendationsCommand::Request(OnlineState& online) {
  // The made-up reply is wholly empty, so whoever reads the result must cope with the
  // recommendations being absent.
  return online.Execute(ReqRepType::GetAllianceRecommendations,
                        [](VornServiceReq& req) { req.getAllianceRecommendations.Ensure(); },
                        {.mockedReply = [] { return VornServiceResp(); }});
}

VornServiceResult RequestJoinAllianceCommand::Request(OnlineState& online, const Alliance& alliance,
                                                      const std::string& message) {
  const auto build = [&](VornServiceReq& req) {
    req.requestMembership.Ensure().allianceId = alliance.Id();
    req.requestMembership->comment = message;
  };
  // Id and name are copied, since the alliance may no longer exist when the reply comes.
  const auto onResponse = [&online, id = alliance.Id(),
                           name = alliance.Name()](const VornServiceResp& resp) {
    // Nothing was changed in advance, so a refusal leaves nothing to undo here.
    if (WasAccepted(resp)) ApplyMembershipRequested(online.User(), id, name);
  };
  return online.Execute(ReqRepType::RequestMembership, build,
                        {.onResponse = onResponse, .curtain = true});
}

// Both are needed: a reply that lacks the membership part isn't an acceptance, even if nothing in
// it speaks of a refusal.
bool RequestJoinAllianceCommand::WasAccepted(const VornServiceResp& resp) {
  return resp.requestMembership && !WasRefused(resp);
}

std::string RequestJoinAllianceCommand::GetRefusalText(const VornServiceResp& resp,
                                                       const std::string& allianceName) {
  return GetJoinStatus(resp) == JoinStatus::Full ? SayFull(allianceName) : SayRefused(allianceName);
}

std::string RequestJoinAllianceCommand::ForeseeRefusal(const Alliance& alliance) {
  // This comes before the count, so a closed alliance gets the general text even when it is full
  // as well.
  if (alliance.info.type == AllianceType::Closed) return SayRefused(alliance.Name());
  // Reaching the maximum is enough: with room for 50, an alliance of 50 is full and one of 49 is
  // not.
  const bool isFull = alliance.GetMemberCount() >= alliance.Members().GetMaxMemberCount();
  return isFull ? SayFull(alliance.Name()) : std::string();
}

void CancelAllianceJoinCommand::Enqueue(OnlineState& online, const std::string& allianceId) {
  // The application is withdrawn here without waiting for the reply, and no handler looks at a
  // refusal. The queue isn't flushed either, so the request waits until it is next sent.
  online.Enqueue(ReqRepType::CancelMembership, [&](VornServiceReq& req) {
    req.cancelMembership.Ensure().allianceId = allianceId;
    ApplyMembershipWithdrawn(online.User(), allianceId);
  });
}

void ApproveMembershipCommand::Approve(OnlineState& online, const std::string& clide) {
  AnswerApplication(online, clide, /*approved=*/true, {});
}

void ApproveMembershipCommand::Decline(OnlineState& online, const std::string& clide,
                                       const std::string& message) {
  AnswerApplication(online, clide, /*approved=*/false, message);
}

void ClaimMembershipCommand::CreateAndEnqueue(OnlineState& online, const std::string& allianceId) {
  // The claim is noted on the user at once, but the membership itself is applied only from the
  // reply, which brings the alliance.
  const auto build = [&](VornServiceReq& req) {
    req.claimMembership.Ensure().allianceId = allianceId;
    PlayerActions().ClaimMembership(online.User(), allianceId);
  };
  const auto onResponse = [&online](const VornServiceResp& resp) {
    // All three must hold before the reply is used, as the next line reads the claim and its
    // alliance.
    if (WasRefused(resp) || !resp.claimMembership || !resp.claimMembership->alliance) return;
    ApplyClaimedMembership(online.User(), *resp.claimMembership);
    // Its news tells only what is said from now on.
    constexpr int32_t kLines = 100;  // about as many as a login brings
    GetChatCommand::Request(online, {.count = kLines, .scope = ChatScope::Alliance});
  };
  online.Enqueue(ReqRepType::ClaimMembership, build, {.onResponse = onResponse});
  online.FlushASAP();
}

}  // namespace vorn
