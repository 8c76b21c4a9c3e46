// A battle of a player whose program has ended, and who has come back too late to go on with it.
#pragma once

namespace vorn {

class ServedPlayer;

// At a login, and before the player catches up: that may settle what the battle counts for. The
// troops that he had landed fight to the end by themselves. It counts from the time when that was,
// and he is told what they have done. Only for his active battle in a war or a siege.
void FinishUnattended(ServedPlayer& player);

}  // namespace vorn
