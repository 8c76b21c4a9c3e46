// Shows a rising number for every hit and every heal in the world on the screen. The session keeps
// it.
#pragma once

#include <vector>

#include "screens/battle/hud/combat_text/floating_combat_text_overlay.h"

namespace vorn {

struct AttackData;
class TileEntity;
class TileWorld;

class CombatTextOverlays {
 public:
  CombatTextOverlays();

 private:
  struct Text {
    Handle<FloatingCombatTextOverlay> overlay;
    // What it has last risen for.
    const TileEntity* target = nullptr;
    CombatTextType type = CombatTextType::Building;
  };

  void Attach(TileWorld& world);
  void Detach();
  void HandleOwnedEntityReceivedAttack(const AttackData& attack);
  Text* AddText();  // null if none can be made

  std::vector<Text> texts_;  // as many as were ever seen at once in this world
  std::vector<Subscription> onOwners_;
  Subscription onPopulated_, onLeavingWorld_;
};

}  // namespace vorn
