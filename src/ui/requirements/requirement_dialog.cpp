#include "ui/requirements/requirement_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "content/loading/load_into.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {

RequirementDialog* RequirementDialog::Show(const RequirementDialogData& data, Answer answer) {
  auto* dialog = RootUI::LoadShowDialog<RequirementDialog>([&](const GameData& game) {
    return data.dialog ? data.dialog : game.UIConfig().defaultResourceRequirementDialog();
  });
  if (dialog) {
    dialog->answer_ = std::move(answer);
    dialog->Setup(data);
  } else if (answer) {
    answer(false);
  }
  return dialog;
}

void RequirementDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("button", button_);
  settings.Add("descLabel", descLabel_);
  settings.Add("bodyLabel", bodyLabel_);
  settings.Add("image", image_);
  settings.Add("building", building_);
  settings.Add("freeTopup", freeTopup_);
  settings.Action("CTAClicked", this, &RequirementDialog::CTAClicked);
}

void RequirementDialog::Setup(const RequirementDialogData& data) {
  if (Frame()) Frame()->SetTitle(data.title);
  PopulateUtil::Activate(descLabel_, data.desc);
  PopulateUtil::Activate(bodyLabel_, data.body);
  if (building_ && data.building) {
    SceneObjectUtils::SetActiveIfExists(image_, false);
    Service<Events>().buildingWanted.Raise(*building_, *data.building);
  } else if (image_ && data.image) {  // else the template's own picture stays, in its tint
    image_->SetColor(kWhite);
    LoadInto(image_, data.image);
  }

  const bool isPaid = !data.freeTopup && HasCost(&data.resourceCost);
  button_->SetupCost(isPaid ? &data.resourceCost : nullptr);
  SceneObjectUtils::SetActiveIfExists(freeTopup_, data.freeTopup);
  button_->SetText(data.callToAction.empty() ? Lang::Tran("button-continue", "Continue")
                                             : data.callToAction);
}

void RequirementDialog::Close() {
  CloseAndAnswer(false);
}

void RequirementDialog::CloseClicked() {
  ClearSelection();
  Close();
}

void RequirementDialog::CloseAndAnswer(bool accepted) {
  // Taken first: closing calls handlers, and they or the answer may close it again.
  const Answer answer = std::exchange(answer_, {});
  BaseDialog::Close();
  if (answer) answer(accepted);
}

REGISTER_COMPONENT(RequirementDialog);

}  // namespace vorn
