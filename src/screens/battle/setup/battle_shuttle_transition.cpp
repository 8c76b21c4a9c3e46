/*
 * Opens the squad dialog and returns its answer while that is still undecided. A routine goes on
 * meanwhile: it draws the curtain, takes the world down if only a travel can follow, shows the
 * stage and lets the dialog fill its places through a callback.
 */
#include "screens/battle/setup/battle_shuttle_transition.h"

#include <utility>

#include "records/config/ui.h"
#include "screens/battle/setup/battle_setup_presentation.h"
#include "screens/battle/setup/battle_setup_troop_selector.h"
#include "screens/battle/take_down_view.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "ui/curtain/transition.h"
#include "ui/presentations/view_factory.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

FrameRoutine SetStage(Handle<BattleSetupTroopSelector> dialog, bool leadsToTravel) {
  // The lock is a local of the routine, so it is held across the waits below.
  const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
  co_await Transition::WaitUntilFadedIn();
  if (leadsToTravel) co_await TakeDownWorldView();
  FrameRoutine showing = BattleSetupTroopSelectView::Show(
      &config::UIConfig::TroopSelectViewPrefab, dialog, [dialog] { dialog->SetUpShuttleTroops(); });
  co_await std::move(showing);
}

}  // namespace

SquadAnswerPtr BattleShuttleTransition::Show(SquadQuestion question) {
  const auto presentation =
      ViewFactory::Create<BattleSetupTroopSelectorPresentation>(std::move(question));
  auto* dialog = ViewFactory::Show<BattleSetupTroopSelector>(presentation);
  // Without a dialog the answer is closed and confirmed from the start, and onConfirm has run
  // before the caller gets it.
  if (!dialog) {
    if (presentation->question.onConfirm) presentation->question.onConfirm();
    return std::make_shared<SquadAnswer>(SquadAnswer{.closed = true, .confirmed = true});
  }
  Scenes().Start(SetStage(dialog, presentation->question.leadsToTravel));
  return presentation->answer;
}

}  // namespace vorn
