// A league of the alliances, and how many of its stars one has: ui/together/leagues/own_league.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class Alliance;
class Label;
class Sprite;

class AllianceLeagueInfo : public Component {
 public:
  // Without a progress there are no stars, and for a level that isn't there nothing at all.
  void Setup(int32_t leagueLevel, std::optional<int32_t> progress);
  void Setup(const Alliance* alliance);  // null: none

  // As one of a list: whether the user's alliance is in it, and whether it is the chosen one.
  void SetMarks(bool isCurrent, bool isSelected);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { OnFrame(); }
  void OnFrame() override;
  void ShowStars(int32_t count, std::optional<int32_t> progress);

  bool automaticallyMyAlliance_ = false;  // always that of the user's alliance
  Handle<Label> leagueName_;
  Handle<Sprite> leagueIcon_;
  // For each star what is shown once it is won, and what until then.
  std::vector<Handle<SceneObject>> levelProgressFills_, levelProgressContainers_;
  bool levelProgressCumulativeFill_ = true;      // else only the last one won
  bool levelProgressContainerWithFill_ = false;  // the container stays below what fills it
  Handle<SceneObject> current_, selected_;
};

}  // namespace vorn
