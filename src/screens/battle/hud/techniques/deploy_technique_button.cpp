/*
 * Runs a technique button from setup to the loss of its troop. SetTroop or SetCombiner has to come
 * first, as the fixed step does nothing without a technique. From then on the step looks for the
 * unit, retires the button if the troop is lost, and otherwise refreshes state_, from which
 * clickability, card height and busy overlay are drawn. TryDeploy doesn't trust that cached state
 * but asks again for the tapped tile, then queues the order and books its mana in a record that
 * the buttons share.
 */
#include "screens/battle/hud/techniques/deploy_technique_button.h"

#include <string>
#include <utility>

#include "config/access/config.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "screens/battle/hud/techniques/technique_tap_controller.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/root_ui.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

constexpr float kDeadHealth = 0.001f;
constexpr float kCooldownEasePerSecond = 5;

// What the techniques cost that are ordered for one tick: it is paid in that.
struct OrderedMana {
  const TileWorld* world = nullptr;
  uint32_t tick = 0;
  int32_t amount = 0;
};

// One record serves all buttons and starts again from 0 as soon as the world or its tick differs
// from the noted one. So a cost booked in tick 120 no longer counts in tick 121.
OrderedMana& ManaOrderedNow(const TileWorld& world) {
  OrderedMana& ordered = Service<OrderedMana>();
  if (ordered.world != &world || ordered.tick != world.TickNumber()) {
    ordered = {&world, world.TickNumber()};
  }
  return ordered;
}

TryDeployResult RefusalOfBusy(const TileEntity& unit) {
  const EntityStatus& status = unit.Status();
  // A user ability under way takes precedence, and its reason is asked for separately. Reasons
  // other than a stun or a hack end as FailBusy.
  const EntityStatusBusyReason reason = status.UserAbilityBusy()
                                            ? status.GetUserAbilityBusyReason(&unit.Abilities())
                                            : status.GetBusyReason(&unit.Abilities());
  if (reason == EntityStatusBusyReason::Stunned) return TryDeployResult::FailStunned;
  if (reason == EntityStatusBusyReason::Hacked) return TryDeployResult::FailHacked;
  return TryDeployResult::FailBusy;
}

}  // namespace

void DeployTechniqueButton::Declare(Settings& settings) {
  BattleDeployButton::Declare(settings);
  settings.Require("room", room_);
  settings.Require("card", card_);
  settings.Require("picture", picture_);
  // Parts given to Add may be absent, so later code tests these handles or goes through helpers
  // such as SetActiveIfExists.
  settings.Add("troopPicture", troopPicture_);
  settings.Add("fallen", fallen_);
  settings.Add("cost", cost_);
  settings.Add("costLabel", costLabel_);
  settings.Add("levelLabel", levelLabel_);
  settings.Add("cooldownSprite", cooldownSprite_);
  settings.Add("busyOverlay", busyOverlay_);
  settings.Add("readyVfx", readyVfx_);
}

// ---- Setting up ----

void DeployTechniqueButton::SetTroop(const config::TroopTemplate& troop, int32_t techniqueLevel,
                                     const config::TechniqueTemplate& technique) {
  troopTemplate_ = &troop;
  techniqueLevel_ = techniqueLevel;
  room_->SetActive(false);
  // Placed directly, without MoveTo: height_ stays empty, so the first MoveTo starts a tween
  // whatever its height.
  card_->SetLocalPosition({0, Tunables().Hud_TechniqueTroopButtonOffscreenPositionVertical, 0});
  LoadPortraitInto(troopPicture_, PortraitOf(&troop));
  PopulateUtil::Activate(levelLabel_, std::to_string(techniqueLevel));
  SetTechnique(technique);
  // If the troop was spent before this button was made and can't be found, the first fixed step
  // then retires the button instead of waiting for a landing. Set after SetTechnique, so that
  // drawing the button there doesn't move the card yet.
  wasAlive_ = PrimaryWorld()->AttackerState()->HasSpentTroop(&troop);  // in a battle that goes on
}

void DeployTechniqueButton::SetCombiner(const config::CombinerLevelTemplate& combiner,
                                        const config::TechniqueTemplate& technique) {
  // troopTemplate_ stays null, which is how the other methods tell a combiner's button. Such a
  // button never retires.
  combiner_ = &combiner;
  SceneObjectUtils::SetActiveIfExists(levelLabel_, false);
  SetTechnique(technique);
}

void DeployTechniqueButton::SetTechnique(const config::TechniqueTemplate& technique) {
  technique_ = &technique;
  Object().name = technique.id;
  LoadPortraitInto(picture_, PortraitOf(technique.icon()));
  ShowCostAndCooldown();
  SetSelection(false);
}

