#include "screens/battle/setup/battle_shuttle_transition.h"

#include <utility>

#include "records/config/ui.h"
#include "screens/battle/setup/battle_setup_presentation.h"
#include "screens/battle/setup/battle_setup_troop_selector.h"
#include "screens/showcase/troop_select_view.h"
#include "ui/presentations/view_factory.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

std::shared_ptr<const SquadAnswer> BattleShuttleTransition::Show(SquadQuestion question) {
  const auto presentation =
      ViewFactory::Create<BattleSetupTroopSelectorPresentation>(std::move(question));
  auto* dialog = ViewFactory::Show<BattleSetupTroopSelector>(presentation);
  if (!dialog) return nullptr;
  Scenes().Start(BattleSetupTroopSelectView::Show(&config::UIConfig::TroopSelectViewPrefab, dialog,
                                                  [dialog] { dialog->SetUpShuttleTroops(); }));
  return presentation->answer;
}

}  // namespace vorn
