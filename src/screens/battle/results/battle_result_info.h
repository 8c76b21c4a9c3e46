// The base of what a result screen is put together from: parts that tell how a battle went. Each
// fills itself from the primary world when it is created, and stays as its template made it in a
// world without a battle.
//
//   <label style="title"><BattleResultInfoResult/></label>
#pragma once

#include <cstdint>

#include "engine/scene/component.h"

namespace vorn {

class BattleDirector;

// A result screen also follows a replay, whose director has its own end and knows neither points
// nor stores. What the battle has brought, and when it ended, is asked of the battle's own:
const BattleDirector& BattleOf(const BattleDirector& director);
// Whether it concerns the user now: he was on the attack, and at most watches it again. What he
// has watched from the chat or the log doesn't.
bool HasUserJustFought(const BattleDirector& director);
// Points up to the event's end count, and none that came after it. They may have won the last that
// there was to win, so that by now the event is over for the user.
int32_t GetEventPointsWon(const BattleDirector& director);

class BattleResultInfo : public Component {
 protected:
  virtual void Setup(const BattleDirector& director) = 0;

 private:
  void OnCreated() override;
};

}  // namespace vorn