TechniqueTapController* DeployTechniqueButton::GetTapController() {
  // The search includes inactive objects, as the controller may be switched off when first needed.
  // The tunable is read on each call, so callers must expect null even after a controller was
  // found.
  if (!tapController_) {
    tapController_ =
        RootUI::Instance().Object().GetInChildren<TechniqueTapController>(Inactive::kInclude);
  }
  return Tunables().TechniqueTap_Enabled ? tapController_.Get() : nullptr;
}

// ---- Using it ----

TechniqueDeployabilityState DeployTechniqueButton::GetCanDoTechniqueEnum(
    std::optional<Vector3> position) const {
  if (isDead_ || !technique_) return TechniqueDeployabilityState::WeAreDead;
  // Allows one order per tick from this button. If the world stands still at tick 120, a second
  // tap is refused until tick 121; an empty orderedForTick_ equals no tick.
  const bool isOrdered = unit_ && unit_->World().TickNumber() == orderedForTick_;
  if (isOrdered) return TechniqueDeployabilityState::WorldMissingOrSaysNo;
  const auto state = GetTechniqueDeployability(unit_, *technique_, position);
  // CanPay dereferences the unit and the attacker state, so it may run only after CanDeploy, which
  // rules out that either is null.
  return state == TechniqueDeployabilityState::CanDeploy && !CanPay()
             ? TechniqueDeployabilityState::NotEnoughPoints
             : state;
}

bool DeployTechniqueButton::CanPay() const {
  const TileWorld& world = unit_->World();
  // With 10 mana and 6 already ordered by another button in this tick, the technique is judged
  // against 4. The check in GetTechniqueDeployability still sees the full 10.
  return unit_->Technique()->CanDoTechnique(
      world.AttackerState()->Mana() - ManaOrderedNow(world).amount, technique_->id);
}

bool DeployTechniqueButton::CanDoTechnique() const {
  return GetCanDoTechniqueEnum() == TechniqueDeployabilityState::CanDeploy;
}

bool DeployTechniqueButton::CanSelectTechnique() const {
  // A busy unit's technique can be aimed ahead of time; TryDeploy refuses it with the reason while
  // the unit stays busy.
  return state_ == TechniqueDeployabilityState::CanDeploy ||
         state_ == TechniqueDeployabilityState::WeAreBusy;
}

bool DeployTechniqueButton::IsDisabledAndSelected() const {
  return selected_ && !Button().IsClickable();
}

void DeployTechniqueButton::SetSelection(bool selected) {
  // Comes first, because the steps below read selected_ as it stands after the change.
  ShowSelection(selected && !selected_ && CanSelectTechnique());
  AllowHighlight(!selected_);  // a second tap would put it away
  TechniqueTapController* controller = GetTapController();
  // The comparison protects the aim of other buttons: when this one is unselected and the
  // controller aims for another, both sides are false and the controller is left alone.
  if (controller && selected_ != controller->IsAiming(unit_, technique_)) {
    controller->SetSelectedUnit(selected_ ? unit_ : nullptr, technique_);
  }
  ShowAvailability();
}

TryDeployResult DeployTechniqueButton::TryDeploy(Vector2 tile) {
  using enum TechniqueDeployabilityState;
  const TechniqueDeployabilityState state = GetCanDoTechniqueEnum(Vector3{tile.x, tile.y, 0});
  if (state == WeAreBusy) return RefusalOfBusy(*unit_);
  if (state == WeCannotFindATarget) return TryDeployResult::FailNoTarget;
  if (state == WeAreOutOfRange) return TryDeployResult::FailOutOfRange;
  // What remains, such as too little mana or an order already given in this tick, has no result of
  // its own.
  if (state != TechniqueDeployabilityState::CanDeploy) return TryDeployResult::FailGeneric;

  InputProvider& inputs = *unit_->World().InputProvider();
  if (troopTemplate_) {
    inputs.AddTechnique(troopTemplate_->id, tile.x, tile.y, technique_->id);
  } else {
    inputs.AddCombinerTechnique(combiner_->id, tile.x, tile.y, technique_->id);
  }
  // The order and its cost must be noted before state_ is taken again. The state then becomes
  // WorldMissingOrSaysNo, and SetSelection draws the button as unavailable at once rather than at
  // the next fixed step.
  orderedForTick_ = unit_->World().TickNumber();
  ManaOrderedNow(unit_->World()).amount += unit_->Technique()->GetManaCost(technique_->id);
  state_ = GetCanDoTechniqueEnum();
  SetSelection(false);
  techniquePressChanged.Raise();
  return TryDeployResult::Success;
}

// ---- Following the battle ----

void DeployTechniqueButton::OnFixedStep() {
  if (isDead_ || !technique_) return;
  // A removed unit is looked up again by id, so a troop that returns to the battle is picked up as
  // a new entity.
  if (!unit_ || unit_->IsRemoved()) FindUnit();
  if (HasLostItsTroop()) return Retire();
  RefreshDeployableAndReposition();
  ShowBusy();
  ShowCostAndCooldown();
}

