// One of the players of a world, as its setup describes him.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/math/color.h"
#include "records/config/values.h"

namespace vorn {

class Alliance;
class PerksCollection;
class PlayerProfile;

struct WorldPlayerInfo {
  // Takes name, id, alliance, perks, faction and flag from it.
  void SetProfile(PlayerProfile& from);

  int32_t index = 0;  // WorldSetup::DEFENDER_IDX or ATTACKER_IDX
  Color color = {};
  std::string name = {};
  std::string clide = {};
  veskel::Box<config::PersonalFlag> flag = {};

  // Each may be null. What is not the user's belongs to the setup.
  PlayerProfile* profile = nullptr;
  const Alliance* alliance = nullptr;
  const PerksCollection* perks = nullptr;
  const config::FactionConfig* faction = nullptr;
};

}  // namespace vorn
