/*
 * Makes one place for each slot of the shuttle and keeps them in slot order, which ties a place to
 * its troop and its pad. Taps on the places are passed on as one event that names the place. Setup
 * only adds places, so it is meant to run once for a widget.
 */
#include "screens/battle/setup/shuttle_widget.h"

#include <utility>

#include "config/entities/troop_progress.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "model/army/squads/troop_shuttle.h"
#include "model/army/troops/player_troops.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "session/session.h"

namespace vorn {

void ShuttleWidget::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("slotPrefab", slotPrefab_);
  settings.Require("slotsContainer", slotsContainer_);
}

void ShuttleWidget::Setup(const TroopShuttle& shuttle, const std::vector<Troop3DContainer*>& pads) {
  const std::vector<const config::TroopTemplate*> troops = shuttle.TroopTemplates();
  const auto count = static_cast<size_t>(shuttle.GetNumberSlots());
  for (size_t i = 0; i < count; ++i) {
    auto& slot = *UIUtils::AddChild(*slotsContainer_, *slotPrefab_).Get<ShuttleTroopSlot>();
    troopSlots_.emplace_back(&slot);
    slot.tapped = [this, place = &slot] { tapped.Raise(*place); };
    // Either list may be shorter than the row. With 5 slots, 3 troops and 4 pads, places 0 to 2
    // get both, place 3 only a pad and place 4 neither.
    slot.Setup(i < troops.size() ? troops[i] : nullptr, i < pads.size() ? pads[i] : nullptr);
  }
}

std::vector<const config::TroopTemplate*> ShuttleWidget::GetBattleTroops() const {
  std::vector<const config::TroopTemplate*> troops;
  for (const ShuttleTroopSlot* slot : troopSlots_) {
    if (slot && slot->HasTroop()) troops.push_back(slot->TroopTemplate());
  }
  return troops;
}

// Hands out the upgrading troops from left to right: with two of them and three empty places, the
// third gets null, which clears what its card showed before.
void ShuttleWidget::ExplainEmptyPlaces() {
  const std::vector<OwnedTroop> away = User().Troops().UpgradingStages();
  auto next = away.begin();
  for (ShuttleTroopSlot* slot : troopSlots_) {
    if (slot->HasTroop()) continue;
    slot->ShowAbsent(next != away.end() ? GetTemplate(Data(), (next++)->get()) : nullptr);
  }
}

void ShuttleWidget::SetFaction(const config::FactionConfig* faction) {
  for (ShuttleTroopSlot* slot : troopSlots_) slot->SetFaction(faction);
}

// The places are put below their pads anew in each frame, once there is a stage.
void ShuttleWidget::OnLateFrame() {
  auto* stage = BattleSetupTroopSelectView::Instance();
  if (!stage) return;
  std::vector<std::pair<SceneObject*, const Troop3DContainer*>> places;
  for (ShuttleTroopSlot* slot : troopSlots_) {
    if (slot->Pad()) places.emplace_back(&slot->Object(), slot->Pad());
  }
  stage->PutBelow(places);
}

REGISTER_COMPONENT(ShuttleWidget);

}  // namespace vorn
