/*
 * Checks that the battle may be shared, asks for a message and sends both to the chat. Whichever
 * way it ends, the outcome goes to the caller's callback.
 */
#include "screens/battle/replay/share_replay.h"

#include "engine/widgets/controls/text_input.h"
#include "foundation/text/lang.h"
#include "model/chat/replay_sharing.h"
#include "net/commands/chat/chat_commands.h"
#include "screens/shared/toasts/alert_toast.h"
#include "session/session.h"
#include "ui/dialogs/message_entry_dialog.h"

namespace vorn {
namespace {

constexpr float kToastSeconds = 10;

}  // namespace

void StartShareReplay(const model::BattleResultTO& battle,
                      std::function<void(bool shared)> onEnded) {
  // Copies of the battle and the callback are kept, as the dialog finishes after this function has
  // returned and the caller's own may be gone.
  const auto post = [battle, onEnded](MessageEntryDialog& dialog) {
    // Nothing is sent unless the player submitted the dialog. A send that reports failure counts
    // as not shared, just like a cancelled dialog.
    const bool shared = dialog.Submitted() && SendChatCommand::ShareReplay(
                                                  Online(), battle, GetReplayScope(User(), battle),
                                                  dialog.Input().Text());
    if (shared) {
      AlertToast::AddToRootUI(Lang::Tran("replay-share-shared", "Shared replay to Kingdom Chat"),
                              kToastSeconds);
    }
    if (onEnded) onEnded(shared);
  };
  MessageEntryDialog* dialog = CanShareReplay(User(), battle)
                                   ? MessageEntryDialog::ShareReplay(
                                         {.title = Lang::Tran("replay-share-title", "Share replay"),
                                          .callToAction = Lang::Tran("replay-share-cta", "Share"),
                                          .finished = post})
                                   : nullptr;
  if (dialog) {
    // The message is optional: an empty one can be submitted.
    dialog->minLength = 0;
  } else if (onEnded) {
    // Reached when sharing isn't allowed and also when no dialog could be opened, so the caller
    // isn't left waiting.
    onEnded(false);
  }
}

}  // namespace vorn
