// The main section of the workshop's panel: the way to the troops, and how many have a weapon to
// get.

#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "screens/context/canvas_context_base.h"
#include "screens/troops/selector/troop_selector_dialog.h"
#include "screens/workshop/research_lab_select_dialog.h"
#include "session/session.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {

class CanvasContextBlacksmith : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("rooster", rooster_);
    settings.Action("UpgradeTroopClicked", this, &CanvasContextBlacksmith::UpgradeTroopClicked);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    // The formula is stored and evaluated again on each Refresh, so it must not rely on the state
    // at the time of Populate. Without a profile there are no troops to ask, and the number is 0.
    rooster_->SetRoosterFormula([] {
      return Session::HasProfile()
                 ? static_cast<int32_t>(User().Troops().FindStageUpgradeableTroops().size())
                 : 0;
    });
  }

 private:
  void OnCreated() override {
    // A change of the troops can change how many are upgradeable. Refresh is enough, as the
    // formula reads the current troops itself.
    Listen(User().Troops().troopsChanged, [this] { rooster_->Refresh(); });
  }

  void UpgradeTroopClicked() {
    TroopSelectorDialog::ShowForResearchLab([](const config::TroopTemplate* troop) {
      // The research dialog works on a whole line, so it gets the path of the chosen troop and not
      // its level.
      ResearchLabSelectDialog::Show(*troop->troopUpgradePath());
    });
  }

  Handle<RoosterSymbol> rooster_;
};

REGISTER_COMPONENT(CanvasContextBlacksmith);

}  // namespace vorn
