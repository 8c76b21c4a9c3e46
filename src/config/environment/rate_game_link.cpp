/*
 * Resolves the rating link for the current server and build on each call, and opens it only when
 * the result isn't empty.
 */
#include "config/environment/rate_game_link.h"

#include <string>

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "system/device/url_opener.h"

namespace vorn {
namespace {

std::string RateGameURL() {
  return Resolve(Config::Globals().rateGameLink, "");
}

}  // namespace

bool HasRateGameURL() {
  return !RateGameURL().empty();
}

void GoToRateGameURL(UrlOpener& opener) {
  if (HasRateGameURL()) opener.Open(RateGameURL());
}

}  // namespace vorn
