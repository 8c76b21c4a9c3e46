// One of the troops that form a combiner: ui/army/combiners/member. One that has just joined the
// player is celebrated; one that he lacks is grey behind a lock.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class PortraitPanelSymbol;

class CombinerMemberItem : public Component {
 public:
  // Of that line, or an empty place for null.
  void Setup(const config::TroopUpgradePath* line, bool locked, bool justUnlocked = false);

  void Declare(Settings& settings) override;

 private:
  Handle<PortraitPanelSymbol> portrait_;
  std::vector<Handle<SceneObject>> lockedObjects_, readyObjects_, justUnlockedObjects_;
};

}  // namespace vorn
