// The troops that a player owns, one record for each line, with the lists and look-ups that screens
// and requirements ask for all the time. They are made anew at the first question after a troop
// came, went or changed its level; until then, what was handed out by reference holds.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "records/net/model.h"

namespace vorn {

class GameData;

// Commands and dialogs keep a record over frames, in which the player's troops may be replaced.
using OwnedTroop = std::shared_ptr<const model::TroopLevelTO>;

using TroopList = std::vector<const config::TroopTemplate*>;

class TroopRoster {
 public:
  explicit TroopRoster(const GameData& data) : data_(&data) {}
  void SetData(const GameData& data);

  // ---- Changes ----

  // Null for a troop that the config doesn't know, or knows no faction of. Such a record is only
  // kept: no list or look-up has it until a config does.
  OwnedTroop Add(model::TroopLevelTO record);
  void Clear();
  void RemoveKnown(const config::FactionConfig* allBut = nullptr);  // and not what is only kept

  template <class Change>
  void Update(const OwnedTroop& troop, Change change) {
    const std::string troopId = troop->troopId;
    change(*std::const_pointer_cast<model::TroopLevelTO>(troop));
    if (troop->troopId == troopId) {
      Touch();
    } else {
      DropLists();
    }
  }

  // For developers: as if the player also had every other troop, at level 1.
  void SetDebugTroops(bool debugTroops);
  bool DebugTroops() const { return debugTroops_; }

  // For a change that leaves the lists as they are, such as of a power core.
  void Touch() { ++version_; }
  // Another one after each change.
  uint64_t Version() const { return version_; }

  // ---- The records ----

  const std::vector<OwnedTroop>& All() const { return troops_; }  // in the order they came in
  OwnedTroop FindByTroopId(std::string_view troopId) const;       // null for none
  OwnedTroop FindByUpgradePath(std::string_view upgradePathId) const;

  // ---- The troops at the level that they have ----

  struct FactionTroops {
    std::vector<OwnedTroop> records;
    TroopList available;  // all of them
    TroopList unlocked;   // those above level 0, which stands for a locked troop
  };
  const FactionTroops& OfFaction(std::string_view factionId) const;

  // Of all factions, in the order of the config.
  const TroopList& Available() const { return Lists().available; }
  const TroopList& Unlocked() const { return Lists().unlocked; }
  // Every other troop of the config, at every level.
  const TroopList& Unavailable() const;

 private:
  struct Cache {
    std::unordered_map<std::string_view, FactionTroops> factions;
    TroopList available;
    TroopList unlocked;
    std::optional<TroopList> unavailable;
    std::unordered_map<std::string_view, OwnedTroop> byTroopId;
    std::unordered_map<std::string_view, OwnedTroop> byUpgradePath;
  };
  void DropLists();
  const Cache& Lists() const;
  void List(const OwnedTroop& owned, const config::TroopTemplate& troop,
            const config::FactionConfig& faction) const;
  void ListDebugTroops() const;

  const GameData* data_;
  std::vector<OwnedTroop> troops_;
  bool debugTroops_ = false;
  uint64_t version_ = 0;
  mutable Cache cache_;
  mutable bool cached_ = false;
};

}  // namespace vorn