void DeployTechniqueButton::FindUnit() {
  TileWorld* world = PrimaryWorld();
  const std::string& id = troopTemplate_ ? troopTemplate_->id : combiner_->id;
  unit_ = world ? world->GetOffensiveUnitById(id) : nullptr;
  if (!unit_) return;
  // unit_ is a plain pointer into the world, so it has to be cleared before the world goes.
  onWorldEnding_ = world->ending.Subscribe([this] { unit_ = nullptr; });
  wasAlive_ = true;
  room_->SetActive(true);
}

bool DeployTechniqueButton::HasLostItsTroop() const {
  // A troop that hasn't landed yet isn't lost: until wasAlive_ is set, a missing unit means
  // waiting.
  if (!troopTemplate_ || !wasAlive_) return false;
  // One that has made way for the combiner comes back.
  const WorldAttackerState* attacker = PrimaryWorld() ? PrimaryWorld()->AttackerState() : nullptr;
  if (attacker && attacker->IsReturningToBattle(*troopTemplate_)) return false;
  return !unit_ || unit_->Status().Health() <= kDeadHealth;
}

void DeployTechniqueButton::Retire() {
  // Set first, so that ShowAvailability, reached through SetSelection below, returns early and
  // doesn't raise the card again.
  isDead_ = true;
  room_->SetActive(true);
  state_ = TechniqueDeployabilityState::WeAreDead;
  Button().Disable();
  MoveTo(Tunables().Hud_TechniqueTroopButtonOffscreenPositionVertical);
  // Captures the card's handle rather than this, so the callback doesn't depend on the button.
  moving_.OnComplete([card = card_] { SceneObjectUtils::SetActiveIfExists(card, false); });
  if (fallen_) {
    fallen_->Object().SetActive(true);
    fallen_->SetGrey(true);
    LoadPortraitInto(fallen_, PortraitOf(troopTemplate_));
  }
  if (!selected_) return;
  SetSelection(false);
  techniquePressChanged.Raise();
}

void DeployTechniqueButton::RefreshDeployableAndReposition() {
  state_ = GetCanDoTechniqueEnum();
  ShowAvailability();
}

void DeployTechniqueButton::ShowAvailability() {
  if (isDead_) return;
  const bool available = CanSelectTechnique();
  Button().SetClickable(available);
  picture_->SetGrey(!available);
  SceneObjectUtils::SetActiveIfExists(readyVfx_, available);
  if (!wasAlive_) return;
  const bool isUp = available || combiner_;  // the combiner's stay in their place
  MoveTo(isUp ? Tunables().Hud_TechniqueTroopButtonAvailablePositionVertical
              : Tunables().Hud_TechniqueTroopButtonUnavailablePositionVertical);
}

void DeployTechniqueButton::MoveTo(float height) {
  // Called with the same height step after step, so a repeat must return here or the tween would
  // start over each time.
  if (std::exchange(height_, height) == height) return;
  moving_.Kill();
  moving_ = TweenTo(*card_, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition,
                    Vector3{0, height, 0}, selectedScaleSeconds_)
                .InRealTime();
}

void DeployTechniqueButton::ShowBusy() {
  const bool shows = Config::IsFeatureEnabled(ClientFeatureType::TechniqueButtonShowsBusy);
  SceneObjectUtils::SetActiveIfExists(busyOverlay_,
                                      shows && state_ == TechniqueDeployabilityState::WeAreBusy);
  // Just the selected button reports, so that the others don't overwrite the state of the
  // technique being aimed.
  TechniqueTapController* controller = shows && selected_ ? GetTapController() : nullptr;
  if (controller) controller->SetTechniqueDeployableState(state_);
}

void DeployTechniqueButton::ShowCostAndCooldown() {
  const EntityTechnique* techniques = unit_ ? unit_->Technique() : nullptr;
  SceneObjectUtils::SetActiveIfExists(cost_, techniques != nullptr);
  if (techniques) PopulateUtil::Populate(costLabel_, techniques->GetManaCost(technique_->id));

  if (!cooldownSprite_) return;
  const float left = techniques ? techniques->GetCooldownPercent(technique_->id) : 0;
  const float shown = cooldownSprite_->FillAmount();
  const float ease = kCooldownEasePerSecond * SceneClock().DeltaTime();
  cooldownSprite_->Object().SetActive(left > 0);
  // A falling cooldown is eased, a rising one jumps. With a frame of 0.02 s the ease is 5 * 0.02 =
  // 0.1, so a sprite at 0.8 with 0.6 left goes to 0.78.
  cooldownSprite_->SetFillAmount(left < shown ? Lerp(shown, left, ease) : left);
}

REGISTER_COMPONENT(DeployTechniqueButton);

}  // namespace vorn
