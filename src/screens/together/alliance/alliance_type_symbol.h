// How one gets into an alliance: an icon and a text.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "model/alliance/alliance_info.h"

namespace vorn {

class Label;
class Sprite;

class AllianceTypeSymbol : public Component {
 public:
  void Set(AllianceType type, std::string text);

  void Declare(Settings& settings) override;

 private:
  Handle<Sprite> typeIcon_;
  Handle<Label> typeLabel_;
  std::vector<std::string> icons_;  // the sprites of open, closed and by request
};

}  // namespace vorn
