// The techniques of a battle: which one the player has selected, what it aims at, and the tap that
// uses it. BattleDeployer hands it the clicks on its buttons and the taps on the battlefield.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"
#include "records/forward.h"
#include "screens/battle/hud/deploy/battle_deploy_button.h"
#include "view/world/world_dependent.h"

namespace vorn {

class BattleManaBar;
class CombinerMode;
class DeployManaOverlay;
class DeployTechniqueButton;
class Label;
class TechniqueInfoTip;
class TechniqueTapController;
class TileEntity;
class TroopTechniqueButtonController;
class Widget;

class TechniqueChoice : public WorldDependent {
 public:
  Event<TryDeployResult, Vector3> refused;  // one that had to wait, and for what ground [tiles]

  void Setup(std::function<void(BattleDeployButton&)> onClick);  // which hears all its buttons

  // ---- Which one ----
  DeployTechniqueButton* Selected() const;  // a troop's or the combiner's, or null
  // That button or, without one, the first of that troop. Asked again, a button deselects itself.
  void Select(const config::TroopTemplate* troop, const BattleDeployButton* clicked);
  void SelectTroop(const TileEntity* troop);  // null ends all aiming
  bool SelectTroopAt(Vector3 ground);         // false if the tap isn't meant for one

  // ---- Its use. `deploy` has a button deploy on a ground ----
  using Deploy = std::function<TryDeployResult(BattleDeployButton&, Vector3)>;
  std::optional<TryDeployResult> TryUse(Vector3 tapped, const Deploy& deploy);  // the same

  void KeepQuiet() { timeSinceVoice_ = 0; }  // something else has just been deployed

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  void ShowAim();
  static void MakeWayFor(const std::vector<TileEntity*>& targets, Widget& description);
  void ShowInfo(const DeployTechniqueButton* selected);
  void CheckReady();
  void DropUnusable();
  void ShowMana();
  void UseWaiting();
  DeployTechniqueButton* SelectedOfTroop() const;

  Handle<BattleManaBar> manaBar_;
  Handle<TroopTechniqueButtonController> techniqueButtons_;
  Handle<TechniqueTapController> techniqueTapController_;
  Handle<TechniqueInfoTip> techniqueInfoTip_;
  Handle<SceneObject> targetModeOverlay_;  // while a troop or the combiner aims
  Handle<Label> targetTip_;                // whether anything is in its reach
  std::vector<Handle<Widget>> descriptions_;

  Handle<CombinerMode> combiner_;  // on its own object
  bool areReady_ = false;          // any, in the last frame
  float timeSinceVoice_ = 0;       // [s] since the last deployment

  // Aimed while its troop was busy for a moment; it follows as soon as that is over.
  struct Waiting {
    Handle<DeployTechniqueButton> button;
    Vector2 tile;
    float secondsLeft;
  };
  std::vector<Waiting> waiting_;  // at most one for each button

  Handle<DeployManaOverlay> aimedMana_;
  const BattleDeployButton* aimedManaOf_ = nullptr;
};

}  // namespace vorn
