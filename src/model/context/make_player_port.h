// Answers the questions that the config's handles ask about the player.
#pragma once

#include "config/access/player_port.h"

namespace vorn {

class ModelContext;

// About the user of this context, which outlives the port.
PlayerPort MakePlayerPort(ModelContext& context);

}  // namespace vorn
