/*
 * Holds the members of an alliance in two lists: everyMember_ owns each object ever made and drops
 * none, while members_ points to those who belong now. Data comes in as a whole list, as news of a
 * single membership, or as online times, and is matched to a member by clide. A change that a
 * member raises is passed on as a change of the list. loaded_ and loadedTime_ decide whether Load
 * has to ask the server again.
 */
#include "model/alliance/alliance_members.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "records/net/social_ops.h"

namespace vorn {

AllianceMember* AllianceMembers::Find(std::string_view clide) const {
  const auto member = std::ranges::find(members_, clide, &AllianceMember::clide);
  return member == members_.end() ? nullptr : *member;
}

// Looks among the present members only. If a player joins, leaves and joins again, everyMember_
// holds two objects for him and members_ just the second.
AllianceMember& AllianceMembers::FindOrCreate(std::string_view clide) {
  if (AllianceMember* known = Find(clide)) return *known;
  // A deque doesn't move its elements when it grows at the end, so the pointers in members_ and
  // those held elsewhere stay good.
  AllianceMember& member = everyMember_.emplace_back(alliance_, std::string(clide));
  // The subscription is kept after the member has left, so a late change of his still reaches
  // listeners of the list.
  memberChanged_.push_back(member.changed.Subscribe([this](AllianceMember&) { changed.Raise(); }));
  members_.push_back(&member);
  return member;
}

bool AllianceMembers::HasLeft(std::string_view clide) const {
  return !Find(clide) && std::ranges::count(everyMember_, clide, &AllianceMember::clide) > 0;
}

void AllianceMembers::Remove(AllianceMember& member) {
  // Taken out of the list before OnRemoved, whose event makes listeners read the list. A second
  // removal stops here and raises nothing.
  if (!RemoveFirst(members_, &member)) {
    Logger::Warn("Tried to remove alliance member instance who does not exist in members list.");
    return;
  }
  // Raises the member's event, which the subscription from FindOrCreate passes on to the list.
  member.OnRemoved();
}

void AllianceMembers::PutBack(AllianceMember& member) {
  if (Find(member.clide)) return;  // news of him has come first, and made another
  // The same object is used again, and WasRemoved() would otherwise go on saying that he has left.
  member.wasRemoved_ = false;
  members_.push_back(&member);
}

void AllianceMembers::Update(const model::AllianceMembershipRequestTO& change) {
  switch (change.status) {
    case MembershipStatus::Approved:
      UpdateData(change);
      break;
    case MembershipStatus::Joined:
      UpdateData(change);
      // UpdateData has already made the member if he was new, so this finds him. Joining counts as
      // having been seen.
      FindOrCreate(change.clide).lastActivity = UnixMsToDateTime(change.timestamp);
      break;
    case MembershipStatus::Left:
    case MembershipStatus::Kicked:
      // Someone who isn't in the list is passed over here, which spares the warning in Remove.
      if (AllianceMember* member = Find(change.clide)) Remove(*member);
      break;
    case MembershipStatus::RoleChanged:
      UpdateData(change);
      // With this unset, the next Load asks the server whatever age it would accept.
      loaded_ = false;  // others may have changed places too
      break;
    default:
      return;
  }
  changed.Raise();
}

void AllianceMembers::UpdateData(const model::AllianceMembershipRequestTO& change) {
  const GameData& data = alliance_.Context().Data();
  AllianceMember& member = FindOrCreate(change.clide);
  member.name = change.playerName;
  // News without a flag leaves the known one in place.
  if (change.playerFlag) member.flag = change.playerFlag;
  // Compares ids because a null role stands for the default one: a member with a null role who is
  // reported with the default id keeps it, and no event is raised.
  if (GetRoleId(data, member.Role()) != change.role) {
    member.SetRole(data.GetAllianceRoleConfigById(change.role));
  }
}

int32_t AllianceMembers::GetMaxMemberCount() const {
  const uint32_t usual = alliance_.Context().Data().Globals().allianceMaxMembers;
  return alliance_.Perks().GetAddedValue(config::PerkModifierType::AllianceMemberCapAdd,
                                         static_cast<int32_t>(usual));
}

int64_t AllianceMembers::GetTotalHonor() const {
  // Summed in 64 bits: two members with 2,000,000,000 each already exceed what the 32 bits of
  // `honor` can hold.
  int64_t total = 0;
  for (const AllianceMember* member : members_) total += member->honor;
  return total;
}

// ---- Loading ----

bool AllianceMembers::LoadedWithinSecondsAgo(int32_t secondsAgo) const {
  if (!loaded_) return false;
  // Below 1 any age will do, but the list must have been loaded. With 60, a list loaded exactly 60
  // seconds ago still counts, and one loaded 61 seconds ago doesn't.
  return secondsAgo < 1 ||
         alliance_.Context().Now() - loadedTime_ <= std::chrono::seconds(secondsAgo);
}

Subscription AllianceMembers::Load(std::function<void(bool)> done, int32_t loadedWithinSecondsAgo) {
  if (!LoadedWithinSecondsAgo(loadedWithinSecondsAgo)) {
    return alliance_.Context().Actions().GetAllianceMembers(alliance_, std::move(done));
  }
  // Runs inside this call, before the caller has the returned subscription, which is then empty.
  done(true);
  return {};
}

// If the list holds A, B and C and the server sends B, C and D, then B and C are refreshed, D is
// added at the end and A is removed.
void AllianceMembers::PopulateFromTO(const std::vector<model::AllianceMemberTO>& members) {
  std::set<const AllianceMember*> listed;
  for (const model::AllianceMemberTO& to : members) listed.insert(&PopulateFromTO(to));

  // Whoever hears that a member has left may change the list.
  for (AllianceMember* member : std::vector(members_.rbegin(), members_.rend())) {
    if (!listed.contains(member) && !member->WasRemoved()) Remove(*member);
  }
  loadedTime_ = alliance_.Context().Now();
  // Set before the event, so that listeners find the list loaded.
  loaded_ = true;
  changed.Raise();
}

AllianceMember& AllianceMembers::PopulateFromTO(const model::AllianceMemberTO& to) {
  AllianceMember& member = FindOrCreate(to.clide);
  member.PopulateFromTO(to);
  return member;
}

// ---- Who is online ----

bool AllianceMembers::HasRecentOnlineStatus() const {
  return alliance_.Context().Now() - lastOnlineStatusFetch <
         std::chrono::duration<float>(kSecondsForActiveStatus);
}

void AllianceMembers::PopulateOnlineStatus(const std::vector<commands::PlayerOnlineTO>& statuses) {
  for (const commands::PlayerOnlineTO& status : statuses) {
    // A status for an unknown player is skipped; it doesn't make him a member.
    if (AllianceMember* member = Find(status.clide)) {
      member->lastActivity = UnixMsToDateTime(status.timestamp);
      // Raised by hand, since lastActivity is a plain field that tells nobody when it is written.
      member->changed.Raise(*member);
    }
  }
  changed.Raise();
}

// ---- Roles ----

std::vector<AllianceMember*> AllianceMembers::FindByRole(const config::AllianceRole* role) const {
  const GameData& data = alliance_.Context().Data();
  std::vector<AllianceMember*> holders;
  for (AllianceMember* member : members_) {
    // Compared by id, so that members with a null role count as holders of the default one.
    if (GetRoleId(data, member->Role()) == GetRoleId(data, role)) holders.push_back(member);
  }
  return holders;
}

std::vector<AllianceMember*> AllianceMembers::GetSuccessorCandidates(
    const AllianceMember& leaver) const {
  if (!leaver.IsKing()) return {};
  // A copy, so that taking out the leaver doesn't touch the alliance's own list.
  std::vector<AllianceMember*> others = members_;
  std::erase(others, &leaver);
  return others;
}

int32_t AllianceMembers::GetRoleCount(const config::AllianceRole* role) const {
  return static_cast<int32_t>(FindByRole(role).size());
}

int32_t AllianceMembers::GetMaxRoleCount(const config::AllianceRole* role) const {
  if (!role) return 0;
  const auto limit = static_cast<int32_t>(role->maxLimit);
  if (role->perkModifierType == config::PerkModifierType::Unassigned) return limit;
  return alliance_.Perks().GetAddedValue(role->perkModifierType, limit);
}

bool AllianceMembers::IsRoleFullForMember(const AllianceMember& member,
                                          const config::AllianceRole* role) const {
  const int32_t limit = GetMaxRoleCount(role);
  // A limit of 0 means none. Whoever has the role already isn't kept out of it: with a limit of 2
  // and two holders it is full for a third member, but not for either of the two.
  return limit != 0 && !SameRecord(member.Role(), role) && GetRoleCount(role) >= limit;
}

}  // namespace vorn
