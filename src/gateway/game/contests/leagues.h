// The leagues of the alliances: four of them, and a war in each round. The rivals are alliances of
// the gateway's own players, each league's for itself.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "gateway/game/contests/wars.h"
#include "records/net/contest.h"
#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;

commands::RespStartKingdomLeague StartLeague(ServedPlayer& player,
                                             const std::string& contestTemplateId);
// Tells him of the league and its wars. At its end the members get their prizes, and the alliance
// rises or falls. Where one of the gateway's own players leads, the next league begins by itself.
void AdvanceLeague(ServedPlayer& player);
// His alliance's league and the war that is on, or was last. Empty without one.
std::vector<model::ContestTO> DescribeLeague(ServedPlayer& player);

// The round that is on at his time; none outside the rounds.
std::optional<War> FindWar(ServedPlayer& player);
// A member of his alliance goes. If that is in the middle of a war, he fights for no other yet.
void LeaveWar(ServedPlayer& player, const std::string& clide);
// His points are gone with him: the others hear how their war stands now.
void TellOfWarAfterLeave(ServedPlayer& player, gateway::AllianceRecord& alliance);
// Whether the war lasts in which an attack began at that time.
bool IsWarFought(ServedPlayer& player, int64_t since);
// It takes a strike.
void BeginWarAttack(ServedPlayer& player, const commands::PlayerToAttackTO& attack);
// It scores nothing, and gives false, if the war is over by now. Either way he hears how he stands.
bool FinishWarAttack(ServedPlayer& player, const std::string& battleId, bool won);
// How he stands in the war. His client counts an attack as soon as it asks for it.
void TellOfOwnPart(ServedPlayer& player);

}  // namespace vorn
