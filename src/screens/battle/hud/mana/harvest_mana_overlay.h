// Mana on its way from the building that gave it to the mana bar: a particle for each point, one
// after the other. It ends when the last has arrived, or when the bar is no longer shown.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/object_template.h"

namespace vorn {

class BattleManaBar;
class TileEntity;

class HarvestManaOverlay : public Component {
 public:
  // Nothing if the config names no template.
  static void Create(const TileEntity& giver, int32_t mana, BattleManaBar& manaBar);

  void Declare(Settings& settings) override;

 private:
  struct Particle {
    Handle<SceneObject> object;
    float waitSeconds = 0;
    float progress = 0;  // from 0 to 1
  };

  void OnLateFrame() override;
  void Fly(Particle& particle, Vector3 from, Vector3 to);

  Handle<const ObjectTemplate> particle_;
  float intervalSeconds_ = 0.1f;
  float travelSpeed_ = 360;  // [units/s] at the start

  Handle<BattleManaBar> manaBar_;
  Vector3 viewPosition_;  // of the giver
  std::vector<Particle> particles_;
};

}  // namespace vorn
