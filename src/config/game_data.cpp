/*
 * Takes in a game config, links its records to one another and groups the levels of troops,
 * buildings and combiners by line. The constructor does all of this in a fixed order, and the
 * getters then only look up. The indexes hold pointers to the records and views of their id
 * strings, not copies, so a change to the record lists or ids after construction would leave them
 * dangling.
 */
#include "config/game_data.h"

#include "config/complete_record.h"

namespace vorn {
namespace {

template <class T>
const T& OrDefault(const veskel::Box<T>& record) {
  // One default record for each type, shared by all configs and alive until the program ends, so
  // the returned reference stays good.
  static const T byDefault;
  return record ? *record : byDefault;
}

template <class Level>
const std::vector<const Level*>& OfLine(
    const std::unordered_map<std::string_view, std::vector<const Level*>>& levels,
    std::string_view lineId) {
  // The getters return references, so an unknown line needs a lasting empty list to refer to.
  static const std::vector<const Level*> none;
  const auto line = levels.find(lineId);
  return line == levels.end() ? none : line->second;
}

}  // namespace

GameData::GameData(config::GameConfig config) : config::GameConfig(std::move(config)) {
  root_.Register(kType, static_cast<const config::GameConfig*>(this));
  veskel::Link(static_cast<config::GameConfig&>(*this), root_);
  // Comes after linking, because buildings are grouped through the path record they refer to.
  IndexLevels();
}

std::unique_ptr<GameData> GameData::FromBytes(std::string_view bytes) {
  return std::make_unique<GameData>(CompleteFromBytes<config::GameConfig>(bytes));
}

void GameData::IndexLevels() {
  for (const config::TroopTemplate& troop : troops) {
    troopLevels_[troop.troopUpgradePath_id].push_back(&troop);
  }
  for (const config::BuildingTemplate& building : buildings) {
    if (building.id.empty()) continue;  // no request to the server could name it
    const config::BuildingUpgradePath* line = building.buildingUpgradePath();
    // A building without a path record goes under the empty id.
    buildingLevels_[line ? std::string_view(line->id) : ""].push_back(&building);
  }
  for (const config::CombinerLevelTemplate& level : combinerLevelTemplates) {
    combinerLevels_[level.combiner_id].push_back(&level);
  }
}

const config::Globals& GameData::Globals() const {
  return OrDefault(globals);
}
const config::BattleConfig& GameData::WorldConfig() const {
  return OrDefault(battleConfig);
}
const config::FeatureConfig& GameData::Features() const {
  return OrDefault(feature);
}
const config::UIConfig& GameData::UIConfig() const {
  return OrDefault(uiConfig);
}
const config::VFXNodeConfig& GameData::VFXNodeConfig() const {
  return OrDefault(vfxNodeConfig);
}

const std::vector<const config::TroopTemplate*>& GameData::TroopLevels(
    std::string_view upgradePathId) const {
  return OfLine(troopLevels_, upgradePathId);
}

const std::vector<const config::BuildingTemplate*>& GameData::BuildingLevels(
    std::string_view upgradePathId) const {
  return OfLine(buildingLevels_, upgradePathId);
}

const std::vector<const config::CombinerLevelTemplate*>& GameData::CombinerLevels(
    std::string_view combinerId) const {
  return OfLine(combinerLevels_, combinerId);
}

const config::TroopTemplate* GameData::MaxTroopLevel(std::string_view upgradePathId) const {
  const config::TroopTemplate* highest = nullptr;
  for (const config::TroopTemplate* troop : TroopLevels(upgradePathId)) {
    // Only a strictly higher level replaces the last: of levels 1, 3, 3 the first 3 wins.
    if (!highest || troop->level > highest->level) highest = troop;
  }
  return highest;
}

}  // namespace vorn
