// The user's private chat with one other player.
#pragma once

#include <string>

#include "model/chat/chat_channel.h"

namespace vorn {

class AllianceMember;

class WhisperChannel : public ChatChannel {
 public:
  // Without a name the partner goes by that of the member.
  WhisperChannel(ModelContext& context, std::string clide, std::string playerName);

  const std::string& Clide() const { return clide_; }
  // When the partner was last online; only known of members of the user's alliance.
  DateTime LastActivity() const;

  void PopulateSendReqScope(commands::ReqSendChat& req) const override;
  std::string GetChannelName() const override;
  const config::PersonalFlag* GetPersonalFlag() const override;
  float SecondsSinceActivity() const override;

 private:
  std::string Key() const override { return clide_; }
  const AllianceMember* FindMember() const;

  const std::string clide_;
  std::string playerName_;
  mutable const AllianceMember* member_ = nullptr;  // stays known when one of the two leaves
};

}  // namespace vorn
