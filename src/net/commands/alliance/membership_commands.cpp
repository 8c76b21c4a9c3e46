/*
 * Sends what members do to one another and to themselves, and changes the local alliance before
 * the server has answered. Those changes are made while the request is built, so whatever the
 * reply handler needs of the former state must be read earlier. SendAtOnce queues and flushes for
 * leaving, kicking and role changes; fetching the members goes through Execute, and claiming a
 * promotion just waits in the queue. A reply can outlast the alliance it concerns, so handlers
 * that touch one hold its handle and test it first. After a refused kick or role change the list
 * is fetched again.
 */
#include "net/commands/alliance/membership_commands.h"

#include <utility>

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "foundation/logging/logger.h"
#include "foundation/random/qv_random.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_effects.h"
#include "model/alliance/alliance_roles.h"
#include "model/context/analytics.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "model/profile/player_name.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

VornServiceResp MadeUpMembers(OnlineState& online, const std::string& allianceId) {
  const GameData& data = online.Data();
  VornServiceResp resp;
  std::vector<model::AllianceMemberTO>& members = resp.getAllianceMembers.Ensure().members;
  const AllianceMember* own = online.User().AllianceMembership();
  // The user is listed only in his own alliance, and ahead of the others. In any other alliance
  // the list has just the thirty invented members.
  if (own && own->alliance->Id() == allianceId) {
    model::AllianceMemberTO& user = members.emplace_back();
    user.clide = own->clide;
    user.name = own->name;
    user.role = GetRoleId(data, own->Role());
    if (const auto* flag = online.User().Info().Flag()) user.flag = *flag;
  }
  QVRandom random;
  // The invented members have the clides "0" to "29", honor from 10 to 39 and the default role,
  // which is what a null role stands for.
  for (int32_t i = 0; i < 30; ++i) {
    model::AllianceMemberTO& member = members.emplace_back();
    member.clide = std::to_string(i);
    member.name = MakeName(random);
    member.flag = RandomPersonalFlag(data, i);
    member.honor = i + 10;
    member.role = GetRoleId(data, nullptr);
  }
  return resp;
}

// The others see it only once the server has it.
VornServiceResult SendAtOnce(OnlineState& online, ReqRepType type, const BuildRequest& build,
                             CommandHandlers handlers) {
  // The request must be in the queue before the flush, or it would be left for the next one.
  const VornServiceResult result = online.Enqueue(type, build, std::move(handlers));
  online.FlushASAP();
  return result;
}

VornServiceResult EnqueueLeave(OnlineState& online, const std::string& successorKing,
                               bool wasKicked) {
  const Alliance* alliance = online.User().GetAlliance();
  // Read before `build` runs, as ApplyLeave ends the membership, and copied because the reply's
  // tracking needs it later. It is empty if the user has no alliance by now; the request is sent
  // even so.
  const std::string allianceId = alliance ? alliance->Id() : "";
  const auto build = [&](VornServiceReq& req) {
    req.leaveAlliance.Ensure().allianceId = allianceId;
    req.leaveAlliance->newKing = successorKing;
    ApplyLeave(online.User());
  };
  const auto onResponse = [&online, allianceId, wasKicked](const VornServiceResp& resp) {
    // After a refusal the leave is merely not tracked; the user isn't put back into the alliance.
    if (WasRefused(resp)) return;
    TrackEvent(online.Context(), wasKicked ? "alliance.kicked" : "alliance.leave",
               {{"alliance_id", allianceId}});
  };
  return SendAtOnce(online, ReqRepType::LeaveAlliance, build,
                    {.onResponse = onResponse, .isUnasked = wasKicked});
}

