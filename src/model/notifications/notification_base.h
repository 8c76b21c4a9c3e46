// One piece of news from the server. Each kind is a class that applies its payload to the player,
// the alliance or the chat. Whoever keeps one beyond its dispatch shares it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "model/notifications/notification_period.h"
#include "records/net/notification.h"

namespace vorn {

class ModelContext;
class UserProfile;

struct ToastTexts {
  std::string title;
  std::string subtitle;
};

class NotificationBase : public std::enable_shared_from_this<NotificationBase> {
 public:
  NotificationBase(ModelContext& context, commands::NotificationTO to);
  virtual ~NotificationBase() = default;
  NotificationBase(const NotificationBase&) = delete;
  NotificationBase& operator=(const NotificationBase&) = delete;

  const commands::NotificationTO& Source() const { return source_; }
  const std::string& Id() const { return source_.id; }  // empty for one made on this device

  bool TimeStampKnown() const { return timeStampKnown_; }
  DateTime Timestamp() const { return timestamp_; }
  // "5m ago". Empty within the first minute, and when the time is unknown or absurd.
  std::string GetTimeAgo() const;

  // Applies it. Only the dispatcher calls this, and only with a user.
  void Dispatch(NotificationPeriod period);
  // None for a chat line that this device made up.
  std::optional<NotificationPeriod> Period() const { return period_; }

  // None for a kind that has nothing to say in a toast.
  virtual std::optional<ToastTexts> GetToastTexts() const { return std::nullopt; }

  // A later one that has made this obsolete; screens hide it then.
  std::shared_ptr<const NotificationBase> supersededBy;

 protected:
  // A kind overrides the first to act in every period, else some of the others.
  virtual void OnAdded(NotificationPeriod period);
  virtual void OnAddedLive() {}
  virtual void OnAddedAtSync() {}
  virtual void OnAddedHistoric() {}

  ModelContext& Context() const { return context_; }
  UserProfile& User() const;  // during the dispatch
  bool IsHistoric() const { return period_ == NotificationPeriod::Historic; }

  void SetTimestamp(int64_t unixMs);  // 0 or less: unknown

 private:
  ModelContext& context_;
  const commands::NotificationTO source_;
  DateTime timestamp_ = kMinDateTime;
  bool timeStampKnown_ = false;
  std::optional<NotificationPeriod> period_;
};

// The base of the kind whose payload is that field of the message.
template <auto payload, class Base = NotificationBase>
class NotificationOf : public Base {
 public:
  using Base::Base;

  // Only a message that passes becomes a notification. A kind that needs more hides this.
  static bool IsComplete(const commands::NotificationTO& to) {
    return static_cast<bool>(to.*payload);
  }
  const auto& Payload() const { return *(this->Source().*payload); }
};

}  // namespace vorn
