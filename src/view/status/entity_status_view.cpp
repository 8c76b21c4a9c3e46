#include "view/status/entity_status_view.h"

#include <algorithm>
#include <cmath>

#include "config/entities/assets.h"
#include "config/entities/building_tags.h"
#include "config/entities/entity_common.h"
#include "engine/drawing/renderers/renderer.h"
#include "model/army/squads/troop_shuttle.h"
#include "model/profile/player_profile.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "session/client.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/buildings/stores/entity_health_bars.h"
#include "sim/world/entity/entity_owner.h"
#include "view/buildings/building_view_utils.h"
#include "view/status/health_bar.h"
#include "view/status/targeted_overlay.h"

namespace vorn {
namespace {

bool AlwaysShowsHealth(const TileEntity& entity) {
  return Tunables().UI_HealthBarAlwaysForTroops && entity.TemplateAsTroop() &&
         entity.Template().hp > 0 && dynamic_cast<BattleWorldSetup*>(&entity.World().Setup());
}

// Whoever watches a battle of others sees it from the attacker's side.
bool IsEnemy(const TileEntity& entity) {
  const EntityOwner* attacker = entity.World().OffensiveOwner();
  // The raid base that the user scouts belongs to a likeness of his, which has his id.
  const PlayerProfile* attacking = attacker ? attacker->PlayerInfo().profile : nullptr;
  if (attacking && attacking->IsSessionUser()) return &entity.Owner() != attacker;

  if (entity.Owner().IsUserPlayer()) return false;
  const EntityOwner* defender = entity.World().DefensiveOwner();
  return &entity.Owner() != attacker || (defender && defender->IsUserPlayer());
}

// Its health decides the battle, so that has to be seen: over its top, and larger.
bool IsCastle(const TileEntity& entity) {
  return HasTag(&entity.Template(), BuildingTags::Castle);
}

// `view` is that of a unit, if it has one that can be used.
float HealthBarHeight(const TileEntity& entity, const config::TroopView* view) {
  constexpr float kOverWall = 1.2f, kOverBuilding = 2.1f, kOverUnknownUnit = 5.2f;
  if (view) return view->healthBarOffset;
  return entity.IsUnit() ? kOverUnknownUnit : entity.IsWall() ? kOverWall : kOverBuilding;
}

// The frailest of the attacker's squad may have the shortest bar.
float HealthBarShareByHp(const TileEntity& unit) {
  const GameFeatures& tunables = Tunables();
  const WorldAttackerState* attacker = unit.World().AttackerState();
  if (!tunables.UI_HealthBarDecreaseWithMaxHP || !attacker || !attacker->Shuttle()) return 1;
  float lowest = INFINITY, highest = 0;
  for (const ShuttleTroop& member : attacker->Shuttle()->Troops()) {
    lowest = std::min<float>(lowest, member.troop->hp);
    highest = std::max<float>(highest, member.troop->hp);
  }
  if (highest <= 0) return 1;
  const float share = highest > lowest ? (unit.Template().hp - lowest) / (highest - lowest) : 0;
  return Lerp(tunables.UI_HealthBarMinHPScale, 1.0f, share);
}

}  // namespace

void EntityStatusView::OnInit() {
  if (!Entity().World().Tunables().Display_BattleEffects) return;
  TileEntity& entity = Entity();
  overlays_.emplace(entity, Object());
  ListenWhileBound(
      entity.Status().targetedFromUIChanged,
      [this](TileEntity&, auto mode, auto targeter) { ShowTargeting(mode, targeter); });
  ListenWhileBound(entity.Status().healthChanged, [this](EntityStatus&) { UpdateHealth(); });

  const bool countsBars =
      entity.World().IsFeatureEnabled(ClientFeatureType::AllianceRaidMultipleHealthBars);
  bars_ = countsBars ? entity.FindComponent<EntityHealthBars>() : nullptr;
  if (bars_ || AlwaysShowsHealth(entity)) CreateHealthBar();
  // It may have been wounded before it came here.
  if (bars_ || entity.Status().HealthRatio() < 1) UpdateHealth();
}

// The model may serve another entity next.
void EntityStatusView::OnKilled() {
  overlays_.reset();
  if (healthBar_) healthBar_->Object().DestroyNow();
  HideMark();
}

// ---- The health bar ----

void EntityStatusView::CreateHealthBar() {
  const TileEntity& entity = Entity();
  const GameFeatures& tunables = Tunables();
  // That one's health is in the HUD.
  const bool isAttackingCombiner =
      entity.TemplateAsCombiner() && &entity.Owner() == entity.World().OffensiveOwner();
  // One that repairs itself at home has a bar of the interface.
  const bool isAtHome = entity.TemplateAsBuilding() && IsAtHome(entity.World());
  if (!tunables.Battle_HealthBar || isAttackingCombiner || isAtHome) return;

  const config::TroopView* view = GetView(&entity.Template());
  if (view && view->scaleFactor == 0) view = nullptr;
  const float height =
      IsCastle(entity) ? BoundsOfSubtree(Object()).Size().y : HealthBarHeight(entity, view);
  healthBar_ = HealthBar::Create(Object(), height);
  if (!healthBar_) return;
  if (view) {
    const float width =
        view->healthBarSize * HealthBarShareByHp(entity) * tunables.UI_HealthBarScale;
    healthBar_->Object().SetLocalScale(Vector3{width, 1, 1} / view->scaleFactor);
  } else if (IsCastle(entity)) {
    constexpr float kCastleBar = 2;
    healthBar_->Object().SetLocalScale(Vector3{1, 1, 1} * kCastleBar);
  }
  if (IsEnemy(entity)) healthBar_->SetEnemy();
}

void EntityStatusView::UpdateHealth() {
  if (!overlays_) return;  // it has fallen
  const EntityStatus& status = Entity().Status();
  if (!healthBar_ && status.HealthRatio() < 1 && status.Alive()) CreateHealthBar();
  if (!healthBar_) return;

  const float percent = bars_ ? bars_->CurrentBarFill() : status.HealthRatio();
  if (bars_) healthBar_->SetBarsLeft(bars_->BarsLeft());
  healthBar_->Set(percent);
  healthBar_->ToggleShow(percent < 1 || bars_);
}

// ---- The mark ----

void EntityStatusView::ShowTargeting(EntityStatus::HighlightMode mode,
                                     EntityStatus::HighlightTargeter targeter) {
  using Highlight = EntityStatus::HighlightMode;
  if (std::exchange(markMode_, mode) != mode) HideMark();
  if (mark_ || mode == Highlight::None || !overlays_) return;

  const TileEntity& entity = Entity();
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  // Before a unit's chest, as the camera sees it.
  const Vector3 offset =
      entity.IsUnit() ? Vector3{1, GetPhysicalRadius(&entity.Template()) + 2, -1} : Vector3();
  mark_ = TargetedOverlay::Create(Object(), offset, building ? building->width : 1,
                                  targeter == EntityStatus::HighlightTargeter::Troop,
                                  mode == Highlight::Targeted ? TargetedOverlay::Mode::Targeted
                                                              : TargetedOverlay::Mode::Targetable);
}

void EntityStatusView::HideMark() {
  if (TargetedOverlay* mark = std::exchange(mark_, nullptr)) mark->Hide();
}

}  // namespace vorn
