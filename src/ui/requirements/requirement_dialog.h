// Tells the player what he lacks, and offers one way to get it. The rules open it through
// PlayerUi::ShowRequirement, so a screen only calls Requirements::Act.
#pragma once

#include <functional>

#include "model/context/player_ui.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class MultiCostButton;
class Sprite;
class Widget;

class RequirementDialog : public BaseDialog {
 public:
  // Called once, after the dialog has closed: with true for the call to action.
  using Answer = std::function<void(bool)>;

  // A service of the scene: only the screens above can picture a building.
  struct Events {
    Event<Widget&, const config::BuildingTemplate&> buildingWanted;  // with the place for it
  };

  // Without a template it answers false at once, and gives null.
  static RequirementDialog* Show(const RequirementDialogData& data, Answer answer);

  void Close() override;
  void CloseClicked() override;
  void CloseFromEscKey() override { CloseClicked(); }

  void Declare(Settings& settings) override;

 private:
  void Setup(const RequirementDialogData& data);
  void CTAClicked() { CloseAndAnswer(true); }
  void CloseAndAnswer(bool accepted);

  Handle<MultiCostButton> button_;
  Handle<Label> descLabel_, bodyLabel_;
  Handle<Sprite> image_;
  Handle<Widget> building_;
  Handle<SceneObject> freeTopup_;

  Answer answer_;
};

}  // namespace vorn
