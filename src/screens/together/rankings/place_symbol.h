// A place in a ranking: its number, and behind that of each of the first three a medal. See
// ui/together/rankings/place.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/math/color.h"

namespace vorn {

class Label;
class Sprite;

class PlaceSymbol : public Component {
 public:
  void SetPlace(int32_t place);  // from 1

  void Declare(Settings& settings) override;

 private:
  Handle<Label> number_;
  Handle<Sprite> medal_;
  std::vector<std::string> medals_;  // the sprites, from the first place on
  Color color_ = kWhite, colorOnMedal_ = kWhite;
};

}  // namespace vorn
