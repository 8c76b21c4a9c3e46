/*
 * Lets the player tap a strolling troop, follows it with the camera and shows its level, power and
 * progress. Late in each frame a tap is turned into a troop, and SetSelectedEntity is the one
 * place where the selection changes: it tells the editor, the camera and the listeners together.
 * The header is filled again each frame while a troop is selected, so progress made meanwhile
 * shows up by itself. The owner sets readsTaps to say when taps may select at all.
 */
#include "screens/home/canvas_troop_hud.h"

#include <algorithm>
#include <vector>

#include "config/entities/entity_common.h"
#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/power_level.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/movement/home/drone_nav.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_entities.h"
#include "ui/bars/bar_symbol.h"
#include "ui/dialogs/escape_key.h"
#include "ui/labels/populate_util.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Drones and the shuttle are troops too, but don't stroll.
std::vector<const TileEntity*> StrollingTroops(const TileWorld& world) {
  std::vector<const TileEntity*> troops;
  for (const TileEntity* entity : world.Entities().All()) {
    if (entity->IsRemoved() || !entity->TemplateAsTroop() || entity->shuttleTemplate) continue;
    if (entity->FindComponent<DroneNav>()) continue;
    // A troop without this component counts as strolling; one that has it is left out while off
    // the base.
    const auto* stroll = entity->FindComponent<CanvasTroopNav>();  // none while it is a vehicle
    if (!stroll || !stroll->IsOffBase()) troops.push_back(entity);
  }
  return troops;
}

const TileEntity* FindTroopAt(Vector2 screenPoint) {
  constexpr float kBodyHeight = 1, kReachSquared = 1.5f;  // [tiles]
  const WorldView* view = WorldView::Current();
  if (!view || !view->World()) return nullptr;
  // The tap and the troop's centre are both carried to the ground along the view before they are
  // compared, so a troop is hit where it is seen. The limit is squared: 1.5 means about 1.22
  // tiles. The first troop within reach wins, not the nearest.
  const Vector3 ground = view->GetGroundPointFromScreen(screenPoint, kBodyHeight);
  for (const TileEntity* troop : StrollingTroops(*view->World())) {
    const Vector3 seenAt = view->GetGroundPointBehind(troop->CenterPosition());
    if (SqrMagnitude(seenAt - ground) < kReachSquared) return troop;
  }
  return nullptr;
}

// It keeps the level with which it came, which the player may have left behind since.
const config::TroopTemplate& AtOwnedLevel(const config::TroopTemplate& stroller) {
  // Without an owned troop on this upgrade path, the stroller's own template serves.
  const auto* owned = User().Troops().GetTemplateByUpgradePath(stroller.troopUpgradePath());
  return owned ? *owned : stroller;
}

}  // namespace

void CanvasTroopHud::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("powerAmount", powerAmount_);
  settings.Require("currentLevel", currentLevel_);
  settings.Require("nextLevel", nextLevel_);
  settings.Require("portrait", portrait_);
  settings.Require("xpBar", xpBar_);
  settings.Action("CancelTroopSelected", this, &CanvasTroopHud::ClearSelection);
  settings.Action("NextClicked", this, &CanvasTroopHud::NextClicked);
  settings.Action("PrevClicked", this, &CanvasTroopHud::PrevClicked);
}

void CanvasTroopHud::OnFrame() {
  if (selected_) AwaitEscape(*this, [this] { ClearSelection(); });
}

bool CanvasTroopHud::TakesTapAt(Vector2 pixel) const {
  // Tests the same conditions as OnLateFrame, without using up the tap.
  return !selected_ && readsTaps && FindTroopAt(pixel);
}

void CanvasTroopHud::OnLateFrame() {
  if (!Session::HasProfile()) return;
  // A removed troop is dropped first, because the header below reads its template.
  if (selected_ && selected_->IsRemoved()) ClearSelection();
  if (selected_ || !readsTaps) {
    // Drops a tap that began while none may be taken, so it can't select a troop later.
    tap_.Cancel();
  } else if (const auto point = tap_.Read()) {
    if (const TileEntity* troop = FindTroopAt(*point)) {
      Service<Sound>().PostEvent("button_click");
      SetSelectedEntity(troop);
    }
  }
  if (selected_) ShowHeader(AtOwnedLevel(*selected_->TemplateAsTroop()));
}

// ---- Which troop ----

void CanvasTroopHud::SetSelectedEntity(const TileEntity* troop) {
  // Set before the signal is raised, since listeners ask for the selection while handling it.
  selected_ = troop;
  WorldEditor* editor = Session::HasProfile() ? FindWorldEditor(User()) : nullptr;
  if (editor) editor->selectionBlocked = troop != nullptr;
  if (editor && troop) editor->Selection().ClearSelection();  // the tap may have hit one behind it
  if (const WorldView* view = WorldView::Current()) {
    // Null, when the selection is cleared, is passed on as well, so the camera doesn't keep the
    // old troop.
    view->camera->StartFollowingEntityForCanvasZoom(troop);
  }
  selectionChanged.Raise();
}

void CanvasTroopHud::ClearSelection() {
  // The test avoids raising the signal when nothing was selected.
  if (selected_) SetSelectedEntity(nullptr);
}

void CanvasTroopHud::Step(bool backwards) {
  if (!selected_) return;
  std::vector<const TileEntity*> troops = StrollingTroops(selected_->World());
  if (troops.empty()) return;
  if (backwards) std::ranges::reverse(troops);
  // Past the end it starts over. With A, B, C, a step from C leads to A; backwards the list is C,
  // B, A, and a step from A leads to C. A troop that has left the list meanwhile also leads to the
  // front.
  auto next = std::ranges::find(troops, selected_);
  if (next != troops.end()) ++next;
  SetSelectedEntity(next == troops.end() ? troops.front() : *next);
}

// ---- The header ----

void CanvasTroopHud::ShowHeader(const config::TroopTemplate& troop) {
  PopulateUtil::Tran(nameLabel_, GetName(&troop));
  PopulateUtil::Populate(powerAmount_, GetTroopPower(User(), &troop));
  // This runs every frame, so the portrait is set only when the template has changed.
  if (portrait_->Template<config::TroopTemplate>() != &troop) portrait_->SetTemplate(troop);
  ShowProgress(troop);
}

void CanvasTroopHud::ShowProgress(const config::TroopTemplate& troop) {
  // The shift applies to both labels: level 0 with next level 1 reads 1 and 2, while level 3 reads
  // 3 and 4.
  const int32_t shift = troop.level < 1 ? 1 : 0;  // the locked form passes for the first level
  PopulateUtil::Populate(currentLevel_, troop.level + shift);
  const config::TroopTemplate* next = GetNextLevel(Data(), &troop);
  // At the highest level the next label is blank and the bar empty.
  if (!next) {
    nextLevel_->SetText({});
    return xpBar_->SetValue(0, 1);
  }
  PopulateUtil::Populate(nextLevel_, next->level + shift);
  const auto owned = User().Troops().GetTroopLevelByUpgradePathId(troop.troopUpgradePath_id);
  // The maximum is at least 1, so a level that requires no experience doesn't give the bar an
  // empty range.
  xpBar_->SetValue(static_cast<float>(GetEffectiveXp(Data(), owned.get())),
                   std::max(static_cast<float>(next->xpRequired), 1.0f));
}

REGISTER_COMPONENT(CanvasTroopHud);

}  // namespace vorn
