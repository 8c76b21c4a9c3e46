// The cell of one troop, ui/army/troops/cell: its portrait, what it is busy with, and what a tap
// does. Other screens show their troops with it too:
//
//   cell->Setup(troop, {.forDisplayOnly = true, .markOwned = true}, {});
//
// One without a troop, ui/army/troops/remove_cell or ui/army/troops/get_more_cell, stands before
// the others.
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "model/army/troops/troop_roster.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class LimitedTimeBanner;
class PortraitPanelSymbol;
class PowerCoreIndicator;

class TroopSelectorGridItem : public Component {
 public:
  struct Parameters {
    bool isSelected = false;
    const config::TroopTemplate* keptOutBy = nullptr;  // who is in the squad: it, or its like
    bool useUpgradeRooster = false;         // tells whether there is a level for it to reach
    bool marksTechniques = false;           // with that: or a better technique
    bool lockUnavailableForBattle = false;  // while it rests, a tap sells the rest
    bool ignoreResearch = false;            // it may be chosen while it is in the workshop

    bool forDisplayOnly = false;  // a picture, whoever has that troop; a tap does nothing
    bool markOwned = false;       // with that: whether the player has it

    TroopList allTroops = {};  // through which its profile pages
  };
  using OnSelected = std::function<void(const config::TroopTemplate*)>;

  // Without `onSelected` only a troop that has to wait answers a tap.
  void Setup(const config::TroopTemplate* troop, const Parameters& parameters,
             OnSelected onSelected);

  void Declare(Settings& settings) override;

 private:
  // In the order in which they count.
  enum class State { kShown, kMissing, kUnselectable, kUpgrading, kResting, kFree };

  void OnCreated() override;
  void OnEnabled() override;

  State FindState() const;
  void Refresh();
  void ShowWait(State state);
  void ShowWhoKeepsItOut();
  void ShowUpgrades(bool shown);
  void ShowPowerCore();
  void Tapped();
  void Select();
  void TroopInfoButton();

  Handle<ButtonSymbol> button_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> selectedRooster_, lockedRooster_;
  Handle<SceneObject> lockedDetails_, unlockedDetails_;  // of a troop he lacks, and of his own
  Handle<Label> unselectableDetails_;
  Handle<SceneObject> troopInfo_;  // leads to its profile
  Handle<SceneObject> owned_;
  Handle<Countdown> countdown_;
  Handle<SceneObject> resting_;           // says what the countdown is for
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
