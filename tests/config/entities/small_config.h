// The levels and lines that the configs of these tests are made of: "scout-2" is level 2 of
// "scout".
#pragma once

#include <string>

#include "config/game_data.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {

template <class Record>
Record& Add(std::vector<Record>& table, std::string id) {
  Record& record = table.emplace_back();
  record.id = std::move(id);
  return record;
}

template <class Record>
Record& Add(std::vector<veskel::Box<Record>>& table, std::string id) {
  Record& record = table.emplace_back().Ensure();
  record.id = std::move(id);
  return record;
}

inline std::string LevelId(const std::string& line, int32_t level) {
  return line + "-" + std::to_string(level);
}

inline config::TroopTemplate& AddTroop(config::GameConfig& game, const std::string& line,
                                       int32_t level) {
  config::TroopTemplate& troop = Add(game.troops, LevelId(line, level));
  troop.troopUpgradePath_id = line;
  troop.level = level;
  return troop;
}

inline config::BuildingTemplate& AddBuilding(config::GameConfig& game, const std::string& line,
                                             int32_t level) {
  config::BuildingTemplate& building = Add(game.buildings, LevelId(line, level));
  building.buildingUpgradePath_id = line;
  building.level = level;
  return building;
}

// The line and its identity, which has the same id.
inline config::TroopUpgradePath& AddTroopLine(config::GameConfig& game, const std::string& id,
                                              const std::string& faction = {}) {
  config::TroopIdentityTemplate& identity = Add(game.troopIdentities, id);
  identity.entityCommon_id = id;
  identity.troopClass_id = "warrior";
  identity.faction_id = faction;
  config::TroopUpgradePath& line = Add(game.troopUpgradePaths, id);
  line.troopIdentity_id = id;
  return line;
}

// The id of what a query found.
template <class Record>
std::string IdOf(const Record* record) {
  return record ? record->id : "none";
}

}  // namespace vorn
