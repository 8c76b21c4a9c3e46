#include "screens/together/raids/raid_messages.h"

#include <string>

#include "foundation/text/lang.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

BasicDialog* ShowRaidRefused(commands::LockAttemptStatus status) {
  const std::string headline = Lang::Tran("findplayer-raidlocked-headline", "Sorry!");
  switch (status) {
    case commands::LockAttemptStatus::EXPIRED:
      return BasicDialog::Explain(
          Lang::Tran("saveraid-raidlocked-title", "Raid Base Time Out"), headline,
          Lang::Tran("saveraid-raidlocked", "The lock timer on this base has expired."));
    case commands::LockAttemptStatus::ALREADY_LOCKED:
      return BasicDialog::Explain(
          Lang::Tran("findplayer-raidlocked-title", "Raid Base Locked"), headline,
          Lang::Tran("findplayer-raidlocked", "This base is under attack by another player."));
    case commands::LockAttemptStatus::DESTROYED:
      return BasicDialog::Explain(
          Lang::Tran("findplayer-raiddestroyed-title", "Raid Base Destroyed"), headline,
          Lang::Tran("findplayer-raiddestroyed", "Your alliance has destroyed this base."));
    default:
      return nullptr;
  }
}

}  // namespace vorn
