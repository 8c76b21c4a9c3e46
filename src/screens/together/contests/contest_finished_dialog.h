// How a contest with places has ended for the user, ui/together/contests/finished: his place, or
// that of his alliance, and what it earns.
#pragma once

#include <vector>

#include "screens/together/contests/contest_dialogs.h"

namespace vorn {

class Label;
class ResourceAmountSymbol;

class ContestFinishedDialog : public ContestStageDialog {
 public:
  void Setup(ContestStageBase& stage) override;

  void Declare(Settings& settings) override;

 private:
  void LeaderboardClicked();

  Handle<Label> victorOrLostTitle_, positionLabel_;
  std::vector<Handle<ResourceAmountSymbol>> resourceBars_;
  Handle<SceneObject> earnedHolder_, victoryVfx_;
  ContestStageBase* stage_ = nullptr;
};

}  // namespace vorn
