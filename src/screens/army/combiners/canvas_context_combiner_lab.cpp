// The main section of the combiner lab's panel: who is active and until when, what is being raised,
// and the ways to activate one and into the lab.

#include <optional>
#include <string>
#include <utility>

#include "config/entities/names.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/combiner_rules.h"
#include "model/army/combiners/player_combiners.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/combiner_commands.h"
#include "records/config/entity.h"
#include "screens/army/combiners/activate_combiner_selector_dialog.h"
#include "screens/army/combiners/combiner_lab_dialog.h"
#include "screens/army/combiners/combiner_lab_rules.h"
#include "screens/army/combiners/combiner_texts.h"
#include "screens/home/buildings/panel/canvas_context_base.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/counters/countdown.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// What the panel's status line says about one combiner, with the time its countdown runs to.
struct RunningStep {
  std::string text;
  std::optional<DateTime> finishAt;  // none once it is done
};

// None while all the player's combiners are at rest.
std::optional<RunningStep> FindRunningStep(PlayerCombiners& combiners) {
  // The first combiner in the list that isn't at rest decides, and later ones aren't looked at. If
  // the first is ready and the second is leveling up, the second one's text and finish time are
  // returned.
  for (Combiner* combiner : combiners.GetUnlockedCombiners()) {
    // Comes before the statuses are read, so that they already include whatever it updates.
    combiner->CheckIfReadyToUpdateState();
    const std::string name = GetName(GetQueryEnv(User()), combiner->LevelTemplate());
    const auto text = [&](std::string_view key, std::string_view fallback) {
      return Lang::Tran(key, {{"combiner", name}}, fallback);
    };
    if (combiner->RankUpStatus() == Combiner::RankUpState::RankingUp) {
      return RunningStep{text("context-combiner-ranking-up", "Combiner Ranking Up"),
                         combiner->RankUpFinishTime()};
    }
    if (combiner->LevelUpStatus() == Combiner::LevelUpState::LevelingUp) {
      return RunningStep{text("context-combiner-leveling-up", "Combiner Leveling Up"),
                         combiner->LevelUpFinishTime()};
    }
    if (combiner->UnlockStatus() == Combiner::UnlockState::Unlocking) {
      return RunningStep{text("context-combiner-unlocking", "Combiner Unlocking"),
                         combiner->UnlockTime()};
    }
    // Reached when no step is running. A combiner that is ready is at rest and is passed over; one
    // that isn't has a finished step still to be dealt with in the lab, so it gets a text but no
    // time.
    if (combiner->ReadyToUse()) continue;
    return RunningStep{text("context-combiner-done", "[combiner] waits in the lab"), {}};
  }
  return {};
}

}  // namespace

// Everything shown is rebuilt by RefreshState, from Populate or from the next frame after a signal
// has set isStale_. The button handlers work out price and permission again instead of relying on
// what was last shown.
class CanvasContextCombinerLab : public CanvasContextBase {
 public:
  void Declare(Settings& settings) override {
    CanvasContextBase::Declare(settings);
    settings.Require("portrait", portrait_);
    settings.Require("combinerName", combinerName_);
    settings.Require("combinerDescription", combinerDescription_);
    settings.Require("labActiveCountdown", labActiveCountdown_);
    settings.Require("combinerStep", combinerStep_);
    settings.Require("combinerStatus", combinerStatus_);
    settings.Require("combinerCountdown", combinerCountdown_);
    settings.Require("activateButton", activateButton_);
    settings.Require("greyButton", greyButton_);
    settings.Require("enterLabButton", enterLabButton_);
    settings.Action("ActivateClicked", this, &CanvasContextCombinerLab::ActivateClicked);
    settings.Action("GreyClicked", this, &CanvasContextCombinerLab::GreyClicked);
    settings.Action("OpenLab", this, &CanvasContextCombinerLab::OpenLab);
  }

  void Populate(TileEntity& entity) override {
    CanvasContextBase::Populate(entity);
    RefreshState();
  }

 private:
  void OnCreated() override {
    // Just sets a flag, so several signals in one frame cost one refresh, and a signal raised
    // during a refresh can't start another inside it. The generic parameters let one lambda serve
    // signals with different arguments.
    const auto refresh = [this](auto&&...) { isStale_ = true; };
    Listen(User().Combiners().activated, refresh);
    Listen(User().Combiners().combinerUpdated, refresh);
    Listen(User().resources.changed, refresh);
    Listen(labActiveCountdown_->finished, refresh);
    Listen(combinerCountdown_->finished, refresh);
  }

  void OnFrame() override {
    CanvasContextBase::OnFrame();
    // Without an entity or a profile the flag stays set and the refresh is made up for later.
    // RefreshState needs both: Activation() dereferences the entity, and the rest reads the user.
    if (isStale_ && CurrentEntity() && Session::HasProfile()) RefreshState();
  }

  void RefreshState() {
    // Cleared first, so that a change signalled while refreshing is kept for the next frame.
    isStale_ = false;
    PlayerCombiners& combiners = User().Combiners();
    const Combiner* active = combiners.ActiveCombiner();
    // With nobody active, the combiner in the lab is shown in grey instead.
    ShowCombiner(active ? active : combiners.CombinerInLab(), /*greyedOut=*/!active);
    labActiveCountdown_->Object().SetActive(active != nullptr);
    if (active) labActiveCountdown_->SetTargetTime(combiners.ActivatedUntil());

    const std::optional<RunningStep> step = FindRunningStep(combiners);
    combinerStep_->SetActive(step.has_value());
    if (step) combinerStatus_->SetText(step->text);
    // A finished step has a text but no time, so the status line stays while the countdown is
    // hidden.
    combinerCountdown_->Object().SetActive(step && step->finishAt);
    if (step && step->finishAt) combinerCountdown_->SetTargetTime(*step->finishAt);

    ShowActivation(active);
    enterLabButton_->SetClickable(!combiners.Combiners().empty());
  }

