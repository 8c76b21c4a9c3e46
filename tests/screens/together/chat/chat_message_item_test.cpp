/*
 * Attaches two actions to a chat line and notes which of them a tap runs. A line with a sender
 * runs only the replay, one without a sender runs both, and the replay loses its wish to be
 * recorded either way.
 */
#include "screens/together/chat/chat_message_item.h"

#include <gtest/gtest.h>

#include "records/config/action.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

// Another player's client may attach anything.
TEST(ChatMessageItem, RunsNothingOfAPlayersLineButABattleThatIsNotRecorded) {
  UiScene scene;
  std::string ran;
  Session::Instance().Actions().Register<config::GotoURLAction>(
      [&](const auto&) { ran += "url "; });
  Session::Instance().Actions().Register<config::ShowReplayAction>(
      [&](const config::ShowReplayAction& replay) {
        ran += replay.recordScreen ? "recorded " : "replay ";
      });
  auto& cell = *scene.Show(R"(<use template="ui/together/chat/offer"/>)").Get<ChatMessageItem>();
  const auto tapOffersOf = [&](const std::string& sender) {
    model::ChatTO said;
    said.senderClide = sender;
    config::ShowReplayAction replay;
    // Set in order to see it cleared: if it got through, the handler would write "recorded".
    replay.recordScreen = true;
    said.actions = {config::GotoURLAction(), replay};
    cell.Populate(ChatNotification::CreateLocal(Online().Context(), said));
    scene.RunFrames(2);
    scene.Tap("ctaButton");
    // Empties the note as well, so that the second call doesn't see what the first one ran.
    return std::exchange(ran, {});
  };
  EXPECT_EQ(tapOffersOf("stranger"), "replay ");
  EXPECT_EQ(tapOffersOf(""), "url replay ") << "the game's own";
}

}  // namespace
}  // namespace vorn
