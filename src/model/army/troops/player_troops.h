// A player's troops and the workshop that raises them: who is owned, who can fight, how strong they
// are, and what upgrades, battles and rewards make of them. A heading names the source of what
// stands below it: _duties is player_troops_duties.cpp.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "model/army/troops/troop_roster.h"
#include "model/profile/player_component.h"

namespace vorn {

class PlayerTroops : public PlayerComponent {
 public:
  explicit PlayerTroops(PlayerProfile& profile);

  void Attach() override;
  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  void PopulateFromTroopsTO(const model::TroopLevelsTO& to);
  model::TroopLevelsTO PopulateToTroopTO() const;

  // ---- Events; everything here is up to date when they are raised ----

  Event<int32_t, OwnedTroop> upgradeStarted;   // with the slot in the workshop
  Event<int32_t, OwnedTroop> upgradeFinished;  // likewise, or -1 for an upgrade outside it
  Event<OwnedTroop> sparkAdded;  // a reward for the troop, whether it unlocked it or not
  Event<OwnedTroop> troopUnlocked;
  Event<int32_t, OwnedTroop> techniqueLevelUpgraded;  // with the level before
  Event<> troopsChanged;  // after each of them but sparkAdded and techniqueLevelUpgraded
  Event<int32_t> workshopSlotUnlocked;

  // Another one whenever anything about the troops may have changed.
  uint64_t Version() const { return roster_.Version(); }

  // ---- The records; null for a troop that isn't owned ----

  // Those of the player's faction, none without one.
  const std::vector<OwnedTroop>& GetTroopLevels() const;

  // With `orUpgradePathMatches` the player may also have the troop at another level, which is
  // logged on demand.
  OwnedTroop GetTroopLevelByTroopId(std::string_view troopId, bool orUpgradePathMatches = false,
                                    bool withWarning = false) const;
  OwnedTroop GetTroopLevelByUpgradePathId(std::string_view upgradePathId) const;

  // The level that the player has reached, 0 for a troop that isn't owned.
  const config::TroopTemplate* GetTemplateByUpgradePath(
      const config::TroopUpgradePath* upgradePath) const;
  // That by which a screen shows him: of one that is still locked, the first.
  const config::TroopTemplate* GetShownLevel(const config::TroopUpgradePath& line) const;
  int32_t GetTechniqueLevelForTemplate(const config::TroopTemplate* troop) const;  // 1 for others
  int64_t GetTroopUnlockTime(std::string_view troopId) const;                      // [Unix ms]

  // ---- Lists. Sort a copy; they hold until the next change ----

  // Locked troops, which have level 0, are available but not unlocked.
  const TroopList& GetTroopsAvailable(std::string_view factionId) const;
  const TroopList& GetTroopsUnlocked(std::string_view factionId) const;
  const TroopList& GetTroopsAvailableAcrossAllFactions() const;
  const TroopList& GetTroopsUnlockedAcrossAllFactions() const;
  const TroopList& GetTroopsUnavailable() const;  // what there is besides, at every level
  std::vector<const config::TroopUpgradePath*> GetTroopsUnlockedUpgradePath(
      std::string_view factionId) const;
  bool HasTroopsOfFaction(std::string_view factionId) const;

  // The badge of the team: the unlocked troops of all factions that the user hasn't looked at yet
  // or that are ready for the workshop. The hub has no entry for it yet.
  int32_t GetTeamRoosterCount() const;

  // ---- Battles (_duties) ----

  // Whether the troop is unlocked, at this very level, and not in the workshop.
  bool IsAvailableForBattle(const config::TroopTemplate* troop) const;
  // Those of the player's faction that have also rested, see return_times.h.
  TroopList GetTroopsAvailableForBattle() const;
  TroopList GetTroopsAvailableForBattleIgnoringReturnTime() const;

  void AddExperience(const model::BattleResultTO& result);
  void AddReturnTimes(const model::BattleResultTO& result);
  void ClearTroopReturnTime(std::string_view troopId);
  // When the line has rested. [Unix ms]
  int64_t GetTroopNextUsableTime(const config::TroopUpgradePath* upgradePath) const;

  // ---- Outposts, by the id of the building (_duties) ----

  bool IsAvailableForOutpost(const config::TroopTemplate* troop) const;
  bool IsAssignedToOutpost(const config::TroopTemplate* troop) const;
  // Those who guard no other outpost.
  TroopList GetTroopsAvailableForOutpost(int32_t building) const;
  const config::TroopTemplate* GetTroopAssignedToBuilding(int32_t building) const;
  void AssignTroopToBuilding(const config::TroopTemplate& troop, int32_t building);

  // ---- Power, see power_level.h (_power) ----

  int32_t GetCombinedPower() const;  // of all unlocked troops
  int32_t GetMaxSquadPower() const;  // of the strongest squad that a faction can field

