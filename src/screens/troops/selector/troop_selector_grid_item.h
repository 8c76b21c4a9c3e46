// The cell of one troop, ui/troops/cell: its portrait, what it is busy with, and what a tap does.
// One without a troop, ui/troops/remove_cell, stands for an empty place.
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class LimitedTimeBanner;
class PortraitPanelSymbol;
class PowerCoreIndicator;

class TroopSelectorGridItem : public Component {
 public:
  struct Parameters {
    bool isSelected = false;
    bool isUnselectable = false;     // the squad has it, or another one of its identity
    bool useUpgradeRooster = false;  // tells whether there is a level for it to reach
  };
  using OnSelected = std::function<void(const config::TroopTemplate*)>;

  // Without `onSelected` only a troop that has to wait answers a tap.
  void Setup(const config::TroopTemplate* troop, const Parameters& parameters,
             OnSelected onSelected);

  void Declare(Settings& settings) override;

 private:
  // In the order in which they count.
  enum class State { kMissing, kUnselectable, kUpgrading, kResting, kFree };

  void OnCreated() override;
  void OnEnabled() override;

  State FindState() const;
  void Refresh();
  void ShowWait(State state);
  void ShowPowerCore();
  void Tapped();
  void Select();

  Handle<ButtonSymbol> button_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> selectedRooster_, lockedRooster_;
  Handle<SceneObject> lockedDetails_, unlockedDetails_;  // of a troop he lacks, and of his own
  Handle<SceneObject> unselectableDetails_;
  Handle<Countdown> countdown_;
  Handle<SceneObject> researchComplete_;  // in place of the countdown
  Handle<SceneObject> atMaxLevel_, needsResearch_;
  Handle<PowerCoreIndicator> powerCore_;
  Handle<LimitedTimeBanner> countdownLimitedTime_;

  const config::TroopTemplate* troop_ = nullptr;
  Parameters parameters_;
  OnSelected onSelected_;
  bool isSetUp_ = false;
};

}  // namespace vorn
