// The squads that a player has put together for attacks, and how many there may be. One is active:
// it goes into battle. They are made at the first question that needs them, from the selections
// stored in the profile, and every change is stored there again.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "model/army/squads/troop_shuttle.h"
#include "model/army/troops/troop_roster.h"
#include "model/profile/player_component.h"

namespace vorn {

class PlayerSquads : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateFromPrototype(const config::PrototypeConfig& prototype);

  // ---- The active squad ----

  // Null as long as the player has no shuttle.
  TroopShuttle* GetActiveShuttle();
  int32_t GetActiveSquadIndex() const { return activeSquadIndex_; }
  int32_t GetCurrentSquadPower();
  model::BattleSetupTO CreateBattleSetupTO();  // its troops alone

  // The shuttle in which all squads fly, which a building of the home base provides. Null for none.
  const config::ShuttleTemplate* ActiveShuttleTemplate() const;
  int32_t GetSlotsAvailable() const;  // for troops, in each squad
  void MigrateShuttles();             // a building was finished, which may provide a larger one

  // ---- All squads ----

  // Makes it the active one and gives its troops; nothing for an index without a squad. One with
  // too few troops for a battle is filled first, as below.
  std::optional<TroopList> GetSquadForIndex(int32_t index);
  // To be followed by UpdateBattleSetups.
  void SaveSquadToIndex(int32_t index, std::span<const config::TroopTemplate* const> troops);
  // For when the player is about to choose troops: empties or fills the squad, if the game is set
  // to do so, and gives whether it did.
  bool MaybeEmptyOrFillShuttle(TroopShuttle& squad);
  // Back to what is stored in the profile, also from troops that a level has forced on them.
  void ResetFromProfile();

  // Stores the squads in the profile and sends them to the server; not while a level has forced its
  // troops on one.
  void UpdateBattleSetups();
  void UpdateBattleSetups(std::string boostId);
  const std::string& SelectedBoostID() const { return lastBoostUsed_; }  // empty for none

  // ---- How many there are ----

  int32_t GetSquadCount();
  int32_t GetSquadSlotCount() const;  // with those that came since the squads were counted
  bool HasNewSquadSlot() const;       // whether some did
  void UpdateSquadCount();
  int32_t GetEarnedSquadCount() const;  // by the power of all troops; the server unlocks them

  // The row of the table that the power of all troops has reached, and the first one with more
  // squads than the player has, or else the last one. Null without a table.
  const config::SquadSlotTemplate* GetSquadSlotTemplate() const;
  const config::SquadSlotTemplate* GetNextSquadSlotTemplate() const;

  // ---- What happened to the troops ----

  void ApplyUpgradeTroop(const model::TroopLevelTO& troop);
  // Who has left the workshop takes his place again, in each squad that he is a member of.
  void TakeBack();
  void UpdatePowerCore(std::string_view upgradePathId, const PowerCore* core);

 private:
  bool EnsureSquads();
  void RestoreSquads();
  void PopulateDebugSquads();
  void FillFromProfile(TroopShuttle& squad);
  void MatchSquadsToCount();
  TroopShuttle* FindSquad(int32_t index);
  bool CheckTroopsForSquad(TroopShuttle& squad);
  void CallTogether(TroopShuttle& squad);  // those of its members who can fight
  bool FillShuttle(TroopShuttle& squad);
  const config::TroopTemplate* FindHighestLevelAvailableTroop(const TroopShuttle& squad) const;
  void CheckPowerLevelForSquadCountIncrease();

  std::deque<TroopShuttle> squads_;  // empty until they are asked for; screens point at them
  int32_t activeSquadIndex_ = 0;
  std::optional<int32_t> squadCount_;
  std::string lastBoostUsed_;
  mutable const config::ShuttleTemplate* activeShuttleTemplate_ = nullptr;
  const config::ShuttleTemplate* prototypeShuttle_ = nullptr;  // in place of the home base's

  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
