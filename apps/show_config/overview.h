// The whole game on one page.
#pragma once

namespace vorn {

class GameData;

void PrintOverview(const GameData& data);

}  // namespace vorn
