#include "screens/home/news_toasts.h"

#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/notifications/alliance_membership_notification.h"
#include "model/notifications/notifications_manager.h"
#include "screens/battle/log/battle_log_dialog.h"
#include "screens/home/player_hud.h"
#include "screens/toasts/alert_toast.h"
#include "screens/toasts/toast.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

constexpr float kSystemMessageSeconds = 10;

// The only news of this kind is an attack on the player.
void ShowNewsToast(const ToastTexts& texts) {
  PlayerHud* hud = PlayerHud::Find();
  if (!hud) return Logger::WarnCh(LogChannels::Notification, "Failed to make toast");
  Toast& toast = hud->SpawnNotification();
  toast.SetTexts(texts.title, texts.subtitle);
  toast.SetAction([] { BattleLogDialog::Show(/*startWithDefence=*/true); });
}

// Other news of his membership shows in the alliance's own screens.
void TellIfDeclined(Session& session, const NotificationBase& news) {
  using Notice = AllianceMembershipNotification::Notice;
  const auto* membership = dynamic_cast<const AllianceMembershipNotification*>(&news);
  if (!membership || membership->GetNotice() != Notice::Declined) return;
  const BasicDialog::DialogData dialog{
      .body = membership->Tran("alliance-declined-dialog",
                               "You were declined to join [allianceName]...\n\"[comment]\""),
      .title = Lang::Tran("alliance-declined-title", "Membership Declined"),
      .headline = Lang::Tran("alliance-declined-headline", "Sorry!"),
      .type = BasicDialog::DialogType::OneButton,
      .buttons = {}};
  session.Queues().QueueNonBattle([dialog] { BasicDialog::Show(dialog); }, {},
                                  PlayerUi::Priority::Standard);
}

}  // namespace

void ConnectNewsToasts(Session& session) {
  NotificationsManager& news = session.Online().Context().Notifications();
  session.Listen(news.toastWanted, [&session](const ToastTexts& texts) {
    session.Queues().QueueCanvas([texts] { ShowNewsToast(texts); });
  });
  session.Listen(news.alertWanted, [&session](const std::string& text) {
    session.Queues().QueueCanvas([text] { AlertToast::AddToRootUI(text, kSystemMessageSeconds); });
  });
  session.Listen(news.added,
                 [&session](const NotificationBase& each) { TellIfDeclined(session, each); });
}

}  // namespace vorn
