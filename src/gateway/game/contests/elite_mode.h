// The elite mode: each day costs honour, and whoever has too little for it drops out.
#pragma once

#include <string>

#include "records/forward.h"
#include "records/net/contest.h"
#include "records/net/social_ops.h"

namespace vorn {

class ServedPlayer;

commands::RespStartEliteMode StartEliteMode(ServedPlayer& player,
                                            const std::string& contestTemplateId);
// Ends the days that are over by now, and tells him.
void AdvanceEliteMode(ServedPlayer& player);
// The day that somebody is in; 0 for who is in none, or has yet to hear how his last one ended.
int32_t GetEliteDay(ServedPlayer& player, const gateway::Account& of);

// The honour for a day is taken once: with the client, when he has heard that it is over, or else
// at the next login.
void PayForEliteDay(ServedPlayer& player, const commands::ReqReconcileEliteStage& day);
void PayForEliteDays(ServedPlayer& player);

}  // namespace vorn
