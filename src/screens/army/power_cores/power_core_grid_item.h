// The cell of one power core, ui/army/power_cores/cell: the core, who carries it, and whether the
// player can choose it. Whoever lists cores keeps the choice, for a cell comes back for other
// cores.
#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class LimitedTimeBanner;
class PowerCore;
class PowerCore2D;
class PowerCoreOwnerPanel;
class Sprite;

class PowerCoreGridItem : public Component {
 public:
  struct Choice {
    bool isSelected = false;
    bool isFusing = false;        // he looks for cores to fuse into another one
    bool isFusionTarget = false;  // which is this
  };
  void Populate(std::shared_ptr<PowerCore> core, const Choice& choice);
  // Only to look at; `isOwned` marks a kind that he has already.
  void PopulateForInfo(std::shared_ptr<PowerCore> core, bool isOwned);

  void Declare(Settings& settings) override;

 private:
  enum class State { kFree, kSelected, kFusionSelected, kCannotSelect };

  void OnCreated() override;

  State FindState() const;
  bool IsCarrierResting() const;
  void Show(std::shared_ptr<PowerCore> core, const Choice& choice, bool forInfo);
  void TakeHighlightKey();
  void Refresh();
  void ShowTimes();

  Handle<ButtonSymbol> button_;
  Handle<PowerCore2D> core2D_;
  Handle<Label> nameLabel_, coreLevelLabel_, xpReleasedLabel_;  // the last one while he fuses
  Handle<Sprite> classIcon_;
  Handle<PowerCoreOwnerPanel> owner_;
  Handle<SceneObject> selected_, fusionSelected_, cannotSelect_;
  Handle<SceneObject> boxGachaOwned_;
  Handle<Countdown> countdown_;  // until its troop has rested
  Handle<LimitedTimeBanner> countdownLimitedTime_;

  std::shared_ptr<PowerCore> core_;
  Choice choice_;
  bool forInfo_ = false;
  Subscription onCore_;
};

}  // namespace vorn
