// The game's design data as the program uses it: the game config, loaded, linked and indexed. It
// never changes afterwards, so any number of threads may read it, and its records stay where they
// are as long as it lives.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "records/config/game.h"
#include "records/veskel_root.h"

namespace vorn {

class GameData : public config::GameConfig {
 public:
  GameData() : GameData(config::GameConfig()) {}
  explicit GameData(config::GameConfig config);
  GameData(const GameData&) = delete;
  GameData& operator=(const GameData&) = delete;

  // Throws veskel::WireError for damaged or cut-off data.
  static std::unique_ptr<GameData> FromBytes(std::string_view bytes);

  // For linking records that refer to this config but lie outside it, such as those in a message.
  const veskel::VeskelRoot& Root() const { return root_; }

  // The single records. A config without one gives a record of defaults; the fields themselves
  // (`globals` and so on) tell whether it is there.
  const config::Globals& Globals() const;
  const config::BattleConfig& WorldConfig() const;
  const config::FeatureConfig& Features() const;
  const config::UIConfig& UIConfig() const;
  const config::VFXNodeConfig& VFXNodeConfig() const;

  // The levels of a line in the order of the config; empty for an unknown line. Buildings that
  // belong to none are together under the empty id.
  const std::vector<const config::TroopTemplate*>& TroopLevels(
      std::string_view upgradePathId) const;
  const std::vector<const config::BuildingTemplate*>& BuildingLevels(
      std::string_view upgradePathId) const;
  const std::vector<const config::CombinerLevelTemplate*>& CombinerLevels(
      std::string_view combinerId) const;

  // The highest level, the first one on a tie; null for an unknown line.
  const config::TroopTemplate* MaxTroopLevel(std::string_view upgradePathId) const;

 private:
  template <class Level>
  using LevelsByLine = std::unordered_map<std::string_view, std::vector<const Level*>>;

  void IndexLevels();

  veskel::VeskelRoot root_;
  LevelsByLine<config::TroopTemplate> troopLevels_;
  LevelsByLine<config::BuildingTemplate> buildingLevels_;
  LevelsByLine<config::CombinerLevelTemplate> combinerLevels_;
};

}  // namespace vorn
