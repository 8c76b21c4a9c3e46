// Whether the player's stores have no room for all of it.
#pragma once

#include "records/forward.h"

namespace vorn {

bool IsTooMuch(const config::Resource& currency);

}  // namespace vorn
