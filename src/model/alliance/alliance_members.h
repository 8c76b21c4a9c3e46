// The members of an alliance. The list is loaded from the server when somebody needs it, and kept
// current by the news of who has joined and left.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/alliance/alliance_member.h"
#include "records/forward.h"

namespace vorn {

using MembershipStatus = model::AllianceMembershipRequestTO::AllianceMembershipStatus;

class AllianceMembers {
 public:
  // How long after they were last seen members count as active.
  static constexpr float kSecondsForActiveStatus = 180;

  explicit AllianceMembers(Alliance& alliance) : alliance_(alliance) {}

  // In the order in which they were first seen. Until the list was loaded these are only those that
  // the client came across.
  const std::vector<AllianceMember*>& All() const { return members_; }
  AllianceMember* Find(std::string_view clide) const;  // null when there is none
  AllianceMember& FindOrCreate(std::string_view clide);
  bool HasLeft(std::string_view clide) const;  // in this session, and hasn't come back
  // Removing the user ends the membership inside this call.
  void Remove(AllianceMember& member);
  void PutBack(AllianceMember& member);  // who was removed too soon, for the server refuses
  // Somebody has joined, left or got another role.
  void Update(const model::AllianceMembershipRequestTO& change);

  // The list has changed, or one of its members.
  Event<> changed;

  int32_t GetMaxMemberCount() const;
  int64_t GetTotalHonor() const;

  // ---- Loading ----
  bool Loaded() const { return loaded_; }
  bool LoadedWithinSecondsAgo(int32_t secondsAgo) const;  // below 1: at any time
  // Asks the server, unless the list is recent enough. `done` is called once while the subscription
  // lasts, with false when there was no answer.
  Subscription Load(std::function<void(bool online)> done, int32_t loadedWithinSecondsAgo = -1);
  // The whole list: who isn't in it has left.
  void PopulateFromTO(const std::vector<model::AllianceMemberTO>& members);
  AllianceMember& PopulateFromTO(const model::AllianceMemberTO& to);

  // ---- Who is online ----
  DateTime lastOnlineStatusFetch = kMinDateTime;  // when the server was last asked
  bool HasRecentOnlineStatus() const;
  void PopulateOnlineStatus(const std::vector<commands::PlayerOnlineTO>& statuses);

  // ---- Roles; null is the default role ----
  std::vector<AllianceMember*> FindByRole(const config::AllianceRole* role) const;
  // Those of whom a king who leaves must name one; none for any other member.
  std::vector<AllianceMember*> GetSuccessorCandidates(const AllianceMember& leaver) const;
  int32_t GetRoleCount(const config::AllianceRole* role) const;
  // With what the alliance's perks add. 0 for no role, and for one without a limit.
  int32_t GetMaxRoleCount(const config::AllianceRole* role) const;
  // The server decides; no screen asks beforehand yet.
  bool IsRoleFullForMember(const AllianceMember& member, const config::AllianceRole* role) const;

 private:
  void UpdateData(const model::AllianceMembershipRequestTO& change);

  Alliance& alliance_;
  std::deque<AllianceMember> everyMember_;  // also those that left
  std::vector<Subscription> memberChanged_;
  std::vector<AllianceMember*> members_;
  bool loaded_ = false;
  DateTime loadedTime_ = kMinDateTime;
};

}  // namespace vorn
