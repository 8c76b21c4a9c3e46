// What the gateway's own players do: requests like those of anybody, each at its time. There is no
// thread and no timer. Whoever's request comes next has those applied first that are due.
#pragma once

#include <chrono>
#include <string>

#include "records/gateway/game.h"

namespace vorn {

class ServedPlayer;

// The `player` is the one by whose doing it has come about.
void PlanRequest(ServedPlayer& player, const std::string& clide, std::chrono::seconds delay,
                 commands::VornServiceReq request);

void CarryOutPlans(ServedPlayer& player);

}  // namespace vorn
