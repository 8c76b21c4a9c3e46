// What follows when the player takes the offer on the selector's button: warnings, the troop or the
// price that is asked for, and at last the step itself. It needs the selector no more.
#pragma once

namespace vorn {

class PowerCoreChoice;

void AcceptOffer(const PowerCoreChoice& choice);

}  // namespace vorn
