// Which class a message becomes, by its type.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>

#include "model/notifications/notification_base.h"

namespace vorn {

class NotificationKinds {
 public:
  template <class Kind>
  void Register(commands::NotificationType type) {
    makers_[type] = [](ModelContext& context, commands::NotificationTO& to) {
      return Kind::IsComplete(to) ? std::make_shared<Kind>(context, std::move(to)) : nullptr;
    };
  }

  // Null, with a warning, for a type without a class and for a message without its payload.
  std::shared_ptr<NotificationBase> Create(ModelContext& context,
                                           commands::NotificationTO to) const;

  // Every kind that the client knows.
  static const NotificationKinds& All();

 private:
  using Maker =
      std::function<std::shared_ptr<NotificationBase>(ModelContext&, commands::NotificationTO&)>;
  std::map<commands::NotificationType, Maker> makers_;
};

}  // namespace vorn
