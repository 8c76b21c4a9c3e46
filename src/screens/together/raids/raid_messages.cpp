/*
 * Turns the outcomes of a raid into dialogs, and chat lines about raid damage into the user's
 * language. The dialogs choose their text by the server's lock status. The translation works
 * backwards: it takes the posted text apart at its last percent sign, recognises the base by its
 * name in some language, and puts the sentence together again.
 */
#include "screens/together/raids/raid_messages.h"

#include <algorithm>
#include <string_view>

#include "config/access/config.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "records/config/enums.h"
#include "records/config/lang.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

BasicDialog* ShowRaidRefused(commands::LockAttemptStatus status) {
  const std::string headline = Lang::Tran("findplayer-raidlocked-headline", "Sorry!");
  switch (status) {
    case commands::LockAttemptStatus::OK:
    case commands::LockAttemptStatus::EXPIRED: {
      const bool isLate = status == commands::LockAttemptStatus::EXPIRED;
      // Having left the alliance is tested first, since it explains the refusal better than the
      // lock does. Only then does the status decide between an expired lock and a result that
      // wasn't accepted.
      return BasicDialog::Explain(
          Lang::Tran("saveraid-raidlocked-title", "Raid Base Time Out"), headline,
          !User().InAlliance()
              ? Lang::Tran("saveraid-no-alliance", "You are no longer in that alliance.")
          : isLate ? Lang::Tran("saveraid-raidlocked", "The lock timer on this base has expired.")
                   : Lang::Tran("saveraid-refused", "The server hasn't accepted this attack."));
    }
    case commands::LockAttemptStatus::ALREADY_LOCKED:
      return BasicDialog::Explain(
          Lang::Tran("findplayer-raidlocked-title", "Raid Base Locked"), headline,
          Lang::Tran("findplayer-raidlocked", "This base is under attack by another player."));
    case commands::LockAttemptStatus::DESTROYED:
      return BasicDialog::Explain(
          Lang::Tran("findplayer-raiddestroyed-title", "Raid Base Destroyed"), headline,
          Lang::Tran("findplayer-raiddestroyed", "Your alliance has destroyed this base."));
    default:
      // No dialog is opened for other statuses, so callers must be ready for null.
      return nullptr;
  }
}

BasicDialog* ShowNoTimeToRaid() {
  return BasicDialog::Explain(Lang::Tran("saveraid-raidlocked-title", "Raid Base Time Out"),
                              Lang::Tran("findplayer-raidlocked-headline", "Sorry!"),
                              Lang::Tran("raid-no-time", "There is no time left for a battle."));
}

// "Bob 12,34% - FORT" splits into the speaker "Bob ", the damage "12,34" and the base "FORT". A
// text without the separator, with an unknown base or with too short a number comes back
// unchanged.
std::string TranslateRaidDamage(std::string text) {
  constexpr std::string_view kBetween = "% - ";
  constexpr size_t kDecimals = 2;
  const size_t percent = text.rfind(kBetween);
  if (percent == std::string::npos) return text;
  const std::string name = text.substr(percent + kBetween.size());
  const auto isNameOf = [&name](const config::AllianceRaidBaseTemplate& base) {
    // The sender's language isn't known, so the name is compared with every translation of the
    // base's name. Only the translation is put in capitals, so the text must already have them.
    const auto* names = Config::LangConfig().GetTranslationById(base.name);
    return names && std::ranges::any_of(names->extensions, [&name](const auto& written) {
             return ToUpper(written.value) == name;
           });
  };
  const auto& bases = Config::Shared().allianceRaidBaseConfig;
  const auto base = std::ranges::find_if(bases, isNameOf);
  if (base == bases.end()) return text;
  const size_t before = text.find_last_of(' ', percent);  // the name of who says it
  const size_t start = before == std::string::npos ? 0 : before + 1;
  std::string damage = text.substr(start, percent - start);
  if (damage.size() <= kDecimals) return text;
  // The separator is found by its place, not by its character, as it differs between languages. In
  // "12,34" it is at 5 - 2 - 1 = 2.
  damage.replace(damage.size() - kDecimals - 1, 1, PlayerNumberFormat().decimalSeparator);
  return text.substr(0, start) +
         Lang::Tran("chat-raid-damage",
                    {{"damage", TranValue(damage, config::StatUnit::Percent)},
                     {"base", Lang::Tran(base->name)}},
                    "[damage] - [base]");
}

}  // namespace vorn
