// How the user's troop of a line stands, on a small card; see ui/shop/rewards/gain_of_troop.
#pragma once

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class ProgressBar;
class RoosterSymbol;
class TroopXpGain;

class TroopDetailComponent : public Component {
 public:
  // It follows what becomes of the troop.
  void Setup(const config::TroopUpgradePath& line);
  TroopXpGain* XpGain() const { return xpGain_; }  // for its owner to fill; null for none

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void Refresh();

  Handle<PortraitPanelSymbol> portrait_, technique_;
  Handle<Label> statusLabel_;
  Handle<ProgressBar> progressBar_;  // towards the next level
  Handle<RoosterSymbol> rooster_;
  Handle<TroopXpGain> xpGain_;

  const config::TroopUpgradePath* line_ = nullptr;
};

}  // namespace vorn
