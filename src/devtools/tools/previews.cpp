/*
 * Brings up dialogs, tooltips, toasts and messages on demand through the game's own classes.
 * Entries that need a certain state, such as a finished battle or the hud of the home screen, look
 * for it first and log a line if it isn't there. The tooltips take time and so run as a routine;
 * the other entries do their work within the call.
 */
#include "devtools/tools/previews.h"

#include <fmt/chrono.h>

#include "devtools/console/kz_console.h"
#include "engine/assets/assets.h"
#include "engine/templates/object_template.h"
#include "foundation/logging/logger.h"
#include "model/notifications/notifications_manager.h"
#include "records/config/live.h"
#include "screens/battle/results/battle_result_screen.h"
#include "screens/home/player_hud.h"
#include "screens/shared/toasts/toast.h"
#include "screens/shared/toasts/toast_stacker.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/world/tile_world.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

const ObjectTemplate& Look(std::string_view path) {
  return Service<Assets>().Load<ObjectTemplate>(path);
}

// The list is taken by value, since the routine goes on after its caller has returned. Hidden
// anchors are skipped before the wait and cost no time, so four visible ones take about two
// seconds.
FrameRoutine ShowInTurn(std::vector<Handle<TooltipAnchor>> anchors) {
  constexpr float kSecondsForEach = 0.5f;
  for (const Handle<TooltipAnchor>& anchor : anchors) {
    if (!anchor || !anchor->Object().IsActiveInHierarchy()) continue;
    anchor->ShowTooltip();
    co_await RealSeconds(kSecondsForEach);
    // The anchor may have gone during the wait, so its handle is tested again. The tooltip is
    // removed before the next anchor has its turn.
    Tooltip* shown = anchor ? anchor->DisplayedTooltip() : nullptr;
    if (shown) shown->Object().Destroy();
  }
}

}  // namespace

void ShowBattleResult() {
  TileWorld* world = PrimaryWorld();
  const BattleDirector* director = world ? world->BattleDirector() : nullptr;
  // No world, no battle in it and a battle that still runs all end here with the same message.
  if (!director || director->Stage() != BattleDirectorStage::Finished) {
    return Logger::Info("No battle has just ended.");
  }
  // It takes the place of the usual one.
  if (auto* shown = dynamic_cast<PostBattleScreen*>(RootUI::Instance().GetCurrentDialog())) {
    shown->Close();
  }
  BattleResultScreen::Show(*world);
  KzConsole::Hide();
}

void ShowStoneUsed() {
  RootUI::AddDialogPrefab<BaseDialog>(&Look("ui/battle/setup/stone_used"));
}

void ShowTooltips() {
  const auto anchors = Scene::Current().FindAll<TooltipAnchor>();
  Online().routines.Start(ShowInTurn({anchors.begin(), anchors.end()}));
}

void AddTestToast() {
  PlayerHud* hud = PlayerHud::Find();
  if (!hud) return Logger::Info("Toasts are shown at home.");
  const std::time_t now = std::time(nullptr);
  hud->NotificationsToaster()
      .AddToast(Look("ui/shared/toasts/notification"))
      .SetTexts("Test toast", fmt::format("{:%H:%M:%S}", fmt::localtime(now)));
}

void RemoveToasts() {
  if (PlayerHud* hud = PlayerHud::Find()) hud->NotificationsToaster().RemoveAll();
}

void ShowDebugMessages() {
  ModelContext& context = Online().Context();
  const auto& messages = context.Live().debugMessages;
  // This returns before the console is hidden, so the console stays open if there was nothing to
  // show.
  if (messages.empty()) return Logger::Info("The live config has no messages.");
  for (const auto& message : messages) context.Notifications().AddDebugMessage(message);
  KzConsole::Hide();
}

}  // namespace vorn
