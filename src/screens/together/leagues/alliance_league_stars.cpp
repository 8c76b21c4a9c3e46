/*
 * Builds a row of stars anew on each Setup, choosing for each place one of four templates by
 * whether the star was there before and whether it is there now.
 */
#include "screens/together/leagues/alliance_league_stars.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

void AllianceLeagueStars::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("starGrid", starGrid_);
  settings.Require("mostStars", mostStars_);
  settings.Require("emptyStarPrefab", emptyStarPrefab_);
  settings.Require("filledStarPrefab", filledStarPrefab_);
  settings.Require("activatingStarPrefab", activatingStarPrefab_);
  settings.Require("deactivatingStarPrefab", deactivatingStarPrefab_);
}

void AllianceLeagueStars::Setup(int32_t previousStars, int32_t newStars, int32_t maxStars) {
  // Setup may run again on the same row, as when news comes late; without this the new stars would
  // be added to the old.
  starGrid_->RemoveAll();
  for (int32_t i = 0; i < std::min(maxStars, mostStars_); ++i) {
    // Of 5 stars, going from 2 to 4 gives two filled, two activating and one empty. Going from 3
    // to 1 gives one filled, two deactivating and two empty. If mostStars_ is 4, the fifth is left
    // out in both cases.
    const bool wasThere = i < previousStars, isThere = i < newStars;
    starGrid_->Add(wasThere && isThere ? *filledStarPrefab_
                   : wasThere          ? *deactivatingStarPrefab_
                   : isThere           ? *activatingStarPrefab_
                                       : *emptyStarPrefab_);
  }
}

REGISTER_COMPONENT(AllianceLeagueStars);

}  // namespace vorn
