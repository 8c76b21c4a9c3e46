// A battle in a list: won or lost, when, and against whom.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "records/forward.h"

namespace vorn {

class BooleanSwitcher;
class Label;
class Sprite;
class Widget;

// The other side of one of the user's own attacks, or of an attack on him.
std::string NameOfOpponent(const model::BattleResultTO& battle, bool isAttack);

class BattleLogItem : public Component {
 public:
  void Populate(const model::BattleResultTO& battle, bool isAttack);
  void ShowSelected(bool selected, std::function<void()> onClick);  // for a list to choose from

  void Declare(Settings& settings) override;

 private:
  Handle<Sprite> statusIcon_;
  Handle<Label> statusName_, attackTime_, opponentName_;
  Handle<BooleanSwitcher> victorySwitch_;
  std::vector<Handle<Widget>> recolouredWidgets_;
  Color victoryColour_, defeatColour_;
};

}  // namespace vorn
