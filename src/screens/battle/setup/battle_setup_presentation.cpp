/*
 * Keeps the squad on the pads in step with the stored squads while the player pages through them.
 * IterateSquad saves the pads, then fills them from another squad or shows the locked page; both
 * ways end by setting the faction and raising changed. SaveAndUpdateBattleSetups does the last
 * save when the player leaves or confirms. shuttleWidget has to be set before paging or saving, as
 * it is used unchecked.
 */
#include "screens/battle/setup/battle_setup_presentation.h"

#include <utility>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "content/sound/player_sounds.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/power_level.h"
#include "model/profile/player_faction.h"
#include "records/config/ui.h"
#include "screens/battle/setup/shuttle_widget.h"
#include "session/session.h"

namespace vorn {

// The cost is read from question, not from asked, which has been moved from by then; this needs
// question to be declared first. costToBattle holds its own copy of the value.
BattleSetupTroopSelectorPresentation::BattleSetupTroopSelectorPresentation(SquadQuestion asked)
    : question(std::move(asked)),
      costToBattle(question.costToBattle ? std::optional(*question.costToBattle) : std::nullopt) {}

const config::MavelAsset* BattleSetupTroopSelectorPresentation::GetDialogAssetFromConfig(
    const GameData& data) const {
  return data.UIConfig().troopSelectDialog();
}

int32_t BattleSetupTroopSelectorPresentation::GetSquadPower() const {
  int32_t power = 0;
  for (const auto* troop : shuttleWidget->GetBattleTroops()) power += GetTroopPower(User(), troop);
  return power;
}

void BattleSetupTroopSelectorPresentation::SetSquadFaction(const config::FactionConfig* faction) {
  squadFaction_ = faction;
  shuttleWidget->SetFaction(faction);
}

bool BattleSetupTroopSelectorPresentation::DifferentFactions() const {
  return !question.allowAltFaction && squadFaction_ &&
         !SameRecord(squadFaction_, User().Faction().Faction());
}

// ---- Paging ----

void BattleSetupTroopSelectorPresentation::IterateSquad(bool next) {
  PlayerSquads& squads = User().Squads();
  const int32_t count = squads.GetSquadCount();
  const int32_t active = squads.GetActiveSquadIndex();
  // The locked page sits between the last squad and the first, so next leads to 0 and previous to
  // the last.
  if (onLockedScreen_) return PopulateFromSquadIndex(next ? 0 : count - 1);

  TakeFromPads(active);
  const int32_t target = next ? active + 1 : active - 1;
  // With 3 squads, next from index 2 gives 3 and previous from 0 gives -1. Both leave the range
  // and reach the locked page if the next template has more than 3 slots; otherwise they wrap to 0
  // or 2.
  if (target >= 0 && target < count) return PopulateFromSquadIndex(target);
  const config::SquadSlotTemplate* toEarn = squads.GetNextSquadSlotTemplate();
  if (toEarn && int64_t{toEarn->squadSlots} > count) return PopulateSquadLockedScreen();
  PopulateFromSquadIndex(next ? 0 : count - 1);
}

void BattleSetupTroopSelectorPresentation::PopulateFromSquadIndex(int32_t index) {
  onLockedScreen_ = false;
  const TroopList troops = User().Squads().GetSquadForIndex(index).value_or(TroopList());
  const config::FactionConfig* faction = nullptr;
  size_t place = 0;
  for (ShuttleTroopSlot* slot : shuttleWidget->TroopSlots()) {
    const config::TroopTemplate* troop = place < troops.size() ? troops[place] : nullptr;
    // The first troop with a faction settles it for the squad; places beyond the list get null and
    // are emptied.
    if (!faction) faction = GetTroopFaction(troop);
    slot->SetTroop(troop);
    ++place;
  }
  SetSquadFaction(faction ? faction : User().Faction().Faction());
  changed.Raise();
}

void BattleSetupTroopSelectorPresentation::PopulateSquadLockedScreen() {
  onLockedScreen_ = true;
  for (ShuttleTroopSlot* slot : shuttleWidget->TroopSlots()) slot->Lock();
  SetSquadFaction(User().Faction().Faction());
  changed.Raise();
}

// ---- Saving ----

void BattleSetupTroopSelectorPresentation::TakeFromPads(int32_t index) {
  if (shuttleWidget->TroopSlots().empty()) return;  // they are still to come
  User().Squads().SaveSquadToIndex(index, shuttleWidget->GetBattleTroops());
}

void BattleSetupTroopSelectorPresentation::SaveAndUpdateBattleSetups() {
  PlayerSquads& squads = User().Squads();
  // The locked page has no squad on its pads, so there is nothing to take for the active one.
  if (!onLockedScreen_) TakeFromPads(squads.GetActiveSquadIndex());
  squads.UpdateBattleSetups();
  const TroopShuttle* squad = squads.GetActiveShuttle();
  const config::FactionConfig* faction = squad ? squad->FactionConfig() : nullptr;
  if (faction && !SameRecord(faction, User().Faction().Faction())) {
    Session::Instance().Sounds().LoadAltFactionSounds();
  }
}

}  // namespace vorn
