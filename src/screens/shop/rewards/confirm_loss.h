// Asks the player before he takes what his stores have no room for.
#pragma once

#include <functional>

#include "records/forward.h"

namespace vorn {

bool IsTooMuch(const config::Resource& currency);  // for the player's stores

// Takes it at once where nothing would be lost.
void ConfirmLoss(const config::Resource& currency, std::function<void()> take);

}  // namespace vorn
