/*
 * Keeps one player's entry in an alliance: the data copied from the server's record, the role, and
 * the rights that follow from it. After construction a role changes through SetRole, which raises
 * `changed`; other fields are written without an event. Questions about rights come down to the
 * roles that GetChangableRolesBy gives for the member's own role.
 */
#include "model/alliance/alliance_member.h"

#include <algorithm>
#include <utility>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "config/operations/flags.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/context/model_context.h"

namespace vorn {

AllianceMember::AllianceMember(Alliance& ofAlliance, std::string playerId)
    : alliance(&ofAlliance),
      clide(std::move(playerId)),
      role_(GetDefaultRole(ofAlliance.Context().Data())) {}

void AllianceMember::PopulateFromTO(const model::AllianceMemberTO& to) {
  name = to.name;
  honor = to.honor;
  stats = {};
  stats.PopulateFromTO(to.stats);
  flag = to.flag;
  kicked = false;
  collectionPoints = to.collectionPoints;

  const GameData& data = alliance->Context().Data();
  const config::AllianceRole* role = data.GetAllianceRoleConfigById(to.role);
  // Comes last, since it may raise `changed`, and listeners should then find the other fields
  // already filled.
  SetRole(role && !role->roleIsDisabled ? role : GetDefaultRole(data));
}

model::ProfileTO AllianceMember::ToLightProfileTO() const {
  model::ProfileTO to;
  to.clide = clide;
  to.name = name;
  to.flag = flag;
  if (role_) to.allianceRole = role_->id;
  config::Resource& honour = to.resources.emplace_back();
  honour.type = config::ResourceType::Honour;
  honour.amount = honor;
  to.lastPollTime = DateTimeToUnixMs(lastActivity);
  to.lastLoginTimestamp = DateTimeToUnixMs(lastActivity);
  return to;
}

bool AllianceMember::IsFemale() const {
  return vorn::IsFemale(alliance->Context().Data(), flag.get(), clide);
}

void AllianceMember::SetRole(const config::AllianceRole* role) {
  // Compared before role_ is overwritten, or no role would ever count as new.
  const bool isNew = !SameRecord(role, role_);
  role_ = role;
  if (isNew) changed.Raise(*this);
}

bool AllianceMember::IsKing() const {
  return role_ && SameRecord(role_, GetCreatorRole(alliance->Context().Data()));
}

bool AllianceMember::CanKickOrChangeRole(const AllianceMember& target) const {
  // The ids of the alliances are compared, not the objects, and nobody can kick himself or change
  // his own role.
  return alliance->Id() == target.alliance->Id() && clide != target.clide &&
         CanKickOrChangeRole(target.role_);
}

bool AllianceMember::CanKickOrChangeRole(const config::AllianceRole* role) const {
  return role && std::ranges::any_of(GetChangableRolesBy(role_), [role](const auto* changeable) {
           return SameRecord(changeable, role);
         });
}

std::vector<const config::AllianceRole*> AllianceMember::GetChangableRolesToMember(
    const AllianceMember& target) const {
  // A target out of reach turns into a null role, for which GetChangableRolesBy gives an empty
  // list.
  return GetChangableRolesBy(CanKickOrChangeRole(target) ? role_ : nullptr);
}

void AllianceMember::OnRemoved() {
  // Set before the event, so that listeners who ask WasRemoved() get true.
  wasRemoved_ = true;
  changed.Raise(*this);
}

}  // namespace vorn
