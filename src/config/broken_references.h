// Finds what a game config refers to but doesn't have: for the tools and tests of those who write
// it.
#pragma once

#include <string>
#include <vector>

#include "records/record_type.h"

namespace vorn {

class GameData;

struct BrokenReference {
  std::string record;  // "troops lum-vanguard-3", or "globals" for a single record
  std::string field;   // "requirement_id", or with what it is nested in: "items.building_id"
  std::string id;      // names no record
};

// In the order of the config. Goes through all of it by way of text, so it isn't for players'
// devices.
std::vector<BrokenReference> FindBrokenReferences(const GameData& data);
// In a record of that type that lies outside of it, such as the live config.
std::vector<BrokenReference> FindBrokenReferences(const GameData& data,
                                                  const veskel::RecordType& type,
                                                  const void* record);

}  // namespace vorn