  // For analytics. They are taken once, when they are first asked for and the base is loaded.
  float DefensivePower() const { return RefreshPowerLevels().defensive; }
  float OffensivePower() const { return RefreshPowerLevels().offensive; }

  struct Squad {
    TroopList troops;  // the strongest first, each identity once
    int32_t power = 0;
  };
  Squad GetStrongestSquad(std::string_view factionId) const;
  Squad GetStrongestSquad() const;  // of any faction; the first one's on a tie

  // ---- Levels and techniques (_upgrades) ----

  // To the next level at once. False, and nothing spent, when there is none, when it takes the
  // workshop or when experience lacks.
  bool ApplyUpgradeTroop(OwnedTroop troop);
  std::vector<config::Resource> GetCostApplyUpgradeTechnique(
      const model::TroopLevelTO& troop) const;
  void ApplyUpgradeTechnique(OwnedTroop troop);

  // ---- The workshop: levels that take their time (_upgrades) ----

  // One entry for each slot of the config: none as long as it is locked, without a troop when free.
  const std::vector<std::optional<model::WorkshopSlotTO>>& GetUpgradeSlots() const {
    return slots_;
  }
  std::string_view GetUpgradingTroopId() const;  // the first one; empty for none
  TroopList FindStageUpgradeableTroops() const;
  std::vector<OwnedTroop> UpgradingStages() const;
  std::vector<OwnedTroop> PendingUpgradeStages() const;  // those whose time has come

  void ApplyUnlockSlot(int32_t slot);
  void AutoUnlockSlots();  // those that cost nothing
  // False when the player lacks the troop or the slot isn't free.
  bool ApplyStartUpgradeTroopStage(int32_t slot, const config::TroopTemplate& source,
                                   DateTime startTime);
  void ApplyFinishUpgradeTroopStage(OwnedTroop troop);
  bool TryFinishUpgrades();  // whether there was a pending one

  // ---- New troops and what they learn (_arrivals) ----

  // Whether the player has the troop now, be it from before.
  bool UnlockTroop(const config::TroopUnlockReward& reward);
  // The troop that the reward would unlock if the player hadn't done so before. Null if he lacks
  // it, and for a reward of another kind.
  const config::TroopUpgradePath* FindDuplicate(const config::BaseReward& reward) const;
  bool HasJustUnlockedTroop(std::string_view upgradePathId) const;
  // False for an unknown troop.
  bool AddXpTroopXpReward(const config::AdminTroopXpReward& reward);
  // Raises him to each that his experience suffices for. The player is asked for a price once he
  // has an eye for it.
  void OfferEarnedLevels(const OwnedTroop& troop);

  // Takes the place of all troops. With `ensureFaction` troops of another faction than the player's
  // give way to their rivals.
  void SetNewTroops(std::span<const config::TroopTemplate* const> troops, bool ensureFaction,
                    int32_t techniqueLevel);
  void PopulateFromPrototype(const config::PrototypeConfig& prototype);

  // After the player's faction was set: adds the troops that everybody in it has, and drops those
  // of others unless players may have both.
  void EnsureDefaultTroops();
  void PruneInvalidTroops();

  // For developers: as if the player also had every other troop, at level 1. They aren't stored.
  void SetDebugTroops(bool debugTroops) { roster_.SetDebugTroops(debugTroops); }
  bool DebugTroops() const { return roster_.DebugTroops(); }
  // For developers, free and without events. A negative number leaves that level as it is.
  // Only tests do it yet.
  void SetOwnedTroopLevel(std::string_view upgradePathId, int32_t level, int32_t techniqueLevel);

 private:
  struct Power {
    uint64_t version = 0;  // of the troops, for which the rest holds
    std::optional<int32_t> combined;
    std::optional<int32_t> maxSquad;
    int32_t slots = 0;  // in that squad
  };

  struct PowerLevels {
    float defensive = 0;
    float offensive = 0;  // nothing in a base adds to it
  };

  PowerLevels RefreshPowerLevels() const;
  std::string_view FactionId() const;  // empty without one
  Power& CurrentPower() const;
  OwnedTroop EnsureTroopLevelByUpgradePathId(std::string_view upgradePathId);
  OwnedTroop Add(const config::TroopTemplate& troop);
  bool ApplyUnlockTroop(const OwnedTroop& troop, const config::TroopUpgradePath& line);
  void RaiseAsEarned(const std::string& upgradePathId, bool mayAsk);

  TroopRoster roster_;
  std::vector<std::optional<model::WorkshopSlotTO>> slots_;
  std::string justUnlockedTroop_;  // its line; empty for none
  mutable Power power_;
  mutable std::optional<PowerLevels> powerLevels_;

  Subscription coreAssigned_;
  Subscription coreLevelChanged_;
  Subscription configChanged_;
};

}  // namespace vorn
