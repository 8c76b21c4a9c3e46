// The whole game on one page.
#pragma once

namespace vorn {

class GameData;
class Texts;

void PrintOverview(const GameData& data, const Texts& texts);

}  // namespace vorn