  void ShowCombiner(const Combiner* combiner, bool greyedOut) {
    if (!combiner) return;
    // Portrait and faction visuals are loaded when another combiner takes the place. shown_ starts
    // as null, so the first one is loaded too.
    if (std::exchange(shown_, combiner) != combiner) {
      LoadPortraitInto(portrait_, PortraitOf(&combiner->IdentityTemplate()));
      SetUpFactionVisuals(Object(), combiner->IdentityTemplate().faction());
    }
    // Set on every refresh, since the same combiner can become active or get a new level template,
    // from which the name comes.
    portrait_->SetGrey(greyedOut);
    combinerName_->SetText(GetName(GetQueryEnv(User()), combiner->LevelTemplate()));
  }

  void ShowActivation(const Combiner* active) {
    const config::CombinerActivationTemplate* activation = Activation();
    // An active combiner is priced as itself; otherwise the only one is, or none if the player is
    // yet to choose.
    const std::optional<ActivationCost> cost =
        ActivationResources(User(), activation, active ? active : OnlyCombiner());
    if (active) {
      combinerDescription_->SetText(Lang::Tran("context-combiner-activated", "Combiner activated"));
    } else if (activation && User().Combiners().CanBeActivated()) {
      // Dearer means above the template's own first cost: a price of 150 against 100 picks the
      // other text, while 100 against 100 doesn't. The template's list of costs must not be empty
      // here.
      const bool isDearer = cost && cost->price.amount > activation->costs.front().amount;
      combinerDescription_->SetText(
          Lang::Tran(isDearer ? "context-combiner-dearer" : "context-combiner-activate-now",
                     {{"time", CombinerTexts::GetDuration(*activation)}}, "Activate Combiner Now"));
    } else {
      combinerDescription_->SetText(Lang::Tran("context-combiner-not-ready", "Combiner Not Ready"));
    }
    const bool canActivate = CanActivate();
    // Exactly one of the two buttons is visible, and both get the same amounts below, so the swap
    // doesn't change the price the player sees.
    activateButton_->Object().SetActive(canActivate);
    greyButton_->Object().SetActive(!canActivate);
    // Comes after the swap, so the right button is visible even when there is no price to put on
    // it.
    if (!cost) return;
    const config::Resource ownedAndPrice[] = {cost->owned, cost->price};
    activateButton_->SetupCosts(ownedAndPrice, MultiCostButton::ButtonUse::Cap);
    greyButton_->SetupCosts(ownedAndPrice, MultiCostButton::ButtonUse::Cap);
  }

  // Null for a lab that can't.
  const config::CombinerActivationTemplate* Activation() const {
    // Needs a current entity; the click handlers and OnFrame check for one before they get here.
    return CurrentEntity()->Building()->Template().combinerActivation.get();
  }

  // Null where the player chooses one, and sees its price then.
  static const Combiner* OnlyCombiner() {
    return Online().Context().IsFeatureEnabled(ClientFeatureType::MultipleCombiners)
               ? nullptr
               : User().Combiners().FirstCombiner();
  }

  bool CanActivate() const {
    // All three must hold: there is a price, the player's combiners allow an activation, and he
    // can pay. Where he has yet to choose, the price is the one without a combiner.
    const std::optional<ActivationCost> cost =
        ActivationResources(User(), Activation(), OnlyCombiner());
    return cost && User().Combiners().CanBeActivated() && User().resources.CanAfford(cost->price);
  }

  void ActivateClicked() {
    // Checked again at the tap, because resources or combiners may have changed since the last
    // refresh.
    if (!CurrentEntity() || !CanActivate()) return;
    // With a single candidate the command goes out at once; otherwise the selector dialog takes
    // over and sends it after the choice. The panel ends either way.
    if (const Combiner* combiner = OnlyCombiner()) {
      ActivateCombinerLabCommand::CreateAndEnqueue(Online(), *Activation(), combiner);
    } else {
      ActivateCombinerSelectorDialog::Show(*Activation());
    }
    End();
  }

  // The description says what else may keep him from it.
  void GreyClicked() {
    // Goes on only if the price is what stands in the way; obtaining resources wouldn't help
    // otherwise.
    if (!CurrentEntity() || !User().Combiners().CanBeActivated()) return;
    const std::optional<ActivationCost> cost =
        ActivationResources(User(), Activation(), OnlyCombiner());
    // Needs no callback: a change of resources reaches the panel through the listener set up in
    // OnCreated.
    if (cost) Requirements::Act(cost->price, {User()}, nullptr);
  }

  void OpenLab() {
    CombinerLabDialog::Show();
    End();
  }

  Handle<UIScalingSprite> portrait_;
  Handle<Label> combinerName_, combinerDescription_, combinerStatus_;
  Handle<Countdown> labActiveCountdown_, combinerCountdown_;
  Handle<SceneObject> combinerStep_;  // while one is being raised
  Handle<MultiCostButton> activateButton_, greyButton_;
  Handle<ButtonSymbol> enterLabButton_;

  const Combiner* shown_ = nullptr;
  bool isStale_ = false;
};

REGISTER_COMPONENT(CanvasContextCombinerLab);

}  // namespace vorn
