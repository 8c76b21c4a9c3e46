// The panels beside what has just arrived on the space bridge: a new troop, or a power core. A tap
// anywhere goes on.
#pragma once

#include "engine/scene/component.h"
#include "engine/templates/action_call.h"
#include "records/forward.h"

namespace vorn {

class Label;
class Sprite;
class TroopStarComponent;

// What both have: ui/army/crystals/result.
class SpaceBridgeResult : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void Continue() { onContinue_(); }

  ActionCall onContinue_;
};

class SpaceBridgeTroopOverlay : public SpaceBridgeResult {
 public:
  void SetUp(const config::TroopUnlockReward& reward);

  void Declare(Settings& settings) override;

 private:
  void Greet(const config::TroopIdentityTemplate& troop);
  void ShowCollectionTroopDescription(const config::TroopUpgradePath& line);

  Handle<TroopStarComponent> troopStars_;
  Handle<Label> troopName_, troopUnlocked_, troopDesc_, collectionsLabel_, powerLevel_;
  Handle<Sprite> classIcon_;
  RoutineHandle greeting_;
};

class PowerCoreSpaceBridgeOverlay : public SpaceBridgeResult {
 public:
  void SetUp(const config::PowerCoreReward& reward);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> titleLabel_, descriptionLabel_;
  Handle<Sprite> classIcon_;
};

}  // namespace vorn
