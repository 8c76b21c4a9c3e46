// The main section of the workshop's panel: the way to the troops, and how many have a weapon to
// get.

#include <utility>

#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/army/workshop/research_lab_select_dialog.h"
#include "screens/army/workshop/workshop_errand.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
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
    rooster_->SetRoosterFormula([] {
      return Session::HasProfile()
                 ? static_cast<int32_t>(User().Troops().FindStageUpgradeableTroops().size())
                 : 0;
    });
    sentFor_ = WorkshopErrand::Take();
  }

 private:
  void OnCreated() override {
    Listen(User().Troops().troopsChanged, [this] { rooster_->Refresh(); });
  }

  void OnFrame() override {
    CanvasContextBase::OnFrame();
    const auto* line = std::exchange(sentFor_, nullptr);
    TroopSelectorDialog* selector = line ? ShowSelector() : nullptr;
    if (selector) selector->Start(OpenOver(*line));
  }

  // Two dialogs are much for one frame. Should news come between them, he chooses in the list.
  static FrameRoutine OpenOver(const config::TroopUpgradePath& line) {
    co_await NextFrame();
    ResearchLabSelectDialog::Show(line);
  }

  void UpgradeTroopClicked() { ShowSelector(); }

  static TroopSelectorDialog* ShowSelector() {
    return TroopSelectorDialog::ShowForResearchLab([](const config::TroopTemplate* troop) {
      ResearchLabSelectDialog::Show(*troop->troopUpgradePath());
    });
  }

  Handle<RoosterSymbol> rooster_;
  const config::TroopUpgradePath* sentFor_ = nullptr;  // the player
};

REGISTER_COMPONENT(CanvasContextBlacksmith);

}  // namespace vorn
