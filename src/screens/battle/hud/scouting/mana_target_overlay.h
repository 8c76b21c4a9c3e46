// The badge over a building that tells how much mana its fall gives: while the attacker scouts, and
// at home while edit mode shows its information.
#pragma once

#include "view/anchors/world_tracking_ui.h"

namespace vorn {

class Label;
class ManaStorage;
class Session;

class ManaTargetOverlay : public WorldTrackingUI {
 public:
  static ManaTargetOverlay* CreateIfRequired(const ManaStorage& storage);  // or null

  void Declare(Settings& settings) override;

 private:
  void Init(const ManaStorage& storage);

  Handle<Label> amountLabel_;
  Handle<SceneObject> overlay_;  // what edit mode shows and hides
};

// From now on each building that is worth one has one.
void ConnectManaTargetOverlays(Session& session);

}  // namespace vorn
