// What a player has, so that it can be held against what he has after a restart.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "records/net/model.h"

namespace vorn {

using Possessions = std::map<std::string, int64_t>;  // how many or how much, by what it is

// Without what passes or is used up by itself.
Possessions FindPossessions(const model::PlayerTO& player);

}  // namespace vorn
