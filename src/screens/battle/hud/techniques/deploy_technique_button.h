// The button of one technique of a troop or of the combiner. It rises when the troop is on the
// field, shows whether the technique can be used and what it costs, and leaves when the troop
// falls.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/tweens/tween.h"
#include "screens/battle/hud/deploy/battle_deploy_button.h"
#include "screens/battle/hud/techniques/technique_aim.h"

namespace vorn {

class Label;
class Sprite;
class TechniqueTapController;
class UIScalingSprite;

class DeployTechniqueButton : public BattleDeployButton {
 public:
  void SetTroop(const config::TroopTemplate& troop, int32_t techniqueLevel,
                const config::TechniqueTemplate& technique);
  void SetCombiner(const config::CombinerLevelTemplate& combiner,
                   const config::TechniqueTemplate& technique);

  using BattleDeployButton::SetHighlightKey;

  TileEntity* TroopEntity() const { return unit_; }  // null until it is on the field
  const config::TechniqueTemplate* Technique() const { return technique_; }
  int32_t TechniqueLevel() const { return techniqueLevel_; }

  bool CanDoTechnique() const;      // now
  bool CanSelectTechnique() const;  // as of the last tick; also while the unit is busy
  bool IsDisabledAndSelected() const;

  void SetSelection(bool selected) override;  // true for a selected one deselects it
  TryDeployResult TryDeploy(Vector2 tile) override;
  Event<> techniquePressChanged;  // it was selected, and has been used or has lost its troop

  void Declare(Settings& settings) override;

 private:
  void OnFixedStep() override;

  void SetTechnique(const config::TechniqueTemplate& technique);
  TechniqueDeployabilityState GetCanDoTechniqueEnum(std::optional<Vector3> position = {}) const;
  bool CanPay() const;  // beside what else is ordered for this tick
  TechniqueTapController* GetTapController();
  void FindUnit();
  bool HasLostItsTroop() const;
  void Retire();
  void RefreshDeployableAndReposition();
  void ShowAvailability();
  void MoveTo(float height);
  void ShowBusy();
  void ShowCostAndCooldown();

  Handle<SceneObject> room_;  // hidden while a troop is not on the field
  Handle<SceneObject> card_;  // moves up and down in that
  Handle<UIScalingSprite> picture_;
  Handle<SceneObject> cost_;  // with its symbol; unknown until the giant has landed
  Handle<Label> costLabel_, levelLabel_;
  Handle<UIScalingSprite> troopPicture_;
  Handle<UIScalingSprite> fallen_;  // its troop, in the place of the card once that has sunk away
  Handle<Sprite> cooldownSprite_;
  Handle<SceneObject> busyOverlay_, readyVfx_;

  const config::CombinerLevelTemplate* combiner_ = nullptr;
  const config::TechniqueTemplate* technique_ = nullptr;
  int32_t techniqueLevel_ = 0;
  TileEntity* unit_ = nullptr;
  Subscription onWorldEnding_;
  Handle<TechniqueTapController> tapController_;

  TechniqueDeployabilityState state_ = TechniqueDeployabilityState::WeAreDead;
  bool wasAlive_ = false, isDead_ = false;
  std::optional<uint32_t> orderedForTick_;  // which may wait, for a script can stop the world
  std::optional<float> height_;  // [units] of the card, where it is or is going
  Tween moving_;
};

}  // namespace vorn
