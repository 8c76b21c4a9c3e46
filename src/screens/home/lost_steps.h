// What the player did last, and the servers wouldn't have any more; see UnsentSteps.
#pragma once

namespace vorn {

void TellOfLostSteps();  // at home, once

}  // namespace vorn