// What the server would tell the alliance of it.
commands::NotificationTO MadeUpKickNews(OnlineState& online, const AllianceMember& member,
                                        const std::string& comment) {
  commands::NotificationTO news;
  // The time keeps ids apart when the same member is kicked again: clide "7" at 5000 gives
  // "kick-7-5000".
  news.id = "kick-" + member.clide + "-" + std::to_string(online.NowMs());
  news.type = commands::NotificationType::AllianceMembership;
  model::AllianceMembershipRequestTO& kick = news.membership.Ensure();
  kick.status = MembershipStatus::Kicked;
  kick.allianceId = member.alliance->Id();
  kick.allianceName = member.alliance->Name();
  // The `alliancePlayer` fields are about the user, who does the kicking. The clide, name and role
  // further down belong to the member who is thrown out.
  kick.alliancePlayerName = online.User().Name();
  if (const AllianceMember* own = online.User().AllianceMembership()) {
    kick.alliancePlayerRole = GetRoleId(online.Data(), own->Role());
  }
  kick.clide = member.clide;
  kick.playerName = member.name;
  kick.role = GetRoleId(online.Data(), member.Role());
  kick.comment = comment;
  return news;
}

// An empty role is left out.
AnalyticsParameters DescribeRoleChange(const AllianceMember& member,
                                       const config::AllianceRole* oldRole,
                                       const config::AllianceRole* newRole) {
  return {{"target_player_id", member.clide},
          {"target_old_role", oldRole ? oldRole->id : ""},
          {"target_new_role", newRole ? newRole->id : ""}};
}

// After a refusal: who is really there, and in which role.
void ReloadMembers(OnlineState& online) {
  // By the time a refusal arrives the user may have no alliance, and then there is no list to ask
  // for.
  if (Alliance* alliance = online.User().GetAlliance()) {
    GetAllianceMembersCommand::Request(online, *alliance);
  }
}

}  // namespace

VornServiceResult GetAllianceMembersCommand::Request(OnlineState& online, Alliance& alliance) {
  // The handle doesn't keep the alliance alive. If it is gone when the reply comes, the members
  // are dropped; otherwise the lock holds it while the list is filled.
  const auto onResponse = [handle = alliance.Handle()](const VornServiceResp& resp) {
    const auto asked = handle.lock();
    if (asked && resp.getAllianceMembers && !WasRefused(resp)) {
      asked->Members().PopulateFromTO(resp.getAllianceMembers->members);
    }
  };
  return online.Execute(
      ReqRepType::GetAllianceMembers,
      [&](VornServiceReq& req) { req.getAllianceMembers.Ensure().allianceId = alliance.Id(); },
      {.onResponse = onResponse,
       .mockedReply = [&online, id = alliance.Id()] { return MadeUpMembers(online, id); }});
}

FrameRoutine LeaveAllianceCommand::LoadSuccessors(OnlineState& online) {
  const AllianceMember* own = online.User().AllianceMembership();
  // Only a king has to name a successor, so others needn't wait. A list that is already loaded is
  // used as it is, whatever its age.
  if (!own || !own->IsKing() || own->alliance->Members().Loaded()) co_return;
  // Being a local of the coroutine, the lock is held across the wait and let go when the routine
  // ends.
  const std::unique_ptr<CurtainLock> curtain = online.ports.showQuickLoadCurtain();
  const VornServiceResult result = GetAllianceMembersCommand::Request(online, *own->alliance);
  // The result isn't looked at: after a failure the routine ends just the same, and the list may
  // still not be loaded.
  co_await result.Wait();
}

VornServiceResult LeaveAllianceCommand::Enqueue(OnlineState& online,
                                                const std::string& successorKing) {
  return EnqueueLeave(online, successorKing, /*wasKicked=*/false);
}

void LeaveAllianceCommand::EnqueueAfterKick(OnlineState& online) {
  // No successor is named, and the result is dropped, since nobody waits for this.
  EnqueueLeave(online, {}, /*wasKicked=*/true);
}

