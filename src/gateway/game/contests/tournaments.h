// Personal tournaments. Real players who enter at about the same time meet in one room, and the
// gateway's own fill it up: who they are, when they fight and what they win follows from its id.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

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
// If he is in that one; he may then enter the next.
void LeaveTournament(ServedPlayer& player, const std::string& id);
// The real players of his room, with himself.
std::vector<std::string> ListTournamentRoom(const ServedPlayer& player);

}  // namespace vorn
