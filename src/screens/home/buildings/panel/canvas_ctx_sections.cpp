// A panel of two pages: a main section about the building's job, and its upgrade. The panel's own
// upgrade button turns to the second page, unless there is work to skip or to finish.

#include "engine/templates/settings.h"
#include "screens/home/buildings/panel/canvas_context_upgrade.h"
#include "screens/home/buildings/panel/canvas_ctx_shuttle.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"

namespace vorn {

class CanvasCtxSections : public CanvasContextUpgrade {
 public:
  void Declare(Settings& settings) override {
    CanvasContextUpgrade::Declare(settings);
    settings.Require("mainSection", mainSection_);
    settings.Require("upgradePage", upgradePage_);
    settings.Add("upgradeScreenIfBuilding", upgradeScreenIfBuilding_);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextUpgrade::Populate(entity);
    TurnTo(HasOnlyUpgradePage() ? *upgradePage_ : *mainSection_);
  }

  bool TryGoBack() override {
    if (!upgradePage_->Object().IsActive() || HasOnlyUpgradePage()) return false;
    TurnTo(*mainSection_);
    return true;
  }

 private:
  void UpgradeButtonClicked() override {
    if (!Building()) return;
    if (Building()->WorkInProgress()) return CanvasContextUpgrade::UpgradeButtonClicked();
    TurnTo(*upgradePage_);
  }

  // Where the shuttle is filled anew for each battle, there are no squads to tell of.
  bool HasOnlyUpgradePage() const {
    return (upgradeScreenIfBuilding_ && CurrentEntity()->Building()->BeingBuilt()) ||
           (dynamic_cast<const CanvasCtxShuttle*>(mainSection_.Get()) &&
            Online().Context().IsFeatureEnabled(ClientFeatureType::EmptyShuttleOnTroopSelect));
  }

  void TurnTo(CanvasContextBase& page) {
    mainSection_->SetActive(&page == mainSection_.Get());
    upgradePage_->SetActive(&page == upgradePage_.Get());
    page.ended.Reset(*this, [this] { End(); });
    page.Populate(*CurrentEntity());
  }

  Handle<CanvasContextBase> mainSection_, upgradePage_;
  bool upgradeScreenIfBuilding_ = true;
};

REGISTER_COMPONENT(CanvasCtxSections);

}  // namespace vorn
