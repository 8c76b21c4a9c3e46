// All that the log tells of one battle: the opponent, how it went, what it brought, who was there.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/net/model.h"

namespace vorn {

class ButtonSymbol;
class Label;
class ResourceAmountSymbol;
class TroopsDeployed;

class BattleLogDetail : public Component {
 public:
  void Populate(const model::BattleResultTO& battle, bool isAttack);

  void Declare(Settings& settings) override;

 private:
  void ShowResources(bool isAttack);
  void ShowReplay();
  void ShareReplay();

  Handle<Label> enemyName_, enemyAlliance_, destruction_, timeTaken_;
  std::vector<Handle<ResourceAmountSymbol>> resources_;  // what the attacker took from the stores
  Handle<SceneObject> noResources_;
  Handle<Label> fromStores_;             // in its place
  Handle<ResourceAmountSymbol> honour_;  // what the user won or lost of it
  Handle<TroopsDeployed> troopsDeployed_;
  Handle<ButtonSymbol> replayButton_, shareButton_;

  model::BattleResultTO battle_;
};

}  // namespace vorn
