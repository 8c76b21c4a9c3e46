// The stars of a league, which light up or go out on their way from one number to another. It
// stands on the row that they go into: ui/together/leagues/star_row.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"

namespace vorn {

class ObjectTemplate;
class QVUIGrid;

class AllianceLeagueStars : public Component {
 public:
  void Setup(int32_t previousStars, int32_t newStars, int32_t maxStars);

  void Declare(Settings& settings) override;

 private:
  Handle<QVUIGrid> starGrid_;
  int32_t mostStars_ = 0;  // for which there is room; a league may have thousands of steps
  Handle<const ObjectTemplate> emptyStarPrefab_, filledStarPrefab_;
  Handle<const ObjectTemplate> activatingStarPrefab_, deactivatingStarPrefab_;
};

}  // namespace vorn
