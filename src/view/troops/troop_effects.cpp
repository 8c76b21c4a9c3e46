/*
 * Gives a troop or combiner its effects and marks for as long as the object lives. Subscriptions
 * to the entity's status drive the damage and hit effects, while the view calls in for death, for
 * the overlay's movement and for the ready mark. Arrival and death share trackingOverlay_, which
 * follows tracked_: the model itself, or after death a ground node of the form shown. Marks and
 * damage effects are destroyed with this object, but the overlay is left alone.
 */
#include "view/troops/troop_effects.h"

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/effects/world_view_filter.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/model.h"
#include "view/troops/technique_hud.h"
#include "view/troops/troop_view_component.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr double kSecondsBetweenHits = 0.33;

SceneObject* InstantiateUnder(SceneObject& parent, const config::MavelAsset* asset) {
  const auto* model = asset ? Service<ResourceLoader>().Load<ObjectTemplate>(asset) : nullptr;
  if (!model) return nullptr;
  // The position is reset inside the callback that Instantiate takes, which puts the copy right at
  // its parent's origin.
  return &model->Instantiate(&parent, [](SceneObject& copy) { copy.SetLocalPosition({}); });
}

void DestroyIfAny(Handle<SceneObject>& object) {
  if (SceneObject* doomed = std::exchange(object, nullptr)) doomed->DestroyNow();
}

const config::TroopUpgradePath* LineOf(const TileEntity& entity) {
  return entity.TemplateAsTroop() ? entity.TemplateAsTroop()->troopUpgradePath() : nullptr;
}

}  // namespace

TroopEffects::TroopEffects(TroopViewComponent& view, TileEntity& entity)
    : view_(view), entity_(entity), tracked_(&view.Object()) {
  EntityStatus& status = entity.Status();
  subscriptions_.push_back(status.healthChanged.Subscribe([this](EntityStatus&) { ShowDamage(); }));
  // The setting governs hit effects only; lasting damage is shown regardless.
  if (entity.World().Tunables().Display_BattleEffects) {
    subscriptions_.push_back(status.receivedAttack.Subscribe(
        [this](EntityStatus&, AttackData& attack) { ShowHit(attack); }));
  }
  AddDefenderMark();
  ShowArrival();
  ShowDamage();  // which it may have brought along
}

TroopEffects::~TroopEffects() {
  RemoveMarks();
  for (auto& [node, effect] : damageEffects_) DestroyIfAny(effect);
}

// ---- Coming and going ----

void TroopEffects::ShowArrival() {
  const config::TroopView* view = GetView(&entity_.Template());
  const config::MavelAsset* asset = view ? view->deployVFX() : nullptr;
  // The upgrade path's effect replaces that of the view even when it is null, so a troop whose
  // path names none arrives without one.
  if (const config::TroopUpgradePath* line = LineOf(entity_)) asset = line->deployVFX();
  EntityModelFactory* models = WorldView::Current() ? WorldView::Current()->Models() : nullptr;
  Model* effect = asset && models ? models->GetModelForAsset(asset, tracked_->Position()) : nullptr;
  // Leaving here also skips the combiner's impact sound, which goes with the effect.
  if (!effect) return;
  trackingOverlay_ = &effect->Object();
  if (entity_.TemplateAsCombiner()) view_.PostSoundEvent("combiner_deploy_impact");
}

void TroopEffects::ShowDeath() {
  // Marks go before the checks below, so that they vanish even for a unit that has no death
  // effect. Letting go of the overlay stops an arrival effect from being moved on.
  RemoveMarks();
  trackingOverlay_ = {};
  const config::TroopUpgradePath* line = LineOf(entity_);
  const config::TroopView* view = GetView(&entity_.Template());
  if ((line && line->hideDeathVfx) || !view || !view->deathRemovalOverlay()) return;

  VFXNodeHolder* nodes = view_.ActiveSubView()->NodeHolder();
  // Without such a node, tracked_ stays on the model.
  if (SceneObject* ground = nodes ? nodes->GetNodeOfType(config::VFXNodeType::Ground) : nullptr) {
    tracked_ = ground;
  }
  trackingOverlay_ = VFXUtils::Spawn(view->deathRemovalOverlay(), tracked_->Position());
  Service<Sound>().PostEvent(view_.IsCombiner() ? "combiner_beam_up" : "beam_up");
}

