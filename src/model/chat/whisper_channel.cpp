/*
 * Extends a chat channel with what is known of the partner, looked up by his id among the members
 * of the user's alliance. Name, flag and last activity are asked for anew on each call, so they
 * follow changes in the alliance. If he isn't found there, the member last seen is used, then what
 * the channel itself holds.
 */
#include "model/chat/whisper_channel.h"

#include <utility>

#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/profile/player_name.h"
#include "records/net/social_ops.h"

namespace vorn {

WhisperChannel::WhisperChannel(ModelContext& context, std::string clide, std::string playerName)
    : ChatChannel(context, ChatScope::Whisper),
      clide_(std::move(clide)),
      playerName_(std::move(playerName)) {
  const AllianceMember* member = FindMember();
  if (playerName_.empty() && member) playerName_ = member->name;
}

const AllianceMember* WhisperChannel::FindMember() const {
  const Alliance* alliance = GetUserAlliance(Context());
  // A failed lookup leaves the remembered member in place, so only a new hit replaces it.
  if (const AllianceMember* present = alliance ? alliance->Members().Find(clide_) : nullptr) {
    member_ = present;
  }
  return member_;
}

DateTime WhisperChannel::LastActivity() const {
  const AllianceMember* member = FindMember();
  // For a partner who was never found this is the earliest time, which makes SecondsSinceActivity
  // very large.
  return member ? member->lastActivity : kMinDateTime;
}

void WhisperChannel::PopulateSendReqScope(commands::ReqSendChat& req) const {
  ChatChannel::PopulateSendReqScope(req);
  req.targetClide = clide_;
}

std::string WhisperChannel::GetChannelName() const {
  const AllianceMember* member = FindMember();  // he may have taken another name since
  return ShownName(member && !member->name.empty() ? member->name : playerName_);
}

const config::PersonalFlag* WhisperChannel::GetPersonalFlag() const {
  const AllianceMember* member = FindMember();
  if (member && member->flag) return member->flag.get();
  // Without a member's flag, the first line of his own that carries one supplies it; the user's
  // lines are skipped by the sender's id.
  for (const auto& item : Chats()) {
    const model::ChatTO* line = item->Source().chat.get();
    if (line && line->senderClide == clide_ && line->flag) return line->flag.get();
  }
  return nullptr;
}

float WhisperChannel::SecondsSinceActivity() const {
  return std::chrono::duration<float>(Context().Now() - LastActivity()).count();
}

}  // namespace vorn
