// How near the player is to his next squad, which the power of all his troops earns him; and that
// he has just got one.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class BarSymbol;
class Label;

class SquadUnlockPanel : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;

  Handle<Label> combinedPowerLabel_, unlocksAtLabel_;
  Handle<Label> reachedAtLabel_;  // where the bar begins
  Handle<BarSymbol> progressBar_;
};

class SquadUnlockConfirmation : public Component {
 public:
  void Refresh();
  void Close();

  void Declare(Settings& settings) override;

 private:
  Handle<Label> squadCountLabel_;
};

}  // namespace vorn
