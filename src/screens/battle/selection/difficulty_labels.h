// How hard a battle is for the user, in words and colour.
#pragma once

#include "records/forward.h"

namespace vorn {

class Label;

// Shows the power that a battle asks for. With `useMax` it is compared with the strongest squad
// that the user could field, else with the one he has chosen. Gives the difficulty; null, and then
// only the bare number is shown, when the config has none for it.
const config::BattleDifficultyTemplate* ShowDifficulty(float power, bool useMax, Label& powerLabel,
                                                       Label& nameLabel);

}  // namespace vorn
