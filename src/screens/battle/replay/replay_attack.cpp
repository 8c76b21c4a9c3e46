/*
 * Hands a wish for a replay to the scene transitions, along with a function that explains a
 * failure to the player. That function holds no state of its own, so it works whatever has become
 * of the dialog that asked.
 */
#include "screens/battle/replay/replay_attack.h"

#include <string>
#include <utility>

#include "foundation/text/lang.h"
#include "net/commands/battle/replay_attack_command.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// One key yields three texts: "replayattack-fail" is the body, "replayattack-fail-title" the title
// and "replayattack-fail-headline" the headline. A new kind of failure thus needs all three in the
// translations, or the English defaults here are used.
void ShowReplayFailure(const char* type, const std::string& key, std::string_view body) {
  BasicDialog::Show({.body = Lang::Tran(key, body),
                     .title = Lang::Tran(key + "-title", "Replay"),
                     .headline = Lang::Tran(key + "-headline", "Sorry!"),
                     .type = type});
}

void TellWhyNoReplay(ReplayFailure failure) {
  constexpr char kTooOld[] = "Replay is no longer available.";
  switch (failure) {
    case ReplayFailure::Offline:
      OfflineUtils::ShowOfflineDialog();
      return;
    case ReplayFailure::General:
      return ShowReplayFailure(BasicDialog::DialogType::TwoButtons, "replayattack-fail",
                               "Sorry, there was a problem getting the replay");
    // Both mismatches share one default text but have keys of their own, so translations can tell
    // them apart.
    case ReplayFailure::RulesMismatch:
      return ShowReplayFailure(BasicDialog::DialogType::OneButton, "replayattack-fail-cms",
                               kTooOld);
    case ReplayFailure::EngineMismatch:
      return ShowReplayFailure(BasicDialog::DialogType::OneButton, "replayattack-fail-engine",
                               kTooOld);
  }
}

}  // namespace

void StartReplayAttack(ReplayWish wish) {
  // The wish was passed by value, so its id and callback can be moved on without touching anything
  // of the caller's.
  Scenes().GoToReplay({.replayId = std::move(wish.id),
                       .onFinishedReplay = std::move(wish.onFinishedReplay),
                       .allowSharing = wish.allowSharing,
                       .recordScreen = wish.recordScreen},
                      TellWhyNoReplay);
}

}  // namespace vorn
