// Life in an alliance: its members, their roles, and leaving it. What the server refuses is not
// undone: after that, the list of members is asked for anew.
#pragma once

#include <string>

#include "net/client/service_command.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class Alliance;
class AllianceMember;
class OnlineState;

namespace GetAllianceMembersCommand {
// AllianceMembers::Load sends this when the list is too old.
VornServiceResult Request(OnlineState& online, Alliance& alliance);
}  // namespace GetAllianceMembersCommand

// A king who leaves others behind must name one of them:
//
//   co_await LeaveAllianceCommand::LoadSuccessors(online);
//   if (members.GetSuccessorCandidates(own).empty()) LeaveAllianceCommand::Enqueue(online);
//   else ...  // let him choose, or stay
namespace LeaveAllianceCommand {
// Ends at once unless the user is a king who hasn't seen the list of members.
FrameRoutine LoadSuccessors(OnlineState& online);
// The user must be in an alliance.
VornServiceResult Enqueue(OnlineState& online, const std::string& successorKing = {});
// The server expects it of a player who was thrown out, too.
void EnqueueAfterKick(OnlineState& online);
}  // namespace LeaveAllianceCommand

namespace KickAllianceMemberCommand {
VornServiceResult CreateAndEnqueue(OnlineState& online, AllianceMember& member,
                                   const std::string& comment);
}  // namespace KickAllianceMemberCommand

namespace ChangeAllianceRoleCommand {
// Null is the default role. The reply's `changeRole` tells of a refusal.
VornServiceResult CreateAndEnqueue(OnlineState& online, AllianceMember& member,
                                   const config::AllianceRole* newRole);
}  // namespace ChangeAllianceRoleCommand

namespace AbdicateAllianceRoleCommand {
// The reply's `abdicate` tells of a refusal.
VornServiceResult CreateAndEnqueue(OnlineState& online, AllianceMember& newKing,
                                   AllianceMember& oldKing);
}  // namespace AbdicateAllianceRoleCommand

namespace ClaimAlliancePromotionCommand {
void Enqueue(OnlineState& online);
}

}  // namespace vorn
