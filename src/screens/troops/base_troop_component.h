// The base of widgets that offer actions for one line of troops. Templates bind them by name.
#pragma once

#include "engine/scene/component.h"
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

  void Declare(Settings& settings) override;

 private:
  const config::TroopUpgradePath* upgradePath_ = nullptr;
};

}  // namespace vorn
