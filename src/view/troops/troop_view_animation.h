// Turns what a troop does in a fight into parameters of the animator of the form that is shown, for
// as long as it lives. An ability's are its animatorParameterPrefix and one of these:
//
//   bools      Cast  Precast  Postcast  Waiting       while that lasts
//   triggers   CastT  PreCastEndT  PostCastEndT  CancelT
//
// Effects, techniques, reactions and the entity's animation events name theirs in full.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

class AbilityState;
class EntityEffect;
class TileEntity;
class TroopViewComponent;

class TroopViewAnimation {
 public:
  TroopViewAnimation(TroopViewComponent& view, TileEntity& entity);

 private:
  void Watch(AbilityState& state);
  void ShowState(const AbilityState& state);
  void TriggerFor(const AbilityState& state, std::string_view suffix);
  void ShowEffect(const EntityEffect& effect, bool isOn);
  void ShowTechniqueStart();
  void SetBoolOrTrigger(std::string_view name, bool value);

  TroopViewComponent& view_;
  TileEntity& entity_;
  std::vector<Subscription> subscriptions_;
  std::map<const AbilityState*, std::vector<Subscription>> onStates_;
};

}  // namespace vorn
