/*
 * Puts a request for membership in a chat line, taps an answer, and changes the circumstances
 * before the answer is confirmed. Either the player loses the rank that lets him answer or the
 * request is cancelled. The request must stay unanswered both times, but a dialog remains only
 * when the lost rank is the reason.
 */
#include "screens/together/chat/chat_alliance_request_item.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/chat/chats_manager.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/user_profile.h"
#include "records/support/text_records.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// While he is asked whether he means it, he may lose his rank, and the other one may think better.
TEST(ChatAllianceRequestItem, AnswersOnlyWhatIsStillHisToAnswer) {
  UiScene scene;
  const auto role = [](std::string_view id) { return Data().GetAllianceRoleConfigById(id); };
  Alliance& alliance = Online().Context().Alliances().GetOrCreate("watch", "Harbour Watch");
  User().JoinAlliance(alliance, role("officer"));
  // The player and the alliance are the same in each notification, so a cancellation under another
  // id still concerns the request told before.
  const auto tell = [&](const std::string& id, const std::string& status) {
    Online().Context().Notifications().Add(
        FromText<commands::NotificationTO>(
            "id: '" + id + "' type: NotificationType_AllianceMembership membership { " +
            "clide: 'fenn' playerName: 'Fenn' allianceId: 'watch' status: " + status + " }"),
        NotificationPeriod::Live);
  };
  const ChatChannel& requests =
      Online().Context().Chat().GetScopeChannel(ChatScope::AllianceNotification);
  // Each answer has its own question, and the button that confirms it has a different name in
  // each.
  const std::pair<std::string, const char*> answers[] = {{"approveButton", "first"},
                                                         {"declineButton", "submit"}};
  for (const auto& [answer, confirm] : answers) {
    for (const bool isDemoted : {true, false}) {
      tell(answer + (isDemoted ? "1" : "2"), "AllianceMembershipStatus_Requested");
      // The newest entry of the channel should be the request just told. The cast gives null for
      // any other kind, which the assertion catches.
      const auto request =
          std::dynamic_pointer_cast<AllianceMembershipNotification>(requests.Chats().back());
      ASSERT_TRUE(request);
      SceneObject& line = scene.Show(R"(<use template="ui/together/chat/request" width="400"/>)");
      line.Get<ChatAllianceRequestItem>()->Set(request);
      scene.RunSeconds(1);
      scene.Tap(answer);
      scene.RunSeconds(1);
      if (isDemoted) {
        User().AllianceMembership()->SetRole(role("member"));
      } else {
        tell(answer + "3", "AllianceMembershipStatus_Cancelled");
      }
      // The question was asked while the answer was still allowed, so the check has to be made
      // again at this tap.
      scene.Tap(confirm);
      scene.RunSeconds(1);
      EXPECT_FALSE(request->userResponded) << answer << isDemoted;
      EXPECT_EQ(scene.ui.HasDialog(), isDemoted) << "he is told why";

      scene.ui.CloseAllDialogs();
      line.DestroyNow();
      // Gives the rank back, or the next round would begin with a player who may not answer at
      // all.
      User().AllianceMembership()->SetRole(role("officer"));
      scene.RunSeconds(1);
    }
  }
}

}  // namespace
}  // namespace vorn