VornServiceResult KickAllianceMemberCommand::CreateAndEnqueue(OnlineState& online,
                                                              AllianceMember& member,
                                                              const std::string& comment) {
  Logger::DebugCh(LogChannels::Alliance, "Kicking", member.name, comment);
  const auto build = [&](VornServiceReq& req) {
    req.kickMember.Ensure().clide = member.clide;
    req.kickMember->comment = comment;
    // The member leaves the list before the server has agreed. The reply still uses the same
    // object, to put it back or to read its clide, so it must live on outside the list for as long
    // as its alliance does.
    member.alliance->Members().Remove(member);
  };
  const auto onResponse = [&online, &member,
                           alliance = member.alliance->Handle()](const VornServiceResp& resp) {
    // `member` is a bare reference, good only while its alliance exists. This test must therefore
    // come before anything that touches it.
    if (alliance.expired()) return;
    if (WasRefused(resp)) {
      // He is back in the list at once, and the reload then corrects it if the server knows
      // better.
      member.alliance->Members().PutBack(member);
      ReloadMembers(online);
    } else {
      TrackEvent(online.Context(), "alliance.kick", {{"target_player_id", member.clide}});
    }
  };
  // The news is composed now, from the member as he is before `build` removes him, and not when
  // the mocked kick takes place.
  const auto onMocked = [&online, news = MadeUpKickNews(online, member, comment)] {
    online.Context().Notifications().Add(news, NotificationPeriod::Live);
  };
  return SendAtOnce(online, ReqRepType::KickMember, build,
                    {.onResponse = onResponse, .onMocked = onMocked});
}

VornServiceResult ChangeAllianceRoleCommand::CreateAndEnqueue(OnlineState& online,
                                                              AllianceMember& member,
                                                              const config::AllianceRole* newRole) {
  const std::string roleId(GetRoleId(online.Data(), newRole));
  Logger::DebugCh(LogChannels::Alliance, "Changing role of", member.name, member.clide, "to",
                  roleId);
  // The change is described while the member still has his old role; once `build` has called
  // SetRole, that role could no longer be told.
  const auto onResponse = [&online, change = DescribeRoleChange(member, member.Role(), newRole)](
                              const VornServiceResp& resp) {
    // The new role is already set here. The old one isn't restored by hand, but comes with the
    // reloaded list.
    if (WasRefused(resp)) return ReloadMembers(online);
    TrackEvent(online.Context(), "alliance.role.update", change);
  };
  const auto build = [&](VornServiceReq& req) {
    req.changeRole.Ensure().clide = member.clide;
    req.changeRole->newRole = roleId;
    member.SetRole(newRole);
  };
  return SendAtOnce(online, ReqRepType::ChangeRole, build, {.onResponse = onResponse});
}

VornServiceResult AbdicateAllianceRoleCommand::CreateAndEnqueue(OnlineState& online,
                                                                AllianceMember& newKing,
                                                                AllianceMember& oldKing) {
  const auto build = [&](VornServiceReq& req) {
    req.abdicate.Ensure().newKingClide = newKing.clide;
    // Both members change together here, before the reply, so a refusal leaves two roles to be
    // corrected by the reload.
    ApplyAbdication(newKing, oldKing);
  };
  // Only the new king's change is tracked. His old role is passed as null and so becomes an empty
  // string, which leaves it out of the event.
  const auto change = DescribeRoleChange(newKing, nullptr, GetCreatorRole(online.Data()));
  const auto onResponse = [&online, change](const VornServiceResp& resp) {
    if (WasRefused(resp)) return ReloadMembers(online);
    TrackEvent(online.Context(), "alliance.role.update", change);
  };
  return SendAtOnce(online, ReqRepType::Abdicate, build, {.onResponse = onResponse});
}

void ClaimAlliancePromotionCommand::Enqueue(OnlineState& online) {
  const Alliance* alliance = online.User().GetAlliance();
  if (!alliance) return;
  const auto build = [&](VornServiceReq& req) {
    req.claimAlliancePromotion.Ensure();
    ApplyClaimAlliancePromotion(online.User());
  };
  const auto onResponse = [handle = alliance->Handle()](const VornServiceResp& resp) {
    const auto claimedFor = handle.lock();
    // Building the request has already applied the claim, so a refusal marks the promotion as
    // earned again. The handle guards against an alliance that is gone by then.
    if (claimedFor && WasRefused(resp)) claimedFor->info.leaguePromotionEarned = true;
  };
  // This isn't flushed, unlike what goes through SendAtOnce, so it leaves when the queue is next
  // sent.
  online.Enqueue(ReqRepType::ClaimAlliancePromotion, build, {.onResponse = onResponse});
}

}  // namespace vorn
