// What a chat channel holds: a line, or the news of somebody's membership.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "model/notifications/notification_base.h"

namespace vorn {

using ChatScope = model::ChatTO::Scope;

class ChatItem : public NotificationBase {
 public:
  using NotificationBase::NotificationBase;

  virtual std::string GetBasicText() const = 0;  // plain, as for a preview
  virtual bool CanUseBbCode() const = 0;
  virtual const model::AllianceMembershipRequestTO* Membership() const { return nullptr; }
  // What it offers to do, such as showing a replay.
  virtual std::span<const veskel::Box<config::BaseAction>> Actions() const { return {}; }

 protected:
  std::shared_ptr<ChatItem> SharedItem();
  bool ScopeAllowsBbCode(ChatScope scope) const;
};

}  // namespace vorn
