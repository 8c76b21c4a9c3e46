// Personal tournaments. Who meets the player in his room, when they fight and what they win follows
// from the tournament's id, so only his own fights are kept.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "records/net/contest.h"
#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;

commands::RespStartPersonalTournament StartTournament(ServedPlayer& player,
                                                      const std::string& contestTemplateId);
// For his next few battles on the ladder.
void ScoreInTournament(ServedPlayer& player, int32_t honourWon);
// Tells him what has happened in his room since he was last told, and gives him his prize.
void AdvanceTournament(ServedPlayer& player);
std::optional<model::ContestTO> DescribeTournament(ServedPlayer& player);  // none without one

}  // namespace vorn
