// Another look for the result of a battle, ui/battle/results/battle_result: it has a section for
// each kind of battle, and shows only the one that fits. The game itself shows PostBattleScreen;
// this one is opened from the developers' console.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "screens/battle/results/post_battle_screen.h"

namespace vorn {

class ButtonSymbol;

class BattleResultSection : public Component {
 public:
  enum class EBattleType : uint8_t { Unknown, PVP, PVE, War, DefenceReplay };
  friend constexpr std::string_view NamesOf(EBattleType) {
    return "unknown pvp pve war defenceReplay";
  }
  static EBattleType GetBattleType(const BattleDirector& director);

  EBattleType battleType = EBattleType::Unknown;

  void Declare(Settings& settings) override;
};

class BattleResultScreen : public PostBattleScreen {
 public:
  // As PostBattleScreen::Show.
  static PostBattleScreen* Show(TileWorld& world) {
    return PostBattleScreen::Show(world, &config::UIConfig::battleResult);
  }

  void Declare(Settings& settings) override;

 private:
  void SetUpFor(BattleDirector& director) override;
  void GoOn(TileWorld& world) override;
  void ReplayClicked();

  std::vector<Handle<BattleResultSection>> battleTypeSections_;
  Handle<ButtonSymbol> replayButton_;
};

}  // namespace vorn
