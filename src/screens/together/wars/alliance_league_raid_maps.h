// The two maps of a war, ui/together/wars/map and ui/together/wars/own_map. Each has a slot for
// every base on the way through it; slots left over stay empty.
#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/templates/object_template.h"

namespace vorn {

class AllianceLeagueRaidMapNode;
class WarContestStage;

// The rival's bases, and how far a player has come there.
class AllianceLeagueRaidMap : public Component {
 public:
  void Setup(const WarContestStage& war, const std::string& allianceId,
             const std::string& playerClide);

  void Declare(Settings& settings) override;

 private:
  Handle<const ObjectTemplate> nodePrefab_;
  Handle<SceneObject> nodesContainer_, connectionsContainer_;
  Handle<AllianceLeagueRaidMapNode> currentNode_;  // the next base once more; hidden without one
};

// The user's side's own bases, and how those have fared. It is made when it is first looked at.
class AllianceLeagueRaidDefence : public Component {
 public:
  void Setup(const WarContestStage& war, const std::string& rivalId);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void Show();

  const WarContestStage* war_ = nullptr;
  std::string rivalId_;
  Handle<const ObjectTemplate> nodePrefab_;
  Handle<SceneObject> nodesContainer_, connectionsContainer_;
};

}  // namespace vorn
