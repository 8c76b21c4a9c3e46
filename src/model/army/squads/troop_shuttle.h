// The troops of one squad and the shuttle that carries them into battle, with what a battle and the
// server need to know of each.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "model/profile/kept_records.h"
#include "records/net/model.h"

namespace vorn {

class GameData;
class PlayerProfile;
class PowerCore;

struct ShuttleTroop {
  const config::TroopTemplate* troop;
  model::BattleTroopTO to;
};

class TroopShuttle {
 public:
  // Squad 0 comes first in battle, the others are its reinforcements.
  explicit TroopShuttle(const config::ShuttleTemplate* shuttleTemplate, int32_t index = 0)
      : template_(shuttleTemplate), index_(index) {}

  const config::ShuttleTemplate* ShuttleTemplate() const { return template_; }
  int32_t GetIndex() const { return index_; }
  int32_t GetNumberSlots() const;
  // False also for one that holds more troops than it has slots.
  bool IsFull() const { return GetTroopCount() == GetNumberSlots(); }
  // The level being played has put them there. The player can't change them.
  bool ForcedTroops() const { return forcedTroops_; }

  // ---- The troops, each template once ----

  // In the order they were placed. One that comes after another left takes its place.
  std::span<const ShuttleTroop> Troops() const { return troops_; }
  int32_t GetTroopCount() const { return static_cast<int32_t>(troops_.size()); }
  const model::BattleTroopTO* Find(const config::TroopTemplate* troop) const;  // null for none

  std::vector<const config::TroopTemplate*> TroopTemplates() const;
  std::vector<model::BattleTroopTO> BattleTroopTOs() const;
  // As the owner's profile stores them: with those that can't be used just now, as long as there is
  // room for them.
  std::vector<model::BattleTroopTO> StoredTroopTOs() const;
  std::vector<const config::PowerCoreTemplate*> PowerCores(const GameData& data) const;
  const config::FactionConfig* FactionConfig() const;  // that of the first troop that has one

  // ---- Changes ----

  void AddTroop(const config::TroopTemplate& troop, model::BattleTroopTO to);
  // With the technique level and the power core that its owner gave it; without an owner at level 1
  // and with no core. Nothing happens as long as there is no shuttle template.
  void AddTroop(const config::TroopTemplate& troop, const PlayerProfile* owner);
  void RemoveTroop(const config::TroopTemplate* troop);
  void ClearTroops();
  void ForceTroops(std::span<const config::ForcedTroopTemplate> troops);
  // As many of the prototype's troops as fit into its first shuttle, chosen by chance.
  void PopulateFromPrototypeConfig(const config::PrototypeConfig& prototype);

  // Puts the owner's troops of the same lines in place of the present ones. Who can't fight just
  // now keeps his place, as long as the squad has room for him.
  void ReplaceTroops(const GameData& data, const std::vector<model::BattleTroopTO>& troops,
                     const PlayerProfile& owner);
  // A new level takes the place of the former one.
  void ConsiderSwappingInUpgradedTroop(const config::TroopTemplate& upgraded,
                                       const PlayerProfile& owner);
  void UpdatedPowerCore(std::string_view upgradePathId, const PowerCore* core);
  // A shuttle with fewer slots is refused.
  void UpdateTemplate(const config::ShuttleTemplate& newTemplate);

 private:
  const config::ShuttleTemplate* template_;
  int32_t index_;
  bool forcedTroops_ = false;
  std::vector<ShuttleTroop> troops_;
  KeptRecords<model::BattleTroopTO> kept_;
  std::vector<size_t> vacated_;  // places of troops that left, the last one on top
};

// ---- Squads from records; what names unknown troops or shuttles is left out, with a warning ----

// The squad of an earlier battle; nothing when no troop of it is left. It takes the given shuttle
// or, without one, its own.
std::optional<TroopShuttle> RebuildFromBattleTroopTOs(
    const GameData& data, std::span<const model::BattleTroopTO> troops,
    const config::ShuttleTemplate* shuttleTemplate);

// The squad of a recorded battle, with all its troops or with those that were deployed.
std::optional<TroopShuttle> RecreateShuttleForReplay(const GameData& data,
                                                     const model::BattleReplayTO& replay,
                                                     bool onlyDeployed);

// Null for none.
const model::BattleTroopTO* GetBattleTroopTOForTroop(const model::BattleReplayTO& replay,
                                                     std::string_view troopId);

}  // namespace vorn
