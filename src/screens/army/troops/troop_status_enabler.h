// Shows its object for a troop in certain states only:
//
//   <TroopStatusEnabler with="unlocked" without="isOnDefense, isStageUpgrading" selected="true"/>
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "model/army/troops/troop_state.h"

namespace vorn {

constexpr std::string_view NamesOf(TroopState) {
  return "none stasisLocked unlockable unlocked=4 upgradeable=8 stageUpgradeAvailable=16 "
         "isOnDefense=32 isOnDispatch=64 maximum=128 isStageUpgrading=256 missingInAction=512 "
         "isNew=1024 isAnySiblingNew=2048 techniqueUpgradeAvailable=4096 techniqueMaximum=8192";
}

class TroopStatusEnabler : public Component {
 public:
  void Setup(TroopState state, bool isSelected);

  void Declare(Settings& settings) override;

 private:
  std::vector<TroopState> with_, without_;  // it needs all of the first, and none of the second
  std::optional<bool> selected_;
};

}  // namespace vorn
