// In a war it shows the league of the user's alliance, if that brings effects to the battle; a tap
// tells which: ui/together/leagues/league_info.
#include "config/game_data.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "model/alliance/alliance.h"
#include "model/contests/leagues.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

bool IsInWar() {
  const WorldView* view = WorldView::Current();
  // Without a view or a world the setup is null, both casts below give null as well, and the
  // answer is no.
  const WorldSetup* setup = view && view->World() ? &view->World()->Setup() : nullptr;
  const auto* visit = dynamic_cast<const VisitWorldSetup*>(setup);
  const auto* attack = dynamic_cast<const PVPWorldSetup*>(setup);
  // A war is met in two ways, on a visit or in an attack, and each kind of setup has its own way
  // to say so.
  return (visit && visit->IsWarVisit()) || (attack && attack->isWar);
}

const config::LeagueLevelConfig* GetUsersLeague() {
  const Alliance* alliance = Session::HasProfile() ? User().GetAlliance() : nullptr;
  return alliance ? alliance->info.GetLeagueLevelConfig(Data()) : nullptr;
}

// Decides once, in OnCreated, whether it is shown and what it says. Later changes of the alliance
// or its league don't reach it.
class LeagueInfoButton : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("leagueIcon", leagueIcon_);
    settings.Require("leagueFrame", leagueFrame_);
    settings.Require("leagueName", leagueName_);
    settings.Require("leagueStats", leagueStats_);
    settings.Action("ToggleLeagueInfo", this, &LeagueInfoButton::ToggleLeagueInfo);
  }

 private:
  void OnCreated() override {
    // The league is looked up only in a war; elsewhere it stays null and the button is hidden like
    // one without effects.
    const config::LeagueLevelConfig* league = IsInWar() ? GetUsersLeague() : nullptr;
    const bool hasEffects = league && !league->additionalEffects.empty();
    Object().SetActive(hasEffects);
    // Past this line the league can't be null, since hasEffects includes that check.
    if (!hasEffects) return;
    // A league may have no icon, in which case an empty id is passed on.
    PopulateUtil::Activate(leagueIcon_, league->icon() ? league->icon()->id : "");
    PopulateUtil::Tran(leagueName_, league->name, "League");
    leagueStats_->SetText(DescribeLeagueEffects(*league));
  }

  // Goes by the frame's own state and keeps no flag, so what the first tap does depends on how the
  // template leaves the frame.
  void ToggleLeagueInfo() { leagueFrame_->SetActive(!leagueFrame_->IsActive()); }

  Handle<Sprite> leagueIcon_;
  Handle<SceneObject> leagueFrame_;
  Handle<Label> leagueName_, leagueStats_;  // a line for each effect
};
REGISTER_COMPONENT(LeagueInfoButton);

}  // namespace
}  // namespace vorn
