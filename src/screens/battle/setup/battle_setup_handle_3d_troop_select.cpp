/*
 * Asks the player for a troop for one place of the squad and puts the answer there. A tap opens
 * the selector, the choice goes to TroopSelected, and from there it is refused, asked about in a
 * faction dialog, or written by SetTroopOnSlot. That last step also sets the squad's faction and
 * raises the screen's changed event, so the rest of the dialog can follow. Dialogs answer later,
 * so their callbacks share ownership of the screen and hold the place by a handle that is checked
 * first.
 */
#include "screens/battle/setup/battle_setup_handle_3d_troop_select.h"

#include <vector>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "screens/army/troops/selector/troop_selector_dialog.h"
#include "screens/army/troops/waiting/skip_troop_return_time_dialog.h"
#include "screens/battle/setup/battle_setup_presentation.h"
#include "screens/battle/setup/shuttle_widget.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn::BattleSetupHandle3DTroopSelect {
namespace {

std::vector<const config::TroopTemplate*> GetOtherTroops(const SquadScreen& screen,
                                                         const ShuttleTroopSlot& slot) {
  std::vector<const config::TroopTemplate*> others = screen->shuttleWidget->GetBattleTroops();
  std::erase(others, slot.TroopTemplate());
  return others;
}

// The troop in the place itself decides first, or the squad's faction if the place is empty; then
// the first of the other troops that has one, and last the player's own.
const config::FactionConfig* GetFactionAt(const SquadScreen& screen, const ShuttleTroopSlot& slot) {
  const config::FactionConfig* faction =
      slot.HasTroop() ? GetTroopFaction(slot.TroopTemplate()) : screen->SquadFaction();
  for (const config::TroopTemplate* other : GetOtherTroops(screen, slot)) {
    if (!faction) faction = GetTroopFaction(other);
  }
  return faction ? faction : User().Faction().Faction();
}

// A troop can stand in one place only, so it is first taken out of wherever it is. With a null
// troop no other place is touched. The event comes last, when faction and places agree again.
void SetTroopOnSlot(const SquadScreen& screen, ShuttleTroopSlot& slot,
                    const config::TroopTemplate* troop, const config::FactionConfig* faction) {
  screen->SetSquadFaction(faction);
  for (ShuttleTroopSlot* other : screen->shuttleWidget->TroopSlots()) {
    if (troop && SameRecord(other->TroopTemplate(), troop)) other->SetTroop(nullptr);  // he moves
  }
  slot.SetTroop(troop);
  screen->changed.Raise();
}

void ContinueButton(const SquadScreen& screen, ShuttleTroopSlot& slot,
                    const config::TroopTemplate& troop) {
  for (ShuttleTroopSlot* other : screen->shuttleWidget->TroopSlots()) {
    // The others have to go before the new faction is set, or the squad would be mixed.
    if (other != &slot) other->SetTroop(nullptr);
  }
  SetTroopOnSlot(screen, slot, &troop, GetTroopFaction(&troop));
}

void OtherFactionDialog(const SquadScreen& screen, ShuttleTroopSlot& slot,
                        const config::FactionConfig& existing, const config::TroopTemplate& troop) {
  const std::string existingName = Lang::Tran(existing.name);
  const std::string otherName = Lang::Tran(GetTroopFaction(&troop)->name);
  // The template is captured by reference, so the config record must outlive the dialog.
  const auto onContinue = [screen, place = Handle(&slot), &troop] {
    if (place) ContinueButton(screen, *place, troop);
  };
  BasicDialog::Show(
      {.body = Lang::Tran("faction-change-dialog-body", {{"existingFaction", existingName}},
                          "If you continue, the existing [existingFaction] bots in this squad will "
                          "be replaced."),
       .title = Lang::Tran("faction-change-dialog-title", {{"otherFaction", otherName}},
                           "[otherFaction]"),
       .headline = ToUpper(Lang::Tran("faction-change-dialog-subtitle",
                                      {{"otherFaction", otherName}}, "[otherFaction] selected!")),
       .type = BasicDialog::DialogType::FactionChange,
       .buttons = {{Lang::Tran("Continue"), onContinue}, {Lang::Tran("cancel"), {}}}});
}

}  // namespace

void Handle3DTroopTap(const SquadScreen& screen, ShuttleTroopSlot& slot) {
  const bool allowAltFaction = screen->question.allowAltFaction;
  const auto onSelected = [screen, place = Handle(&slot)](const config::TroopTemplate* troop) {
    if (place) TroopSelected(screen, *place, troop);
  };
  TroopSelectorDialog::ShowForBattleTroopSelector(
      onSelected, slot.TroopTemplate(), GetOtherTroops(screen, slot), allowAltFaction,
      allowAltFaction ? GetFactionAt(screen, slot) : User().Faction().Faction());
}

void TroopSelected(const SquadScreen& screen, ShuttleTroopSlot& slot,
                   const config::TroopTemplate* troop) {
  if (troop && SameRecord(troop, slot.TroopTemplate())) return;
  if (troop && !CanTroopBeUsed(User().Troops(), troop->troopUpgradePath())) {
    SkipTroopReturnTimeDialog::Show(*troop);
    return;
  }
  const config::FactionConfig* existing = GetFactionAt(screen, slot);
  const config::FactionConfig* faction = GetTroopFaction(troop);
  // The troop in this place counts too: swapping a squad's one troop for one of the other faction
  // still asks. A null troop must yield no faction here, as the branch dereferences it.
  const bool isEmpty = screen->shuttleWidget->GetBattleTroops().empty();
  if (!isEmpty && existing && faction && !SameRecord(existing, faction)) {
    return OtherFactionDialog(screen, slot, *existing, *troop);
  }
  // A place being emptied brings no new faction, so the squad keeps the one it had.
  SetTroopOnSlot(screen, slot, troop, faction ? faction : existing);
}

}  // namespace vorn::BattleSetupHandle3DTroopSelect
