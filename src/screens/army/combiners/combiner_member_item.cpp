/*
 * One place in a row of members: a portrait and three groups of objects that tell its state. Setup
 * may be called again for the same place, as it sets each group on or off every time.
 */
#include "screens/army/combiners/combiner_member_item.h"

#include "config/entities/levels.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"

namespace vorn {

void CombinerMemberItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Add("lockedObjects", lockedObjects_);
  settings.Add("readyObjects", readyObjects_);
  settings.Add("justUnlockedObjects", justUnlockedObjects_);
}

void CombinerMemberItem::Setup(const config::TroopUpgradePath* line, bool locked,
                               bool justUnlocked) {
  const config::TroopTemplate* troop = GetTroopLevel(Data(), line, 1);
  // Without a troop the portrait isn't touched and keeps what it showed before.
  if (troop) portrait_->SetTemplate(*troop, /*greyedOut=*/locked);
  // Exactly one group is on. Locked outweighs just unlocked, so passing both shows only the lock.
  SceneObjectUtils::SetAllActive(locked, lockedObjects_);
  SceneObjectUtils::SetAllActive(!locked && !justUnlocked, readyObjects_);
  SceneObjectUtils::SetAllActive(justUnlocked && !locked, justUnlockedObjects_);
}

REGISTER_COMPONENT(CombinerMemberItem);

}  // namespace vorn
