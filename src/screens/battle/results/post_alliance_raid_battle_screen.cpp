// The result of a raid, ui/battle/results/raid. It is neither won nor lost: what counts is the
// damage.

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "net/online_state.h"
#include "records/config/meta.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/battle/results/post_battle_screen.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "ui/labels/populate_util.h"

namespace vorn {

// Fills the raid's result once in SetUpFor, then changes it in two ways: a tween lets the
// destruction grow, and a listener swaps the headline if the server refuses the battle.
class PostAllianceRaidBattleScreen : public PostBattleScreen {
 public:
  void Declare(Settings& settings) override {
    PostBattleScreen::Declare(settings);
    settings.Require("counted", counted_);
    settings.Require("refused", refused_);
    settings.Require("baseNameLabel", baseNameLabel_);
    settings.Require("resultLabel", resultLabel_);
    settings.Require("battlePointsObject", battlePointsObject_);
    settings.Require("battlePointsLabel", battlePointsLabel_);
    settings.Require("baseDestructionLabel", baseDestructionLabel_);
    settings.Require("destructionBar", destructionBar_);
  }

 private:
  // An older battle's replay isn't paid, and knows no zone.
  void SetUpFor(BattleDirector& director) override {
    PostBattleScreen::SetUpFor(director);
    const TileWorld& world = BattleOf(director).World();
    // Null when the world was set up as something else, such as a replay. The points and the check
    // for a refusal are then left out.
    const auto* raid = dynamic_cast<const RaidWorldSetup*>(&world.Setup());
    // The opponent is the other side from the user's. His name stands in when there is no raid to
    // name a zone, and the label is empty if he is missing too.
    const EntityOwner* opponent =
        director.UserOnAttack() ? world.DefensiveOwner() : world.OffensiveOwner();
    baseNameLabel_->SetText(raid       ? raid->ZoneNameTranslation()
                            : opponent ? opponent->PlayerInfo().name
                                       : std::string());
    const bool isLumarch = ResolveFaction(world.Setup().GetShuttleFaction()) == Factions::Lumarch;
    resultLabel_->SetText(
        isLumarch ? Lang::Tran("allianceraid-factiontext-lumarch", "Light on every shore!")
                  : Lang::Tran("allianceraid-factiontext-vorthane", "Dusk over every wall!"));
    battlePointsObject_->SetActive(raid);
    if (raid) PopulateUtil::Populate(battlePointsLabel_, raid->GetDisplayEventPointsOnWin(world));
    // Must follow the lines that show the points, since a refused battle hides them again.
    if (raid) ShowWhetherItCounts(raid->battleId);
    const float destruction = GetDestructionPercentage(world);
    // A raid shows its destruction even at 0. For other setups a 0 is hidden.
    baseDestructionLabel_->Object().SetActive(raid || destruction > 0);
    destructionBar_->Object().SetActive(raid || destruction > 0);
    // Sets label and bar to the starting value, so that they don't keep the template's content
    // until the tween's first step.
    ShowDestruction(0);
    constexpr float kGrowSeconds = 1;
    TweenTo(*this, &PostAllianceRaidBattleScreen::shownDestruction_, destruction, kGrowSeconds)
        .OnUpdate([this] { ShowDestruction(shownDestruction_); });
  }

  // Its points are shown ahead of the server.
  void ShowWhetherItCounts(const std::string& battleId) {
    // Used both as listener and as a direct call, hence the parameters that take anything or
    // nothing. The id is copied, because the listener lives on after this method has returned.
    const auto show = [this, battleId](auto&&...) {
      // A battle without an id is never taken as refused, even if the stored id is empty as well.
      // A refusal of another battle doesn't match and leaves this one counted.
      const bool isRefused = !battleId.empty() && Online().raids.refusedBattleId == battleId;
      counted_->SetActive(!isRefused);
      refused_->SetActive(isRefused);
      battlePointsObject_->SetActive(!isRefused);
    };
    // The direct call catches a refusal that came before the screen opened, the listener one that
    // comes later.
    Listen(Online().raids.saveRefused, show);
    show();
  }

  // Takes percent, whereas the bar takes a share: 37.5 sets the bar to 0.375.
  void ShowDestruction(float percent) {
    baseDestructionLabel_->SetText(Lang::Tran("allianceraid-complete-destruction",
                                              {{"Value", FormatFixed(percent, 2)}},
                                              "[Value]% base destruction inflicted"));
    destructionBar_->SetValue(percent / 100);
  }

  Handle<Label> baseNameLabel_, resultLabel_, battlePointsLabel_, baseDestructionLabel_;
  Handle<SceneObject> counted_, refused_;  // the headline of either
  Handle<SceneObject> battlePointsObject_;
  Handle<ProgressBar> destructionBar_;
  // Driven by the tween, and passed on to label and bar at each update.
  float shownDestruction_ = 0;  // [percent]
};

REGISTER_COMPONENT(PostAllianceRaidBattleScreen);

}  // namespace vorn
