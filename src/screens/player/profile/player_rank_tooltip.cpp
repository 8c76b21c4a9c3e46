// What the tooltip of the player's level adds: how far the next one is, and a way to learn what
// levels are good for.

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_info.h"
#include "records/config/ui.h"
#include "screens/shared/slides/tutorial_slide_dialog.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

class PlayerRankTooltip : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("nextLevelLabel", nextLevelLabel_);
    settings.Require("learnMoreButton", learnMoreButton_);
    settings.Action("LearnMore", this, &PlayerRankTooltip::LearnMore);
  }

 private:
  static constexpr char kTutorialSlideId[] = "player_rank";

  void OnEnabled() override {
    learnMoreButton_->SetActive(Data().GetTutorialSlideById(kTutorialSlideId) != nullptr);
    if (!Session::HasProfile()) return;
    const auto [current, next] = User().Info().GetCurrentAndNextXP(/*cumulative=*/true);
    const int32_t missing = next - current;  // below 1 at the top
    PopulateUtil::Activate(
        nextLevelLabel_,
        missing < 1 ? ""
                    : Lang::Tran("PlayerXPTooltipSub", {{"xpReq", AddCommasToNumber(missing)}},
                                 "[xpReq] RANK POINTS TO NEXT LEVEL"));
  }

  void LearnMore() { TutorialSlideDialog::ShowDialog(kTutorialSlideId); }

  Handle<Label> nextLevelLabel_;
  Handle<SceneObject> learnMoreButton_;
};
REGISTER_COMPONENT(PlayerRankTooltip);

}  // namespace vorn
