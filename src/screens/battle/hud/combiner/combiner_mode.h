// What a combiner does to the controls of a battle: its button sends it in, its own controls take
// the deploy bar's place, and the camera is with it until it falls.
#pragma once

#include <functional>
#include <vector>

#include "view/world/world_dependent.h"

namespace vorn {

class BattleCombinerHud;
class BattleDeployButton;
class CombinerCamera;
class DeployCombinerButton;
class DeployTechniqueButton;
class TileEntity;

class CombinerMode : public WorldDependent {
 public:
  Event<> changed;  // one is on its way, or has fallen and made room for the troops

  void Setup(std::function<void(BattleDeployButton&)> onClick);  // which hears all its buttons
  bool IsOn() const { return isOn_; }
  DeployCombinerButton* Button() const { return deployCombinerButton_; }  // may be null

  DeployTechniqueButton* SelectedTechnique() const;           // null for none
  void SelectTechnique(const BattleDeployButton* technique);  // another button deselects all

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void OnDestroyed() override;

  void Resume();
  void Begin(TileEntity& combiner);
  void Switch(bool on);

  Handle<DeployCombinerButton> deployCombinerButton_;
  Handle<BattleCombinerHud> combinerHud_;
  std::vector<Handle<SceneObject>> showOnCombinerMode_, hideOnCombinerMode_;

  std::function<void(BattleDeployButton&)> onClick_;
  Handle<CombinerCamera> combinerCam_;
  bool isOn_ = false;
};

}  // namespace vorn
