/*
 * Answers questions about alliance roles from the config: which role an id means, which roles a
 * holder may change, and how a role is called in the user's language. Most functions accept a null
 * role and take it for the default one through GetRoleId, which makes the id the dependable thing
 * to compare and to build text ids from.
 */
#include "model/alliance/alliance_roles.h"

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/alliance/alliance.h"
#include "records/net/contest.h"

namespace vorn {
namespace {

// For the role id "Leader" with the form "-desc" and a female player this gives
// "alliance-role-leader-desc-female".
std::string RoleTextId(std::string_view roleId, std::string_view form, bool female) {
  return "alliance-role-" + ToLower(roleId) + std::string(form) + (female ? "-female" : "");
}

}  // namespace

const config::AllianceRole* GetDefaultRole(const GameData& data) {
  return data.Globals().allianceDefaultRole();
}

const config::AllianceRole* GetCreatorRole(const GameData& data) {
  return data.Globals().allianceCreatorRole();
}

// An unknown id gives the default role, so the result is null only if the config names no default
// either.
const config::AllianceRole* GetRole(const GameData& data, std::string_view roleId) {
  const config::AllianceRole* role = data.GetAllianceRoleConfigById(roleId);
  return role ? role : GetDefaultRole(data);
}

// The view points into the config's record and is good only as long as that is; it is empty when
// there is no default role.
std::string_view GetRoleId(const GameData& data, const config::AllianceRole* role) {
  if (!role) role = GetDefaultRole(data);
  return role ? std::string_view(role->id) : std::string_view();
}

std::vector<const config::AllianceRole*> GetChangableRolesBy(const config::AllianceRole* role) {
  // No role means no rights here; null isn't replaced by the default role as it is in GetRoleId.
  if (!role) return {};
  return role->changeRoles();
}

// Ranks a role by how many roles it may change: going from 2 to 5 gives 1, from 5 to 2 gives -1.
// Different roles with equally many give 0, and null counts as 0 roles.
int32_t GetRoleLevelDifference(const config::AllianceRole* from, const config::AllianceRole* to) {
  const size_t before = GetChangableRolesBy(from).size();
  const size_t after = GetChangableRolesBy(to).size();
  if (after == before) return 0;
  return after > before ? 1 : -1;
}

bool ShouldShowRole(const GameData& data, const config::AllianceRole* role,
                    const Alliance* alliance) {
  // Without an alliance every role is shown. With one, a role needs a limit above 0, except for
  // the default role, which is shown even when GetMaxRoleCount gives 0 for it.
  return !alliance || alliance->Members().GetMaxRoleCount(role) > 0 ||
         GetRoleId(data, role) == GetRoleId(data, nullptr);
}

std::string GetLocalisedRoleSingular(const GameData& data, std::string_view roleId, bool female) {
  if (roleId.empty()) roleId = GetRoleId(data, nullptr);
  return Lang::Tran(RoleTextId(roleId, "-singular", female), roleId);
}

std::string GetLocalisedRoleSingular(const GameData& data, const config::AllianceRole* role,
                                     bool female) {
  return GetLocalisedRoleSingular(data, GetRoleId(data, role), female);
}

std::string GetLocalisedRolePlural(const GameData& data, const config::AllianceRole* role) {
  const std::string_view roleId = GetRoleId(data, role);
  // The plural has no form of its own in the text id and no female variant.
  return Lang::Tran(RoleTextId(roleId, "", /*female=*/false), roleId);
}

std::string GetLocalisedFromNumber(const GameData& data, const config::AllianceRole* role,
                                   int32_t count) {
  // Only exactly 1 takes the singular; 0 takes the plural.
  return count == 1 ? GetLocalisedRoleSingular(data, role, /*female=*/false)
                    : GetLocalisedRolePlural(data, role);
}

std::string GetLocalisedRoleDesc(const GameData& data, const config::AllianceRole* role,
                                 bool female) {
  return Lang::Tran(RoleTextId(GetRoleId(data, role), "-desc", female));
}

bool IsFemale(const GameData& data, const model::WarPlayerProgressTO& player) {
  return IsFemale(data, player.flag.get(), player.clide);
}

}  // namespace vorn
