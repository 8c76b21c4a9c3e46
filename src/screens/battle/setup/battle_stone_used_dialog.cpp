// Tells that a battle has cost one of the player's stones, ui/battle/setup/stone_used. Its clip
// says when that is spent and when all is over. Battles start without it; the developers' console
// has it.

#include <algorithm>
#include <string>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/profile/stored_resources.h"
#include "session/session.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleStoneUsedDialog : public BaseDialog {
 public:
  void CloseFromEscKey() override {}

  void Declare(Settings& settings) override {
    BaseDialog::Declare(settings);
    settings.Require("stonesLabel", stonesLabel_);
    settings.Action("OnAnimationEvent", this, &BattleStoneUsedDialog::OnAnimationEvent);
  }

 private:
  void OnFirstFrame() override {
    BaseDialog::OnFirstFrame();
    ShowStones(0);
  }

  // The clip does it all, and without the sounds of other dialogs.
  void TransitionDialogIn() override {
    Object().SetActive(true);
    ApplyContext();
  }
  void TransitionDialogOut() override { Object().Destroy(); }

  void OnAnimationEvent(const std::string& event) {
    if (event == "spend") ShowStones(1);
    if (event == "ended") Close();
  }

  void ShowStones(int32_t spent) {
    const int32_t left = User().resources.Get(config::ResourceType::Stones) - spent;
    stonesLabel_->SetText("x" + std::to_string(std::max(0, left)));
  }

  Handle<Label> stonesLabel_;
};

REGISTER_COMPONENT(BattleStoneUsedDialog);

}  // namespace vorn
