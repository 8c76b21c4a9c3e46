// What the player chooses a power core for, which one he looks at, and which he picks to be fused
// into it: all that the selector knows apart from its widgets.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/army/power_cores/player_power_cores.h"
#include "screens/army/power_cores/power_core_grid_item.h"
#include "screens/army/power_cores/power_core_steps.h"

namespace vorn {

class UserProfile;

class PowerCoreChoice {
 public:
  // For a troop, or for the building of that id.
  PowerCoreChoice(UserProfile& user, const config::EntityTemplate& carrier, int32_t buildingId);
  // From a category of the armoury.
  PowerCoreChoice(UserProfile& user, const PowerCoreCategory& category);

  const config::EntityTemplate* CarrierTemplate() const { return carrierTemplate_; }  // or null
  const PowerCoreCarrier& Carrier() const { return carrier_; }
  const PowerCoreCategory* Category() const { return category_; }  // or null
  bool IsForTroops() const;

  // ---- The cores ----
  PowerCoreList Offered() const;  // the best first
  PowerCoreGridItem::Choice LookOf(const PowerCore& core) const;
  const std::shared_ptr<PowerCore>& Shown() const { return shown_; }  // may be null
  // False for one more to be fused when those that are picked are enough.
  bool Tap(const std::shared_ptr<PowerCore>& core);
  // After the player's cores have changed. What is still there stays chosen.
  void Update();

  // ---- Fusing others into the one that is shown ----
  bool IsFusing() const { return isFusing_; }
  bool CanFuse() const;
  void ToggleFusion();  // nobody is picked then
  struct Fusion {
    PowerCoreList cores;  // those picked that give any experience
    PowerCore::XPGain gain;
    bool reachesMaximum = false;
  };
  Fusion GetFusion() const;

  // ---- What the button does with the one that is shown, and its price ----
  enum class Action : uint8_t {
    kNone,
    kEquip,  // from the armoury: a troop that the player is to choose
    kUnequip,
    kSwap,
    kFuse,
    kComingSoon,
    kFindInCrystals,
    kWait,  // the troop rests, and keeps its core until then
  };
  struct Offer {
    Action action = Action::kNone;
    std::vector<config::Resource> costs;
  };
  Offer GetOffer() const;
  // Whether there is no button because a building's own panel is where it gets its core.
  bool IsGivenAtBuilding() const;

 private:
  bool IsResting(const PowerCore* core) const;
  std::shared_ptr<PowerCore> FirstChoice() const;
  Offer GetUsualOffer() const;

  UserProfile& user_;
  const config::EntityTemplate* carrierTemplate_ = nullptr;
  PowerCoreCarrier carrier_;
  const PowerCoreCategory* category_ = nullptr;

  std::shared_ptr<PowerCore> shown_;
  bool isFusing_ = false;
  PowerCoreList picks_;
};

}  // namespace vorn
