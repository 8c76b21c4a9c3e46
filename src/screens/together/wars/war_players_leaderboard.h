// The fighters of both sides of a war, the best beside the best: ui/together/wars/players. One side
// may have more of them than the other.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "model/contests/war_progress.h"

namespace vorn {

class EmblemSymbol;
class Label;
class ProgressBar;
class QVPooledUITable;
class RaidStrikeComponent;
class Sprite;
class WarContestStage;

// One half of a row.
class WarFighterSymbol : public Component {
 public:
  // Null for nobody. Of the own side somebody may have left since he fought.
  void Show(const WarProgress::Player* fighter, int32_t initialMorale, bool hasOpponent,
            bool hasLeft = false);
  void ShowStrikes(int32_t left);

  void Declare(Settings& settings) override;

 private:
  void ShowRole(const WarProgress::Player& fighter);

  Handle<SceneObject> fighter_;  // all that tells of him
  Handle<Label> name_, role_, score_;
  Handle<Sprite> roleIcon_;
  Handle<ProgressBar> morale_;
  Handle<EmblemSymbol> emblem_;
  Handle<RaidStrikeComponent> strikes_;  // only of the own side
  bool isRival_ = false;
  Color color_ = kWhite, colorWhenAlone_ = kWhite;  // of his name and his score
};

class WarPlayersLeaderboardItem : public Component {
 public:
  struct Row {
    std::optional<WarProgress::Player> left, right;
    int32_t strikesOfLeft = 0;
    bool leftIsGone = false;
  };
  void Repopulate(const Row& row, int32_t initialMorale);

  void Declare(Settings& settings) override;

 private:
  Handle<WarFighterSymbol> left_, right_;
};

class WarPlayersLeaderboardPanel : public Component {
 public:
  void Setup(const Alliance& own, WarContestStage& war);  // follows it from now on
  void ShowPast(const Alliance& own, const model::ContestTO& war);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void Refresh();
  void Show(const WarProgress& war, const config::AllianceWarConfig* rules, bool isFought);
  void ShowRows(std::vector<WarPlayersLeaderboardItem::Row> rows);

  Handle<QVPooledUITable> table_;

  const Alliance* alliance_ = nullptr;
  const WarContestStage* war_ = nullptr;  // it stays as long as the profile
  std::vector<Subscription> onWar_;
  bool refreshedWhileInactive_ = false;

  std::vector<WarPlayersLeaderboardItem::Row> rows_;
  int32_t initialMorale_ = 0;
};

}  // namespace vorn
