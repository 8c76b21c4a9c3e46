// The result of an attack on a base of a war, ui/battle/results/war: what it has brought, and what
// is left to try.
#pragma once

#include <string>
#include <vector>

#include "foundation/math/color.h"
#include "screens/battle/results/post_battle_screen.h"
#include "ui/counters/animated_number.h"

namespace vorn {

class EmblemSymbol;
class Label;
class RaidStrikeComponent;
class WarContestStage;

class PostWarBattleScreen : public PostBattleScreen {
 public:
  // If this was the user's last battle in the war, for he has beaten the last base or is out of
  // strikes. Null while there is more to do, and outside a war.
  static PostBattleScreen* ShowEndOfRaid(TileWorld& world);

  void Declare(Settings& settings) override;

 private:
  void SetUpFor(BattleDirector& director) override;
  void GoOn(TileWorld& world) override;
  void ShowProgress(const WarContestStage& war, const std::string& nodeId, bool didWin);
  void DrawNodePoints();

  Handle<Label> allianceName_, opponentName_;
  Handle<EmblemSymbol> emblem_;  // of the opponent's alliance
  std::vector<Handle<SceneObject>> victoryVfx_, lostVfx_;

  Handle<SceneObject> progress_;  // all of the following, for who has a part in the war
  Handle<SceneObject> noPart_;    // instead, for who has lost it
  Handle<Label> noPartReason_;
  Handle<Label> nodePointsEarnedLabel_, nodePointsNote_, pointsValueText_, strikesText_;
  Handle<RaidStrikeComponent> strikeComponent_;
  Color victoryColor_ = kWhite;  // of the points for this base

  bool endsRaid_ = false;  // it is the last one of the user's raid, see ShowEndOfRaid

  AnimatedNumber nodePoints_{*this, [this] { DrawNodePoints(); }};
};

// The base of a war that was attacked in the battle, or in that of its replay. Empty outside one.
const std::string& GetWarNode(const BattleDirector& director);

}  // namespace vorn
