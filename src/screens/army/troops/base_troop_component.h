// The base of widgets that offer actions for one line of troops. Templates bind them by name.
#pragma once

#include "engine/scene/component.h"
#include "engine/templates/object_template.h"
#include "model/army/troops/troop_roster.h"
#include "records/forward.h"

namespace vorn {

class BaseTroopComponent : public Component {
 public:
  virtual void Setup(const config::TroopUpgradePath* upgradePath) { upgradePath_ = upgradePath; }
  const config::TroopUpgradePath* UpgradePath() const { return upgradePath_; }
  OwnedTroop GetOwnedTroop() const;  // null if the user has none of the line

  // To the next level, unless that takes the workshop. What the user lacks is offered first.
  void HandleUpgrade();
  void HandleGoToWorkshop();  // closes all dialogs, and at home points to it
  void HandleDetails();
  void HandleGetXp();     // says how it earns experience, and leads there
  void HandleGetSpark();  // to the battles, whose prizes unlock troops

  void Declare(Settings& settings) override;

 private:
  Handle<const ObjectTemplate> troopDetailDialogPrefab_;  // a TroopDetailDialog
  const config::TroopUpgradePath* upgradePath_ = nullptr;
};

}  // namespace vorn
