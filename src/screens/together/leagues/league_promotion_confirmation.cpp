/*
 * Fills the panel that announces an alliance's promotion. The alliance's stored level is taken as
 * the league being left, and the level one above it as the new one. Both are looked up in the game
 * data, and nothing is changed unless both are found. Closing only deactivates the object, so a
 * later refresh can fill the same panel again.
 */
#include "screens/together/leagues/league_promotion_confirmation.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/leagues.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/together/leagues/alliance_league_stars.h"
#include "session/session.h"

namespace vorn {

void LeaguePromotionConfirmation::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("newLeagueLabel", newLeagueLabel_);
  settings.Require("leaguePrevious", leaguePrevious_);
  settings.Require("leagueNext", leagueNext_);
  settings.Require("previousProgress", previousProgress_);
  settings.Require("nextProgress", nextProgress_);
  settings.Action("Close", this, &LeaguePromotionConfirmation::Close);
}

void LeaguePromotionConfirmation::Refresh() {
  const Alliance* alliance = Session::HasProfile() ? User().GetAlliance() : nullptr;
  if (!alliance) return;
  const auto* old = FindLeagueLevel(Data(), alliance->info.leagueLevel);
  // Counts on the stored level not having been raised yet: 4 shows 4 beside 5. Once it is raised,
  // the panel would show 5 beside 6. At the highest level there is no next one.
  const auto* next = FindLeagueLevel(Data(), alliance->info.leagueLevel + 1);
  if (!old || !next) return;
  leaguePrevious_->SetTemplate(*old);
  // The old league is shown full and the new one empty.
  previousProgress_->Setup(old->maxProgress, old->maxProgress, old->maxProgress);
  leagueNext_->SetTemplate(*next);
  nextProgress_->Setup(0, 0, next->maxProgress);
  newLeagueLabel_->SetText(Lang::Tran("promoted-league-text",
                                      {{"leagueName", Lang::Tran(next->name)}},
                                      "Promoted to [leagueName]"));
}

void LeaguePromotionConfirmation::Close() {
  Object().SetActive(false);
}

REGISTER_COMPONENT(LeaguePromotionConfirmation);

}  // namespace vorn
