/*
 * Turns changes in the player's own membership into dialogs, which wait in the session's queues
 * until he can be told. Some come from notifications, picked out by ConnectMembershipNotices and
 * sorted by QueueNotice; others follow from what he does himself and are queued by the Tell
 * functions, or by LeaveAndTell once the server has answered. Time passes between queueing and
 * showing, so the callbacks hold copies or shared pointers, and some look at the membership again.
 */
#include "screens/together/alliance/notices/membership_notices.h"

#include <memory>
#include <utility>

#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/notifications/alliance_membership_notification.h"
#include "model/notifications/notifications_manager.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/membership_commands.h"
#include "screens/together/alliance/notices/alliance_role_change_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

using News = std::shared_ptr<const AllianceMembershipNotification>;

// A role is worth telling while no later news has replaced it and he is still in the alliance that
// gave it. If he has moved to another since, the ids differ and the news is dropped.
bool HasThatRole(const AllianceMembershipNotification& news) {
  const Alliance* alliance = User().GetAlliance();
  return !news.supersededBy && alliance && alliance->Id() == news.Membership()->allianceId;
}

void Show(const AllianceMembershipNotification& news) {
  using Notice = AllianceMembershipNotification::Notice;
  const model::AllianceMembershipRequestTO& change = *news.Membership();
  // The role change is the one checked here. ShowJoined looks for itself whether he is still in,
  // and the news of a kick brings its own name and flag, as he is out.
  switch (news.GetNotice()) {
    case Notice::None:
      break;
    case Notice::Joined:
      AllianceRoleChangeDialog::ShowJoined(change);
      break;
    case Notice::RoleChanged:
      if (HasThatRole(news)) AllianceRoleChangeDialog::ShowRoleChanged(change);
      break;
    case Notice::Declined:
      BasicDialog::Explain(Lang::Tran("alliance-declined-title", "Membership Declined"),
                           Lang::Tran("alliance-declined-headline", "Sorry!"),
                           news.Tran("alliance-declined-dialog",
                                     "You were declined to join [allianceName]...\n\"[comment]\""));
      break;
    case Notice::Kicked:
      AllianceRoleChangeDialog::ShowKicked(change.allianceName, change.allianceFlag.get(),
                                           change.comment);
      break;
  }
}

void QueueNotice(SessionCallbackQueues& queues, const News& news) {
  using Notice = AllianceMembershipNotification::Notice;
  if (news->GetNotice() == Notice::None) return;
  // The callback shares ownership of the notification, which keeps it alive until it has been
  // shown.
  const auto tell = news->Told().Await([news] { Show(*news); });
  // Who was thrown out hears of it at home, and in peace.
  news->GetNotice() == Notice::Kicked ? queues.QueueCanvas(tell) : queues.QueueNonBattle(tell);
}

// Name and flag are taken by value: the routine goes on after its caller has returned, and
// references to the caller's variables would dangle by then.
FrameRoutine TellWhenLeft(VornServiceResult leaving, std::string allianceName,
                          veskel::Box<config::AllianceFlag> flag) {
  co_await leaving.Wait();
  const VornServiceResp* resp = leaving.Response();
  // Without an answer, or with a refusal, it isn't certain that he has left, so nothing is shown.
  if (!resp || WasRefused(*resp)) co_return;
  Session::Instance().Queues().QueueCanvas(
      [allianceName, flag] { AllianceRoleChangeDialog::ShowLeave(allianceName, flag.get()); });
}

}  // namespace

void ConnectMembershipNotices(Session& session) {
  session.Listen(
      session.Online().Context().Notifications().added, [&session](const NotificationBase& each) {
        // Notifications of other kinds arrive through the same event, and the cast gives null for
        // them. It starts from a shared pointer because the queued callback has to own the news.
        const auto news = std::dynamic_pointer_cast<const AllianceMembershipNotification>(
            each.shared_from_this());
        if (news) QueueNotice(session.Queues(), news);
      });
}

void TellOfRequest(const Alliance& alliance) {
  if (alliance.info.type == AllianceType::Open) return;  // he is in at once, and hears of that
  // He may have been let in before the queue gets this far; the notice that his application is
  // under review would then be out of date.
  Session::Instance().Queues().QueueCanvas([name = alliance.Name(), flag = alliance.info.flag] {
    if (!User().InAlliance()) AllianceRoleChangeDialog::ShowRequest(name, flag.get());
  });
}

void TellOfFounding() {
  Session::Instance().Queues().QueueCanvas([] {
    // A request made up for the occasion, with the role alone: ShowJoined knows the founder by it.
    model::AllianceMembershipRequestTO founding;
    founding.role = GetRoleId(Data(), GetCreatorRole(Data()));
    AllianceRoleChangeDialog::ShowJoined(founding);
  });
}

void LeaveAndTell(const std::string& successorKing) {
  const Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  // Copied before the command is enqueued, since the notice is shown after the answer, when the
  // alliance is no longer his.
  std::string name = alliance->Name();
  veskel::Box<config::AllianceFlag> flag = alliance->info.flag;
  Online().routines.Start(TellWhenLeft(LeaveAllianceCommand::Enqueue(Online(), successorKing),
                                       std::move(name), std::move(flag)));
}

}  // namespace vorn
