// Joining alliances, rising in them and leaving them. Players act at the same time and hear of one
// another late, so a refusal is an ordinary answer here: nothing of this fails a batch.
#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/game/contests/contests.h"
#include "gateway/game/contests/leagues.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_members.h"
#include "model/alliance/alliance_roles.h"

namespace vorn {
namespace {

using gateway::AllianceRecord;
using model::AllianceMembershipRequestTO;

// Null for somebody who is in no alliance, so callers may ask without testing the membership
// first.
const config::AllianceRole* RoleOf(const ServedPlayer& player, const Membership& membership) {
  return membership ? GetRole(player.Data(), membership.member->role) : nullptr;
}

// That of `clide`, if he is in the player's alliance and of a rank that the player may change.
Membership FindSubordinate(ServedPlayer& player, const std::string& clide) {
  // An empty membership stands for every refusal: either of the two is in no alliance, they are in
  // different ones, it is the player himself, or the rank is out of his reach. Callers only test
  // whether they got one.
  const Membership own = FindMembership(player);
  const Membership other = FindMembership(player.society, clide);
  const bool isBelow = own && other && own.alliance == other.alliance && clide != player.Clide() &&
                       Contains(GetChangableRolesBy(RoleOf(player, own)), RoleOf(player, other));
  return isBelow ? other : Membership();
}

// ---- Who hears of it ----

// The alliance hears of it, and so does the one who is concerned, unless he has just left it.
std::string TellOfMember(ServedPlayer& player, const AllianceRecord& alliance,
                         AllianceMembershipRequestTO change) {
  // Fills in what all news of members have in common, so callers give only the person, the status
  // and the roles.
  change.timestamp = player.nowMs;
  change.allianceId = alliance.info->id;
  change.allianceName = alliance.info->name;
  change.allianceFlag = alliance.info->flag;
  // The acting player is named only where he isn't the subject himself: a kick says who did it, a
  // departure doesn't.
  if (change.clide != player.Clide()) {
    const model::ProfileTO& self = *player.Store().profile;
    change.alliancePlayerName = self.name;
    change.alliancePlayerRole = self.allianceRole;
  }
  // Without a role the client would take his from him.
  if (change.role.empty()) change.role = GetRoleId(player.Data(), nullptr);
  gateway::News news{
      .notification =
          commands::NotificationTO{.type = commands::NotificationType::AllianceMembership,
                                   .membership = change},
      .allianceId = change.allianceId};
  // An applicant or somebody kicked may not be reached through the alliance, so he is addressed by
  // his own id as well.
  if (change.status != MembershipStatus::Left) news.clides = {change.clide};
  // The returned string is what ApplyToJoin keeps as the id of an application.
  return Tell(player, std::move(news));
}

// Reads the name, role and flag from the member's entry, so it has to be called while he is still
// in the list. That is why those who leave or are kicked are announced before RemoveMember.
void TellOfMember(ServedPlayer& player, const Membership& about, MembershipStatus status,
                  const std::string& comment = {}, const std::string& previousRole = {}) {
  TellOfMember(player, *about.alliance,
               {.clide = about.member->clide,
                .playerName = about.member->name,
                .status = status,
                .comment = comment,
                .role = about.member->role,
                .previousRole = previousRole,
                .playerFlag = about.member->flag});
}

// The application is a copy, so the status set here reaches the news but not the alliance's list.
// A caller that wants the stored one changed does so itself, as ApproveApplication does.
std::string TellOfApplication(ServedPlayer& player, const AllianceRecord& alliance,
                              AllianceMembershipRequestTO application, MembershipStatus status,
                              const std::string& comment = {}) {
  application.status = status;
  application.comment = comment;
  return TellOfMember(player, alliance, std::move(application));
}

// ---- Leaving and leading ----

void ChangeRoleOf(ServedPlayer& player, const Membership& of, std::string_view role) {
  // The entry gets its new role before the news is built from it, and the old one is kept aside,
  // so the news can show both.
  const std::string previous = std::exchange(of.member->role, std::string(role));
  TellOfMember(player, of, MembershipStatus::RoleChanged, /*comment=*/{}, previous);
}

// An alliance whose leader goes is led by his successor, or by the longest of the highest rank. One
// without members ends.
void RemoveMember(ServedPlayer& player, const Membership& leaver,
                  const std::string& successor = {}) {
  player.Store();
  // All that needs the leaver's entry, this and the test for the leader's role, comes before the
  // erase. After it the pointer shows the next member or the end of the list.
  LeaveWar(player, leaver.member->clide);
  AllianceRecord& alliance = *leaver.alliance;
  const config::AllianceRole* leader = GetCreatorRole(player.Data());
  const bool needsLeader = leader && leaver.member->role == leader->id;
  // The distance from the start of the array gives his index: an entry at data() + 2 is erased as
  // begin() + 2.
  alliance.members.erase(alliance.members.begin() + (leaver.member - alliance.members.data()));
  TellOfWarAfterLeave(player, alliance);
  if (alliance.members.empty()) {
    // Applicants must not wait for an alliance that no longer exists. The loop relies on
    // EndApplication to take the application out of the list, and so the id is copied before the
    // call.
    while (!alliance.applications.empty()) {
      const std::string applicant = alliance.applications.back().clide;
      EndApplication(player, alliance, applicant, MembershipStatus::Declined);
    }
    auto& all = player.society.alliances;
    // This is the last use of the alliance: the reference is no longer valid for it afterwards,
    // and pointers to alliances behind it in the list are shifted too.
    all.erase(all.begin() + (&alliance - all.data()));
  } else if (needsLeader) {
    // Pairs compare their first part first, so the named successor at (true, 0) beats anybody at
    // (false, 3). If no member is the successor, the number of roles that one may change decides.
    const auto rank = [&](const model::AllianceMemberTO& member) {
      const auto* role = GetRole(player.Data(), member.role);
      return std::pair(member.clide == successor, GetChangableRolesBy(role).size());
    };
    // Of equals, max_element returns the first in the list. It finds somebody in any case, since
    // the empty alliance was dealt with above.
    auto next = std::ranges::max_element(alliance.members, {}, rank);
    ChangeRoleOf(player, {&alliance, &*next}, leader->id);
  }
}

// ---- Joining one: he applies, somebody approves, and then he takes it up ----

using JoinStatus = commands::RespRequestMembership::RequestMembershipStatus;

// The first obstacle decides the answer, so a full alliance of the other faction is reported as
// HostileSide and not as Full. The null test has to stay on top, as the others read the alliance.
JoinStatus CheckApplication(ServedPlayer& player, const AllianceRecord* alliance) {
  if (!alliance) return JoinStatus::Empty;
  if (alliance->info->faction != player.Store().profile->faction) return JoinStatus::HostileSide;
  if (IsFull(player.Data(), *alliance)) return JoinStatus::Full;
  const bool isClosed = alliance->info->type == model::AllianceTO::AllianceType::Closed;
  // Being in an alliance already counts as out of date, just as a closed alliance does.
  return isClosed || FindMembership(player) ? JoinStatus::OutOfDate : JoinStatus::Ok;
}

// Changes the stored application, which is what JoinAlliance looks for later. Approval makes
// nobody a member yet: the application stays in the list until he claims his place.
void ApproveApplication(ServedPlayer& player, AllianceRecord& alliance,
                        AllianceMembershipRequestTO& application) {
  application.status = MembershipStatus::Approved;
  TellOfApplication(player, alliance, application, MembershipStatus::Approved);
  PlanToJoin(player, alliance, application.clide);
}

commands::RespRequestMembership ApplyToJoin(ServedPlayer& player,
                                            const commands::ReqRequestMembership& request) {
  AllianceRecord* alliance = FindAlliance(player.society, request.allianceId);
  const JoinStatus status = CheckApplication(player, alliance);
  if (status != JoinStatus::Ok) return {status};

  const model::ProfileTO& self = *player.Store().profile;
  // A new application replaces his earlier one, so he has one at most in each alliance. This has
  // to come before emplace_back, since erasing could move the new entry away from its reference.
  std::erase_if(alliance->applications, [&](const auto& by) { return by.clide == self.clide; });
  AllianceMembershipRequestTO& application = alliance->applications.emplace_back();
  application = {.timestamp = player.nowMs,
                 .clide = self.clide,
                 .playerName = self.name,
                 .status = MembershipStatus::Requested,
                 .comment = request.comment,
                 .allianceId = alliance->info->id,
                 .allianceName = alliance->info->name,
                 .playerFlag = self.flag,
                 .castleLevel = player.User().CastleLevel()};
  // An open alliance approves at once, without anybody's answer, but he still has to claim the
  // membership.
  if (alliance->info->type == model::AllianceTO::AllianceType::Open) {
    ApproveApplication(player, *alliance, application);
  } else {
    application.id = TellOfApplication(player, *alliance, application, MembershipStatus::Requested,
                                       request.comment);
    PlanAnswer(player, *alliance);
  }
  // Ok means that the application was accepted for handling, be it approved or still waiting.
  return {JoinStatus::Ok};
}

void WithdrawApplication(ServedPlayer& player, const commands::ReqCancelMembership& request) {
  AllianceRecord* alliance = FindAlliance(player.society, request.allianceId);
  // An alliance that has ended in the meantime leaves nothing to withdraw.
  if (alliance) EndApplication(player, *alliance, player.Clide(), MembershipStatus::Cancelled);
}

commands::RespApproveMembership AnswerApplication(ServedPlayer& player,
                                                  const commands::ReqApproveMembership& answer) {
  using Status = commands::RespApproveMembership::ApproveMembershipStatus;
  const Membership own = FindMembership(player);
  // Only his own alliance is searched, and only if his role may approve, so a request can't reach
  // the applications of another one.
  AllianceMembershipRequestTO* application =
      HasRight(player.Data(), own, &config::AllianceRole::approveJoiner)
          ? FindApplication(*own.alliance, answer.clide)
          : nullptr;
  // Two officers may answer the same application. The second finds it approved or gone and gets
  // OutOfDate.
  if (!application || application->status != MembershipStatus::Requested) {
    return {Status::OutOfDate};
  }
  // An approval that finds the alliance full falls through and is treated as a refusal below.
  if (answer.approved && !IsFull(player.Data(), *own.alliance)) {
    ApproveApplication(player, *own.alliance, *application);
    return {Status::Ok};
  }
  // The pointer leads into the list that is changed next, so the news is made from a copy.
  const AllianceMembershipRequestTO declined = *application;
  std::erase_if(own.alliance->applications,
                [&](const auto& by) { return by.clide == answer.clide; });
  // Approved but full gives RejectedAsFull to the applicant and Full to the officer. A plain
  // refusal gives Declined and Ok.
  TellOfApplication(player, *own.alliance, declined,
                    answer.approved ? MembershipStatus::RejectedAsFull : MembershipStatus::Declined,
                    answer.comment);
  return {answer.approved ? Status::Full : Status::Ok};
}

// It may come twice, since the client does so whenever it hears of the approval.
commands::RespClaimMembership JoinAlliance(ServedPlayer& player,
                                           const commands::ReqClaimMembership& request) {
  using Status = commands::RespClaimMembership::ClaimMembershipStatus;
  AllianceRecord* alliance = FindAlliance(player.society, request.allianceId);
  // Somebody who is already in this alliance skips the joining and just gets its description
  // again, so a repeated claim succeeds.
  if (alliance && FindMembership(player).alliance != alliance) {
    const auto* application = FindApplication(*alliance, player.Clide());
    const bool isApproved = application && application->status == MembershipStatus::Approved;
    // Approval reserves no place. If two are approved for the last one, the first to claim gets
    // it, and the application of the second ends here.
    if (isApproved && IsFull(player.Data(), *alliance)) {
      EndApplication(player, *alliance, player.Clide(), MembershipStatus::RejectedAsFull);
      return {.status = Status::OutOfDate};
    }
    // Whoever has joined another alliance since the approval has to leave that one first.
    if (!isApproved || FindMembership(player)) return {.status = Status::OutOfDate};
    AddMember(player, *alliance, GetRoleId(player.Data(), nullptr));
    // The membership is looked up again, as it exists only since the line before.
    TellOfMember(player, FindMembership(player), MembershipStatus::Joined);
  }
  if (!alliance) return {.status = Status::OutOfDate};
  // Described after the joining, so that the description can show him as a member.
  commands::RespClaimMembership joined{.alliance = Describe(*alliance), .status = Status::Success};
  EnterWithAlliance(player, joined);
  return joined;
}

// ---- Running it ----

// His client sends it after a kick too.
void LeaveAlliance(ServedPlayer& player, const commands::ReqLeaveAlliance& request) {
  const Membership own = FindMembership(player);
  // After a kick he has no membership and nothing happens. The id is compared too, so that a late
  // request doesn't take him out of an alliance he has joined since.
  if (!own || own.alliance->info->id != request.allianceId) return;
  TellOfMember(player, own, MembershipStatus::Left);
  // If the named successor isn't a member, RemoveMember chooses by rank.
  RemoveMember(player, own, request.newKing);
}

// Somebody who has gone is out, as was wanted.
commands::RespKickMember KickMember(ServedPlayer& player, const commands::ReqKickMember& request) {
  using Status = commands::RespKickMember::KickStatus;
  const Membership own = FindMembership(player);
  const Membership target = FindMembership(player.society, request.clide);
  if (!own || target.alliance != own.alliance) return {Status::Ok};
  // From here on both are in the same alliance, so an empty result means that the rank forbids it,
  // or that he tried to kick himself.
  const Membership kicked = FindSubordinate(player, request.clide);
  if (!kicked) return {Status::NotAllowed};
  TellOfMember(player, kicked, MembershipStatus::Kicked, request.comment);
  RemoveMember(player, kicked);
  return {Status::Ok};
}

commands::RespChangeRole ChangeMemberRole(ServedPlayer& player,
                                          const commands::ReqChangeRole& request) {
  using Status = commands::RespChangeRole::ChangeRoleStatus;
  const Membership own = FindMembership(player);
  const config::AllianceRole* role = player.Data().GetAllianceRoleConfigById(request.newRole);
  // Anybody may step down to the default role by himself, except the leader, who has to abdicate
  // so that the alliance keeps one.
  const bool resigns = request.clide == player.Clide() && role == GetDefaultRole(player.Data()) &&
                       RoleOf(player, own) != GetCreatorRole(player.Data());
  const Membership target = resigns ? own : FindSubordinate(player, request.clide);
  // Two ranks count: FindSubordinate has tested the one that the member holds, and this tests the
  // one that he is to get.
  if (!target || !(resigns || Contains(GetChangableRolesBy(RoleOf(player, own)), role))) {
    return {Status::NotAllowed};
  }
  // Tested before the limit: somebody who already holds the last place of a role gets Ok and not
  // MaxRoleLimit, and no news is sent.
  if (target.member->role == role->id) return {Status::Ok};
  if (IsRoleFull(player.Data(), *target.alliance, *role)) return {Status::MaxRoleLimit};
  ChangeRoleOf(player, target, role->id);
  return {Status::Ok};
}

commands::RespAbdicate Abdicate(ServedPlayer& player, const commands::ReqAbdicate& request) {
  using Status = commands::AbdicateStatus;
  const config::AllianceRole* leader = GetCreatorRole(player.Data());
  const Membership own = FindMembership(player);
  if (!leader || !own || own.member->role != leader->id) return {Status::PlayerNotKing};
  const Membership next = FindMembership(player.society, request.newKingClide);
  // Naming himself is refused too. Otherwise the second change below would take the role from him
  // again and leave the alliance without a leader.
  if (next.alliance != own.alliance || next.member == own.member) {
    return {Status::NewKingNotAMember};
  }
  // The successor is raised before the old leader steps down to the default role, and the alliance
  // hears of each change separately.
  ChangeRoleOf(player, next, leader->id);
  ChangeRoleOf(player, own, GetRoleId(player.Data(), nullptr));
  return {Status::OkAbdicateStatus};
}

}  // namespace

void AddMembershipOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::RequestMembership, &Req::requestMembership,
                    &Resp::requestMembership, ApplyToJoin);
  // Withdrawing and leaving are only confirmed, since their handlers quietly do nothing when there
  // is nothing to end.
  operations.Audit(ReqRepType::CancelMembership, &Req::cancelMembership, WithdrawApplication);
  operations.Answer(ReqRepType::ApproveMembership, &Req::approveMembership,
                    &Resp::approveMembership, AnswerApplication);
  operations.Answer(ReqRepType::ClaimMembership, &Req::claimMembership, &Resp::claimMembership,
                    JoinAlliance);

  operations.Audit(ReqRepType::LeaveAlliance, &Req::leaveAlliance, LeaveAlliance);
  operations.Answer(ReqRepType::KickMember, &Req::kickMember, &Resp::kickMember, KickMember);
  operations.Answer(ReqRepType::ChangeRole, &Req::changeRole, &Resp::changeRole, ChangeMemberRole);
  operations.Answer(ReqRepType::Abdicate, &Req::abdicate, &Resp::abdicate, Abdicate);
}

}  // namespace vorn
