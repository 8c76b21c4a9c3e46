// A player's place in an alliance. It stays where it is as long as its alliance, also when the
// player has left; one who comes back gets a new one.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/profile/stats_map.h"
#include "records/net/model.h"

namespace vorn {

class Alliance;
class AllianceMembers;

class AllianceMember {
 public:
  AllianceMember(Alliance& ofAlliance, std::string playerId);

  // A role that the config lacks or has disabled gives way to the default one.
  void PopulateFromTO(const model::AllianceMemberTO& to);
  // As much of the player's profile as the alliance knows.
  model::ProfileTO ToLightProfileTO() const;

  Alliance* const alliance;
  const std::string clide;
  std::string name;
  veskel::Box<config::PersonalFlag> flag;
  int32_t honor = 0;
  int32_t collectionPoints = 0;
  StatsMap stats;
  DateTime lastActivity = kMinDateTime;  // when the server last saw the player, once it has said
  bool kicked = false;                   // by the user, until the list is loaded again

  bool IsFemale() const;

  // Null stands for the default role.
  const config::AllianceRole* Role() const { return role_; }
  void SetRole(const config::AllianceRole* role);
  bool IsKing() const;  // has the role of whoever founds an alliance

  // ---- Rights: one list of roles says whom a member may kick, and move from or to a role ----
  bool CanKickOrChangeRole(const AllianceMember& target) const;
  bool CanKickOrChangeRole(const config::AllianceRole* role) const;
  // The roles that this member may give to the target. No screen lists them yet.
  std::vector<const config::AllianceRole*> GetChangableRolesToMember(
      const AllianceMember& target) const;

  bool WasRemoved() const { return wasRemoved_; }

  // A new role or time of activity, or the player has left.
  Event<AllianceMember&> changed;

 private:
  friend AllianceMembers;
  void OnRemoved();

  const config::AllianceRole* role_;
  bool wasRemoved_ = false;
};

}  // namespace vorn
