/*
 * Fills a panel with the league one level above the alliance's present one. Refresh does the work:
 * it finds the alliance, then the next level, and sets the portraits and the text from it. Close
 * only deactivates the object, so the same panel can be refreshed again later.
 */
#include "screens/contests/league_promotion_confirmation.h"

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/leagues.h"
#include "screens/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void LeaguePromotionConfirmation::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("newLeagueLabel", newLeagueLabel_);
  settings.Add("leagueNext", leagueNext_);
  settings.Action("Close", this, &LeaguePromotionConfirmation::Close);
}

void LeaguePromotionConfirmation::Refresh() {
  const Alliance* alliance = Session::HasProfile() ? User().GetAlliance() : nullptr;
  // Without a profile or an alliance nothing on the panel is touched.
  if (!alliance) return;
  // An alliance of level 3 gets the league of level 4; null if the config has no such level.
  const auto* league = FindLeagueLevel(Data(), alliance->info.leagueLevel + 1);
  // Switched before the return below, so that no portrait stays visible when there is no next
  // league.
  SceneObjectUtils::SetAllActive(league != nullptr, leagueNext_);
  if (!league) return;
  for (PortraitPanelSymbol* portrait : leagueNext_) portrait->SetTemplate(*league);
  // The league's name is a key itself, so it is translated first and then put in place of
  // [leagueName].
  PopulateUtil::Populate(newLeagueLabel_, Lang::Tran("promoted-league-text",
                                                     {{"leagueName", Lang::Tran(league->name)}},
                                                     "Promoted to [leagueName]"));
}

void LeaguePromotionConfirmation::Close() {
  Object().SetActive(false);
}

REGISTER_COMPONENT(LeaguePromotionConfirmation);

}  // namespace vorn
