// Who has attacked the player's base, and how long ago; over the replay of that attack.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class EmblemSymbol;
class Label;
class ReplayWorldSetup;

class AttackDetails : public Component {
 public:
  void Populate(const ReplayWorldSetup& setup);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> nameLabel_, allianceLabel_, defenceAgeLabel_;
  Handle<EmblemSymbol> emblem_;
};

}  // namespace vorn
