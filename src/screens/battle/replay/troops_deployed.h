// The troops and combiners that the attacker of a battle has deployed, in that order.
#pragma once

#include <string>
#include <vector>

#include "engine/templates/object_template.h"
#include "records/forward.h"
#include "screens/battle/replay/troop_deployed.h"

namespace vorn {

class Label;

// One for each deployment. That of a combiner has only the id of its level.
std::vector<model::BattleTroopTO> ListDeployments(const model::BattleReplayTO& replay);

class TroopsDeployed : public Component {
 public:
  void Populate(const model::BattleResultTO& result);  // one without inputs changes nothing
  const std::vector<Handle<TroopDeployed>>& Entries() const { return entries_; }
  void SetSelected(const config::EntityTemplate* unit);  // no other is marked; null for none

  Event<TroopDeployed&> entryClicked;

  void Declare(Settings& settings) override;

 private:
  void ShowCaption(const model::BattleResultTO& result);

  Handle<SceneObject> grid_;
  Handle<const ObjectTemplate> entry_;
  Handle<Label> deployedLabel_;
  std::string captionKey_;  // its text names the attacker's faction as [UserFaction]

  std::vector<Handle<TroopDeployed>> entries_;
  std::vector<Subscription> onEntries_;
};

}  // namespace vorn
