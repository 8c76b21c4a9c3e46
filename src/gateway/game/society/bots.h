// How the gateway's own players answer what others do. They plan requests, see plans.h. They answer
// real players only, not one another.
#pragma once

#include <string>

#include "records/gateway/game.h"
#include "records/net/base_ops.h"

namespace vorn {

class ServedPlayer;

// In his language.
const std::string& TextFor(const ServedPlayer& player, const gateway::Saying& saying);
// What their alliances say of themselves is in his language, but for what somebody has changed.
void TranslateAllianceWords(ServedPlayer& player);
// Two who are in no alliance apply to one that he has founded.
void PlanApplications(ServedPlayer& founder, const gateway::AllianceRecord& alliance);
// An officer lets him in.
void PlanAnswer(ServedPlayer& applicant, const gateway::AllianceRecord& alliance);
// If the one who was approved is theirs he joins, and gives to what the alliance builds.
void PlanToJoin(ServedPlayer& player, const gateway::AllianceRecord& alliance,
                const std::string& approvedClide);
// Whoever of them was given a chest gives one like it in return.
void PlanThanks(ServedPlayer& giver, const commands::ReqGiftChest& gift);
// Somebody says something to a line in the alliance or to a whisper.
void PlanReply(ServedPlayer& speaker, const model::ChatTO& line);

}  // namespace vorn
