#include "screens/battle/setup/battle_shuttle_transition.h"

#include <utility>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "records/config/ui.h"
#include "screens/battle/setup/battle_setup_presentation.h"
#include "screens/battle/setup/battle_setup_troop_selector.h"
#include "screens/showcase/troop_select_view.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/presentations/view_factory.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

FrameRoutine SetStage(Handle<BattleSetupTroopSelector> dialog) {
  const Transition::Lock curtain = Transition::Show(TransitionType::UiScene);
  co_await Transition::WaitUntilFadedIn();
  Handle<ObjectTemplate> stage;
  if (const config::MavelAsset* asset = Data().UIConfig().TroopSelectViewPrefab()) {
    const ResourceLoader::OnLoaded keep = [&stage](Asset* loaded) {
      stage = dynamic_cast<ObjectTemplate*>(loaded);
    };
    co_await Service<ResourceLoader>().LoadAsyncTask(asset->id, keep);
  }
  if (!dialog || dialog->IsClosed()) co_return;
  if (stage) BattleSetupTroopSelectView::Ensure(*stage, /*tied=*/true);
  dialog->SetUpShuttleTroops();
  co_await NextFrame();
}

}  // namespace

std::shared_ptr<const SquadAnswer> BattleShuttleTransition::Show(SquadQuestion question) {
  const auto presentation =
      ViewFactory::Create<BattleSetupTroopSelectorPresentation>(std::move(question));
  auto* dialog = ViewFactory::Show<BattleSetupTroopSelector>(presentation);
  if (!dialog) return nullptr;
  Scenes().Start(SetStage(dialog));
  return presentation->answer;
}

}  // namespace vorn
