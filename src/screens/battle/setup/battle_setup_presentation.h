// What the squad screen knows: why it was opened, and which squad is on its pads. A squad is there
// in three places: on the pads until the player pages or leaves, then in PlayerSquads, and from
// there it is stored in the profile.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/scene/handle.h"
#include "foundation/collections/event.h"
#include "records/config/values.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "ui/presentations/base_presentation.h"

namespace vorn {

class ShuttleWidget;

class BattleSetupTroopSelectorPresentation : public BasePresentation {
 public:
  explicit BattleSetupTroopSelectorPresentation(SquadQuestion asked);

  const config::MavelAsset* GetDialogAssetFromConfig(const GameData& data) const override;
  void Dispose() override { answer->closed = true; }

  // ---- Why it was opened ----
  const SquadQuestion question;  // use costToBattle below instead of its own
  const std::optional<config::Resource> costToBattle;
  const std::shared_ptr<SquadAnswer> answer = std::make_shared<SquadAnswer>();

  // ---- The squad on the screen ----
  Handle<ShuttleWidget> shuttleWidget;  // its places are there when the stage is
  Event<> changed;                      // another squad, or another troop in it
  int32_t GetSquadPower() const;

  // That of the squad's troops; an empty one has the player's.
  const config::FactionConfig* SquadFaction() const { return squadFaction_; }
  void SetSquadFaction(const config::FactionConfig* faction);
  bool DifferentFactions() const;  // and so it may not go

  // ---- Paging: after the last squad comes the page of one that can still be earned ----
  bool OnLockedScreen() const { return onLockedScreen_; }
  void IterateSquad(bool next);

  // Takes the squad from the pads, then stores them all.
  void SaveAndUpdateBattleSetups();

 private:
  void TakeFromPads(int32_t index);
  void PopulateFromSquadIndex(int32_t index);
  void PopulateSquadLockedScreen();

  const config::FactionConfig* squadFaction_ = nullptr;
  bool onLockedScreen_ = false;
};

}  // namespace vorn
