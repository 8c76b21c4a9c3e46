// Keeps every input of a battle, and writes the recording from which it can be played again.
#pragma once

#include <vector>

#include "records/forward.h"
#include "sim/battle/inputs/input_provider.h"

namespace vorn {

// Hears of the inputs of each tick that has any, before and after they take effect.
class BaseInputRecorder : public TileWorldComponent {
 public:
  virtual void InputsPreApply(InputList) {}
  virtual void InputsPostApply(InputList) {}
};

class InputRecorder : public BaseInputRecorder {
 public:
  void InputsPreApply(InputList inputs) override;
  // Also those that were refused, but none that follows the battle's end in its tick.
  InputList Inputs() const { return inputs_; }

  void PopulateToTO(model::BattleReplayTO& replay) const;
  // The recording, who fought, what was taken and who won. The rest is the setup's to add.
  void PopulateToTO(model::BattleResultTO& result) const;

 private:
  std::vector<const model::PlayerInputTO*> inputs_;
};

// The user's points in the running event before and after the world's battle.
void PopulateEventPoints(model::BattleResultTO& result, const TileWorld& world);

}  // namespace vorn
