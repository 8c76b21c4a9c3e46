// A battle without a server, for mocked play: against a campaign level or the user's own base.
#pragma once

#include <memory>
#include <string_view>

namespace vorn {

class BattleWorldSetup;
class PlayerProfile;
class WorldHost;

// The base, its loot and its script are those of the level. If the config has none of that id, it
// is the user's base with the defender's stock. There must be a user.
void FillDebugBattleSetup(BattleWorldSetup& setup, PlayerProfile& defender,
                          std::string_view levelId);

// `Setup` is a BattleWorldSetup or a PVPWorldSetup.
template <class Setup>
std::unique_ptr<Setup> CreateDebugBattleSetup(WorldHost& host, PlayerProfile& defender,
                                              std::string_view levelId) {
  auto setup = std::make_unique<Setup>(host);
  FillDebugBattleSetup(*setup, defender, levelId);
  return setup;
}

}  // namespace vorn
