// While a player is away the gateway's opponents attack him. These are real battles, fought when he
// comes back and dated to when they would have been. He is told of them as news, takes the losses
// into account himself, and finds them in his log.
#pragma once

namespace vorn {

class ServedPlayer;

// For when he comes back, at a login or after a long pause. He is left alone for the first hours,
// before the end of the tutorial and under his shield.
void AttackWhileAway(ServedPlayer& player);

}  // namespace vorn
