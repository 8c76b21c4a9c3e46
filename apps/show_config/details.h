// One troop, building or base in detail. False when there is none of that id; then the ids that
// there are have been told.
#pragma once

#include <string>

namespace vorn {

class GameData;

// The id of a line or of one of its levels.
bool PrintTroop(const std::string& id, const GameData& data);
bool PrintBuilding(const std::string& id, const GameData& data);

bool PrintBase(const std::string& id, const GameData& data);

}  // namespace vorn
