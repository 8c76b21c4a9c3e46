// The roles that members of an alliance can have: their records, ranks and names. No role, or an
// empty id, stands for the default role.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class Alliance;
class GameData;

// ---- Records; null only when the config lacks the role that would serve ----
const config::AllianceRole* GetDefaultRole(const GameData& data);
const config::AllianceRole* GetCreatorRole(const GameData& data);  // the king's
// The default role stands in for an unknown one.
const config::AllianceRole* GetRole(const GameData& data, std::string_view roleId);
std::string_view GetRoleId(const GameData& data, const config::AllianceRole* role);

// ---- Rank, which is the number of roles that a holder may change ----
std::vector<const config::AllianceRole*> GetChangableRolesBy(const config::AllianceRole* role);
// 1 for a promotion, -1 for a demotion, else 0. No screen asks for it yet.
int32_t GetRoleLevelDifference(const config::AllianceRole* from, const config::AllianceRole* to);

// A role that nobody of the alliance may hold is hidden. Without an alliance none is.
bool ShouldShowRole(const GameData& data, const config::AllianceRole* role,
                    const Alliance* alliance);

// ---- Texts; a name without a translation is the role's id ----
std::string GetLocalisedRoleSingular(const GameData& data, std::string_view roleId, bool female);
std::string GetLocalisedRoleSingular(const GameData& data, const config::AllianceRole* role,
                                     bool female);
std::string GetLocalisedRolePlural(const GameData& data, const config::AllianceRole* role);
std::string GetLocalisedFromNumber(const GameData& data, const config::AllianceRole* role,
                                   int32_t count);
std::string GetLocalisedRoleDesc(const GameData& data, const config::AllianceRole* role,
                                 bool female);

// Whether texts speak of that fighter of a war as a woman.
bool IsFemale(const GameData& data, const model::WarPlayerProgressTO& player);

}  // namespace vorn
