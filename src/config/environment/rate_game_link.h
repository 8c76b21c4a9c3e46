// The store's page on which the player rates the game. Some servers and builds have none.
#pragma once

namespace vorn {

class UrlOpener;

bool HasRateGameURL();
void GoToRateGameURL(UrlOpener& opener);  // does nothing without one

}  // namespace vorn
