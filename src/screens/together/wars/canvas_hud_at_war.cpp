// Tells over the home base that the user's alliance is at war, soon will be, or how the war has
// ended, and leads there: ui/together/wars/hud_banner.

#include <string>

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/wars/alliance_league_raid_dialog.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

// Texts and colours are set once, on creation; later frames only decide whether the banner has to
// go.
class CanvasHudAtWar : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("titleLabel", titleLabel_);
    settings.Require("timeLabel", timeLabel_);
    settings.Require("edge", edge_);
    settings.Require("icon", icon_);
    settings.Add("victoryColour", victoryColour_);
    settings.Action("ShowWar", this, &CanvasHudAtWar::ShowWar);
  }

 private:
  void OnCreated() override {
    if (!Session::HasProfile()) return;
    const WarContestStage& war = User().Contests().War();
    if (IsWarOver(war)) {
      OutcomeOf(war).Expect();
      // The key serves twice: "war-won" becomes the text key "war-won_hud" and also picks the
      // victory colour. With another outcome, edge and icon keep the colours they came with.
      const std::string outcome = GetWarOutcomeKey(war);
      titleLabel_->SetText(Lang::Tran(outcome + "_hud"));
      if (outcome == "war-won") {
        edge_->SetColor(victoryColour_);
        icon_->SetColor(victoryColour_);
      }
      // A war that is over has nothing to count down to. The return also keeps the texts for a
      // running or coming war from replacing the outcome.
      return timeLabel_->Object().SetActive(false);
    }
    titleLabel_->SetText(war.IsInProgress() ? Lang::Tran("canvas-atwar", "AT WAR")
                                            : Lang::Tran("canvas-prewar", "PREPARE FOR WAR"));
    timeLabel_->SetTargetTime(war.ExpireTime());
  }

  // How it has ended is news until he has looked.
  void OnFrame() override {
    if (!Session::HasProfile()) return;
    const WarContestStage& war = User().Contests().War();
    // Both conditions are needed, as a war still ahead or running has no outcome to be told.
    // Nothing in this class switches the banner on again.
    if (IsWarOver(war) && !OutcomeOf(war).IsUntold()) Object().SetActive(false);
  }

  // Asks for the war at the tap, so it opens the stage that holds then.
  void ShowWar() { ShowMainDialog(User().Contests().War()); }

  Handle<Label> titleLabel_;
  Handle<Countdown> timeLabel_;
  Handle<Widget> edge_, icon_;
  Color victoryColour_ = kWhite;
};
REGISTER_COMPONENT(CanvasHudAtWar);

}  // namespace vorn
