// One who has attacked a base of a war, and how that went: ui/together/wars/attacker.
#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "model/profile/battle_replay_id.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class Label;

class DefensiveReplayItem : public Component {
 public:
  // Without a stored battle there is none to watch.
  void Repopulate(const model::WarPlayerProgressTO& player, std::optional<BattleReplayId> replay,
                  bool playerWon);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> playerName_, outcome_;
  Handle<ButtonSymbol> replayButton_;
  Color wonColor_, lostColor_;
};

}  // namespace vorn
