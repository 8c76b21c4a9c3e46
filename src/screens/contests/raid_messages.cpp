/*
 * Turns the status of a refused lock on a raid base into a dialog with one button, whose title and
 * body depend on the status.
 */
#include "screens/contests/raid_messages.h"

#include <string>

#include "foundation/text/lang.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

// The headline is the same for each status, so callers give only title and body. Both are taken by
// value and moved into the dialog.
BasicDialog* Tell(std::string title, std::string body) {
  return BasicDialog::Show({.body = std::move(body),
                            .title = std::move(title),
                            .headline = Lang::Tran("findplayer-raidlocked-headline", "Sorry!"),
                            .type = BasicDialog::DialogType::OneButton});
}

}  // namespace

BasicDialog* ShowSaveRefused(commands::LockAttemptStatus status) {
  if (status == commands::LockAttemptStatus::EXPIRED) {
    return Tell(Lang::Tran("saveraid-raidlocked-title", "Raid Base Time Out"),
                Lang::Tran("saveraid-raidlocked", "The lock timer on this base has expired."));
  }
  if (status == commands::LockAttemptStatus::ALREADY_LOCKED) {
    return Tell(
        Lang::Tran("findplayer-raidlocked-title", "Raid Base Locked"),
        Lang::Tran("findplayer-raidlocked", "This base is under attack by another player."));
  }
  if (status == commands::LockAttemptStatus::DESTROYED) {
    return Tell(Lang::Tran("findplayer-raiddestroyed-title", "Raid Base Destroyed"),
                Lang::Tran("findplayer-raiddestroyed", "Your alliance has destroyed this base."));
  }
  // Reached for OK, but also for any status not tested above: null means that no dialog was
  // opened.
  return nullptr;
}

}  // namespace vorn
