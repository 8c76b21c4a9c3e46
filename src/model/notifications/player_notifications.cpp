/*
 * Applies the news that concerns the player alone to the parts of his profile, and puts attacks
 * and operators' messages before him. The manager reaches these classes through the kinds
 * registered at the end, and each then acts from the hook that it overrides. Battle results and
 * system messages act in every period, the rest only on live messages. Texts go out through the
 * manager's events or PlayerUi, not from here directly.
 */
#include "model/notifications/player_notifications.h"

#include "foundation/text/lang.h"
#include "model/contests/told_result.h"
#include "model/context/model_context.h"
#include "model/context/player_ui.h"
#include "model/notifications/notification_kinds.h"
#include "model/notifications/notifications_manager.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_name.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"

namespace vorn {
namespace {

using commands::NotificationTO;

class BattleResultNotification : public NotificationOf<&NotificationTO::battleResult> {
 public:
  using NotificationOf::NotificationOf;
  std::optional<ToastTexts> GetToastTexts() const override {
    return ToastTexts{Lang::Tran("attacked.notification", "You were attacked!"),
                      ShownName(Payload().attackerName)};
  }

 private:
  void OnAdded(NotificationPeriod period) override {
    // The battle is recorded in every period, but only a live one raises a toast. Recording comes
    // first, so whoever hears the toast finds the battle there.
    User().Records().AddDefenceBattle(Payload());
    if (period == NotificationPeriod::Live) {
      Context().Notifications().toastWanted.Raise(*GetToastTexts());
    }
  }
};

// Shows a text from the operators once the home base is next free for it: as a dialog for the
// scope Prompt, as an alert for Toast. The message's timestamp is what ToldResult compares to know
// whether the player has been told.
class SystemMessageNotification : public NotificationOf<&NotificationTO::systemMessage> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAdded(NotificationPeriod) override {
    using Scope = commands::SystemMessageTO::Scope;
    const bool isPrompt = Payload().scope == Scope::Prompt;
    // An alert may overtake a dialog that still waits, so each kind has its own.
    const ToldResult told(User(),
                          isPrompt ? RoosterType::MessageToldTime : RoosterType::AlertToldTime,
                          UnixMsToDateTime(Source().timestamp));
    // Every sync brings the history again, so a historic message goes on only while it is untold.
    // Live and missed ones pass without this test.
    if (IsHistoric() && !told.IsUntold()) return;
    // A message that expires at this very moment counts as over. The test is made when the message
    // is applied, not when the queued text is shown.
    if (Context().Now() >= UnixMsToDateTime(Payload().expiry)) return;
    const std::string& key = Payload().langKey;  // without one a server has written it for him
    const std::string text =
        key.empty() ? Payload().fallbackText : Lang::Tran(key, Payload().fallbackText);
    if (text.empty()) return;

    // Any scope other than Prompt and Toast ends here, with nothing queued.
    if (!isPrompt && Payload().scope != Scope::Toast) return;
    // The text is captured by value and the context by reference, since this notification may be
    // gone by the time the closure runs. Capturing `this` would need a shared pointer as well.
    const auto tell = told.Await([&context = Context(), isPrompt, text] {
      isPrompt ? context.Ui().ShowMessage(text) : context.Notifications().alertWanted.Raise(text);
    });
    using Priority = PlayerUi::Priority;
    User().QueueHomeBase(tell, {}, isPrompt ? Priority::Standard : Priority::CoversNothing);
  }
};

class ShieldChangedNotification : public NotificationOf<&NotificationTO::shieldChanged> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    // An expiry of 0 or less leaves the recorded one as it was.
    if (Payload().shieldExpiry <= 0) return;
    User().Records().shieldExpiryTime = UnixMsToDateTime(Payload().shieldExpiry);
  }
};

class TimelineBundlesChangeNotification
    : public NotificationOf<&NotificationTO::timelineBundlesChange> {
 public:
  using NotificationOf::NotificationOf;
  // Hides the check of the base, which tests the outer field alone. Register() calls IsComplete()
  // on the kind itself and so finds this one; without the inner test OnAddedLive() could
  // dereference an empty `timelineStatuses`.
  static bool IsComplete(const NotificationTO& to) {
    return to.timelineBundlesChange && to.timelineBundlesChange->timelineStatuses;
  }

 private:
  void OnAddedLive() override {
    User().Timelines().PopulateFromTO(Payload().timelineStatuses->statuses);
  }
};

class StatChangeNotification : public NotificationOf<&NotificationTO::statChange> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override { User().Stats().PopulateFromTO(Payload().stats); }
};

class MachineLearnedRecommendationBundleNotification
    : public NotificationOf<&NotificationTO::machineLearnedRecommendationBundle> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    User().RecommendedBundles().SetBundleIdFromServer(Payload().recommendedBundleId,
                                                      Payload().recommendationStartTime);
  }
};

}  // namespace

// The classes above are local to this file, so they have to be registered here. A new kind needs
// its line too, or Create() warns and drops its messages.
void RegisterPlayerNotifications(NotificationKinds& kinds) {
  using Type = commands::NotificationType;
  kinds.Register<BattleResultNotification>(Type::BattleResult);
  kinds.Register<SystemMessageNotification>(Type::SystemMessage);
  kinds.Register<ShieldChangedNotification>(Type::ShieldChanged);
  kinds.Register<TimelineBundlesChangeNotification>(Type::TimelineBundlesChange);
  kinds.Register<StatChangeNotification>(Type::StatChange);
  kinds.Register<MachineLearnedRecommendationBundleNotification>(
      Type::MachineLearnedRecommendationBundle);
}

}  // namespace vorn