void TroopEffects::MoveTrackingOverlay() {
  if (trackingOverlay_ && tracked_) trackingOverlay_->SetPosition(tracked_->Position());
}

// ---- Harm ----

// Each threshold of health that it has passed lights one more node.
void TroopEffects::ShowDamage() {
  constexpr auto kDamage = config::VFXNodeType::Damage;
  const config::VFXSetTemplate* set = GetVFXSet(entity_.TemplateAsTroop(), TroopForm::Main);
  VFXNodeHolder* nodes = view_.MainSubView()->NodeHolder();
  if (!set || !nodes) return;
  const auto* effect = Find(set->vfx, [](const auto& entry) { return entry.vfxType == kDamage; });
  if (!effect) return;

  const std::vector<float>& thresholds = entity_.World().Data().Globals().vfxDamageHealthThresholds;
  for (int32_t i = 0; i < std::ssize(thresholds); ++i) {
    // With thresholds of 0.75, 0.5 and 0.25 and health at 0.4, nodes 0 and 1 are lit and node 2
    // isn't. Health exactly on a threshold doesn't count as past it.
    if (thresholds[i] <= entity_.Status().HealthRatio()) continue;
    SceneObject* node = nodes->GetNodeOfType(kDamage, i);
    // This runs at each change of health, so a node that has its effect must not get another.
    // Healing puts none out: the effects stay until the destructor.
    if (node && !damageEffects_.contains(node)) {
      damageEffects_[node] = InstantiateUnder(*node, effect->vfxEffect());
    }
  }
}

void TroopEffects::ShowHit(const AttackData& attack) {
  // Attacks that do no damage, or a negative amount, show nothing.
  if (attack.damage <= 0) return;
  // Comes before the limit below, so the main form hears of each damaging hit, however quickly
  // they follow.
  view_.MainSubView()->ReceivedAttack(attack);

  const double now = SceneClock().Time();
  // Of hits at 0, 0.2 and 0.4 s the second is dropped and the third passes, since the time counts
  // from the last one let through.
  if (lastHitTime_ && now - *lastHitTime_ <= kSecondsBetweenHits) return;
  // Set before the filter is asked, so a hit that the filter turns down starts the wait as well.
  lastHitTime_ = now;
  const config::MavelAsset* asset = entity_.World().Data().Globals().troopDamage();
  if (asset && Service<WorldViewFilter>().TryTrigger(WorldVFXType::Attacked)) {
    VFXUtils::SpawnOn(asset, &view_.Object());
  }
}

// ---- Marks ----

void TroopEffects::AddDefenderMark() {
  const TileWorld& world = entity_.World();
  const config::FactionConfig* faction = entity_.Owner().Faction();
  // Defenders are marked only where there is fighting, and only if their faction is known.
  if (world.Setup().IsPeaceful() || &entity_.Owner() != world.DefensiveOwner() || !faction) return;
  defenderMark_ = InstantiateUnder(view_.Object(), faction->defensiveTroopMarker());
}

bool TroopEffects::IsTechniqueReady() const {
  const TileWorld& world = entity_.World();
  const EntityNavigation* navigation = entity_.Navigation();
  // The attacker's state is tested for null before its mana is asked for. A unit without
  // navigation can still be ready.
  return entity_.Status().Alive() && world.AttackerState() &&
         &entity_.Owner() == world.OffensiveOwner() &&
         world.AttackerState()->HasEnoughManaForTechnique(&entity_, "") &&
         world.MayDeployTechnique() && !(navigation && navigation->ShouldHideOverlay());
}

void TroopEffects::UpdateReadyMark(Vector3 position) {
  const TechniqueHud& hud = Service<TechniqueHud>();
  // Any condition that fails destroys the mark, and a later call makes it afresh once all of them
  // hold.
  if (!hud.readyMark || hud.hasSelectedUnit ||
      !entity_.World().Tunables().TechniqueTap_HighlightTroopWhenReady || !IsTechniqueReady()) {
    return DestroyIfAny(readyMark_);
  }
  // The mark hangs beside the model and not below it, so it neither moves nor dies with the model.
  // That is why each call sets its position and RemoveMarks has to destroy it.
  if (!readyMark_) readyMark_ = &hud.readyMark->Instantiate(view_.Object().Parent());
  readyMark_->SetPosition(position);
}

void TroopEffects::RemoveMarks() {
  DestroyIfAny(readyMark_);
  DestroyIfAny(defenderMark_);
}

}  // namespace vorn
