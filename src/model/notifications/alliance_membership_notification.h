// Somebody has asked to join an alliance, was answered, has joined or left, or has another role. If
// it is the user, it changes the membership; of anybody else it is an item of the chat.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "model/chat/chat_item.h"
#include "model/contests/told_result.h"

namespace vorn {

class AllianceMembershipNotification
    : public NotificationOf<&commands::NotificationTO::membership, ChatItem> {
 public:
  AllianceMembershipNotification(ModelContext& context, commands::NotificationTO to);

  std::string GetBasicText() const override;
  bool CanUseBbCode() const override;
  const model::AllianceMembershipRequestTO* Membership() const override { return &Payload(); }

  // A text about it, with the players, their roles, the alliance and the comment filled in.
  std::string Tran(std::string_view id, std::string_view fallback) const;

  // What the user is to be told in a dialog, once it is dispatched. The past has one, too, if he
  // closed the game before he had seen it.
  enum class Notice : uint8_t { None, Joined, RoleChanged, Declined, Kicked };
  Notice GetNotice() const { return notice_; }
  ToldResult Told() const;

  // It is the answer to a request, or a request that the user has answered.
  bool userResponded = false;

 private:
  void OnAdded(NotificationPeriod period) override;

  void OnOwnChange(NotificationPeriod period);
  void OnApproved();
  void OnJoined(NotificationPeriod period);
  void OnRoleChanged();
  void JoinAlliance();
  Notice FindNotice(NotificationPeriod period) const;
  void SupersedeEarlierRoles();
  bool IsAboutUserAlliance() const;

  void OnChangeOfAnother();
  void AnswerRequest();
  void AddToChannel(ChatScope scope);
  void TryAddToChat();

  Notice notice_ = Notice::None;
};

}  // namespace vorn
