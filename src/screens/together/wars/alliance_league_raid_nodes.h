// The bases on the two maps of a war: whose each is, how it stands, and who has attacked it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "model/contests/war_progress.h"

namespace vorn {

class Label;
class RaidStrikeComponent;
class Sprite;
class UIScalingSprite;
class WarContestStage;
class WarNodeAttacks;

// That of the side's alliance; null for none.
const config::FactionConfig* GetFaction(const WarProgress::Side* side);

class WarMapNode : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  void ShowKeeper(const WarContestStage& war, const WarProgress::Side& attackers,
                  const WarProgress::Node& node);

 private:
  Handle<Label> playerName_;
  std::vector<Handle<UIScalingSprite>> castles_;
  Handle<WarNodeAttacks> attacks_;  // the user's next base, shown once more below the map, has none
};

// One that the user's side attacks, ui/together/wars/node.
class AllianceLeagueRaidMapNode : public WarMapNode {
 public:
  // The player is null for one who takes no part.
  void Setup(const WarContestStage& war, const WarProgress::Player* player,
             const WarProgress::Side& side, int32_t nodeIndex, bool isCurrent);
  void ShowFall();  // of its castle, just now

  void Declare(Settings& settings) override;

 private:
  using Objects = std::vector<Handle<SceneObject>>;

  Handle<SceneObject> falling_;
  Handle<Label> playerRole_, pointsPerStrike_;
  Handle<Sprite> playerRoleIcon_;
  Handle<RaidStrikeComponent> strikes_;  // where he has been, or is next
  // To be attacked now, beaten, out of reach for good, and not yet due: one of them is shown.
  Objects enableOnlyCurrent_, enableOnlyWon_, enableOnlyLost_, enableOnlyFuture_;
};

// One of the user's side, ui/together/wars/own_node.
class AllianceLeagueRaidDefenceNode : public WarMapNode {
 public:
  void Setup(const WarContestStage& war, const WarProgress::Side& attackers, int32_t nodeIndex);

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<SceneObject>> enableOnlyDefence_, enableOnlyDefenceLost_;
};

}  // namespace vorn
