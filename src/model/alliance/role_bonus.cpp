/*
 * Looks through the alliance's project statuses for the first completed one with a perk tied to
 * the given role, and turns that perk into display text. The role's id makes the link: a perk
 * counts when its requirement names that id, alone or as a member of a combinator. Without such a
 * perk the text is empty.
 */
#include "model/alliance/role_bonus.h"

#include <algorithm>

#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_projects.h"
#include "records/config/meta.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

// Also when that is one of several conditions.
bool IsForRole(const config::RequirementTemplate* requirement, const config::AllianceRole& role) {
  // One test serves both the requirement itself and the members of a combinator; combinators
  // nested deeper aren't searched.
  const auto names = [&role](const config::RequirementTemplate* condition) {
    const auto* ofRole = veskel::As<config::AllianceRoleRequirement>(condition);
    return ofRole && ofRole->role_id == role.id;
  };
  const auto* combined = veskel::As<config::RequirementCombinator>(requirement);
  return names(requirement) || (combined && std::ranges::any_of(combined->requirements(), names));
}

}  // namespace

std::string GetRoleBonusDescription(Alliance& alliance, const config::AllianceRole& role) {
  for (const auto& [reached, next] : alliance.Projects().GetProjectStatusPairs()) {
    if (!reached || !reached->Complete()) continue;
    for (const config::PerkTemplate* perk : reached->Template().perks()) {
      // The first match decides the result, even when its text is empty.
      if (perk && IsForRole(perk->requirement(), role)) return GetLocalisedPerk(*perk);
    }
  }
  return {};
}

std::string GetLocalisedPerk(const config::PerkTemplate& perk) {
  const auto* modifier = veskel::As<config::ValueModifierPerk>(&perk);
  if (!modifier) return {};
  const std::string type(Name(modifier->perkType));
  const std::string key = "perk-" + type;
  // The type's name makes both keys: a type named Foo gives perk-Foo-desc and perk-Foo-name.
  return Lang::Tran(key + "-desc",
                    {{"PerkName", Lang::Tran(key + "-name", ToLower(type))},
                     {"PerkValue", Percent(modifier->value, "###")}},
                    "[PerkName] +[PerkValue]%");
}

}  // namespace vorn
