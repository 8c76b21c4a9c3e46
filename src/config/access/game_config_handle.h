// The handle of the game config, with the one requirement that the client makes up if it must.
#pragma once

#include <deque>
#include <string_view>

#include "config/access/config_handle.h"
#include "config/game_data.h"

namespace vorn {

class GameConfigHandle : public ConfigHandle<GameData> {
 public:
  using ConfigHandle::ConfigHandle;

  // "The player is in an alliance", which events of alliances need. A game config without it is
  // left as it is: the handle keeps one of its own, which only GetRequirementById finds.
  // Nobody needs either yet: who counts events asks the player himself.
  const config::ProfileRequirement& GetOrCreateInAllianceRequirement();

  const config::RequirementTemplate* GetRequirementById(std::string_view id);

 private:
  const GameData* inAllianceOf_ = nullptr;  // the database that the next belongs to
  const config::ProfileRequirement* inAlliance_ = nullptr;
  std::deque<config::ProfileRequirement> own_;
};

}  // namespace vorn
