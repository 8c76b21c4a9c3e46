// The star rating of a troop, a combiner or a reward: objects for each count, or a strip of stars,
// and a border that goes with it. See ui/parts/stars.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "records/forward.h"

namespace vorn {

class Sprite;

class TroopStarComponent : public Component {
 public:
  void SetStars(int32_t stars, bool isLocked = false);
  void SetTroop(const config::TroopTemplate* troop, bool isLocked = false);  // none for null
  void SetTroop(const config::TroopUpgradePath* line, bool isLocked = false);

  void Declare(Settings& settings) override;

 private:
  bool ShowStarObjects(int32_t stars);  // whether there is any to show

  std::array<std::vector<Handle<SceneObject>>, 5> starObjects_;  // from one star on
  bool cumulative_ = false;                                      // those of fewer stars show too

  // Both lists are by stars, from one on; the last entry serves all higher ratings.
  Handle<Sprite> starsTile_;  // where no star object shows
  std::vector<Color> starColors_;
  std::optional<Color> lockedColor_;

  Handle<Sprite> border_;
  std::vector<std::string> borderSprites_;
  std::string lockedBorderSprite_;
};

}  // namespace vorn
