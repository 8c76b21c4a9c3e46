// Pages through troops, round and round, and says which of them is shown:
// ui/army/troops/page/pager.
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "model/army/troops/troop_roster.h"
#include "records/forward.h"

namespace vorn {

class Label;
class PanelSelector;

class TroopPager : public Component {
 public:
  using Lines = std::vector<const config::TroopUpgradePath*>;
  static Lines LinesOf(const TroopList& troops);

  // It goes by their lines, for each level is another troop. Hidden unless there are several.
  void Setup(Lines lines, const config::TroopUpgradePath* shown, std::function<void()> onTurned);
  const config::TroopUpgradePath* Shown() const { return shown_; }

  void Declare(Settings& settings) override;

 private:
  void ShowPosition();

  Handle<PanelSelector> selector_;
  Handle<Label> scrollPositionLabel_;

  Lines lines_;
  const config::TroopUpgradePath* shown_ = nullptr;
};

}  // namespace vorn
