// News: what somebody is told unasked. It goes with the reply to his next batch; what he has
// missed, and the past that his chat is rebuilt from, with the reply to a sync. Rewards are news
// that waits in the account until he takes it, see grants.h.
#pragma once

#include <string>
#include <vector>

#include "records/gateway/game.h"
#include "records/net/base_ops.h"
#include "records/net/envelope.h"

namespace vorn {

class ServedPlayer;

// All news of all players is stamped by this one clock, so a client needs to say only up to when he
// has been told. [Unix ms]
int64_t StampNews(ServedPlayer& player);

// The `player` is the one by whose doing it has come about. Its time is set here, and its id, which
// this gives.
//
//   Tell(player, {.notification = {{.type = NotificationType::Chat, .chat = line}},
//                 .allianceId = alliance.info->id});
std::string Tell(ServedPlayer& player, gateway::News news);
// What is told of his deed holds for the time when it arrives. That may be later than the deed.
int64_t TimeForOthers(const ServedPlayer& player);
// To him alone, in the gateway's own words.
void TellInWords(ServedPlayer& player, std::string text);

// Only what a batch says that he has heard counts as told: the reply that had it may be lost for
// good. Comes before the batch is applied.
void TakeAcknowledgement(ServedPlayer& player, const commands::BatchReq& batch);

// Nothing with a batch of the login, when the client has no player to tell it to.
void AddNews(ServedPlayer& player, const commands::BatchReq& batch, commands::BatchResp& reply);
void AddNews(ServedPlayer& player, commands::RespSync& sync);  // which has its player already

// Two channels of an alliance are for those of its members who have a say in it.
bool IsForLords(model::ChatTO::Scope scope);
bool HearsLords(const ServedPlayer& player);

// The lines of a channel that he may read, in their order. The page counts from the newest back.
std::vector<commands::NotificationTO> ListChat(ServedPlayer& player,
                                               const commands::ReqGetChat& page);

}  // namespace vorn
