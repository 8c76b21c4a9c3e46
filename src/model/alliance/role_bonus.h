// What the finished projects of an alliance give the holders of a role, as a text.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class Alliance;

std::string GetRoleBonusDescription(Alliance& alliance, const config::AllianceRole& role);

// "Gold from battles +5%". Empty for a perk that changes no value.
std::string GetLocalisedPerk(const config::PerkTemplate& perk);

}  // namespace vorn
