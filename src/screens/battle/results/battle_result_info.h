// The base of what a result screen is put together from: parts that tell how a battle went. Each
// fills itself from the primary world when it is created, and stays as its template made it in a
// world without a battle.
//
//   <label style="title"><BattleResultInfoResult/></label>
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class BattleDirector;

// The battle's own, also where that of its replay is given.
const BattleDirector& BattleOf(const BattleDirector& director);
// On the attack; also while he watches it again.
bool HasUserJustFought(const BattleDirector& director);

class BattleResultInfo : public Component {
 protected:
  virtual void Setup(const BattleDirector& director) = 0;

 private:
  void OnCreated() override;
};

}  // namespace vorn
