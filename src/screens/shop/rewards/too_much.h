// What the player's stores have no room for.
#pragma once

#include <functional>

#include "records/forward.h"

namespace vorn {

bool IsTooMuch(const config::Resource& currency);  // or some of it

// Takes it at once where nothing would be lost; else the player is asked first.
void ConfirmLoss(const config::Resource& currency, std::function<void()> take);

}  // namespace vorn
