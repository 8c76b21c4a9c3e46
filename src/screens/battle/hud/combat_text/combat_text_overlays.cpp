/*
 * Turns the attacks that the owners' entities receive into rising numbers. The view's events drive
 * it: a populated view attaches it to that world, and leaving the world detaches it and destroys
 * its overlays. An attack first tries to join a number already rising for the same target and
 * type, then takes an idle overlay, and makes a new one last. A number that starts afresh is then
 * lifted clear of the others.
 */
#include "screens/battle/hud/combat_text/combat_text_overlays.h"

#include <algorithm>

#include "config/entities/factions.h"
#include "engine/scene/scene.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_entity_owners.h"
#include "view/world/world_view.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

constexpr int kTextsMadeAhead = 5;
constexpr float kOutrightKill = 999999;  // a damage that means no amount
// [tiles]
constexpr Vector3 kHealOffset{1, 0, 0};  // clear of the hits
constexpr Vector3 kOverUnit{0, 2.4f, 0};

// The order of the tests matters. Negative damage is a heal whatever it lands on, so -20 on a
// building gives EntityHeal and not Building, and the faction counts just for hits on what is no
// building.
CombatTextType SelectCombatText(const AttackData& attack) {
  if (attack.damage < 0) return CombatTextType::EntityHeal;
  if (attack.target->TemplateAsBuilding()) return CombatTextType::Building;
  return ResolveFaction(attack.target->Owner().Faction()) == Factions::Vorthane
             ? CombatTextType::Vorthane
             : CombatTextType::Lumarch;
}

}  // namespace

CombatTextOverlays::CombatTextOverlays() {
  WorldViewEvents& events = Service<WorldViewEvents>();
  onPopulated_ = events.populated.Subscribe([this](WorldView& view) { Attach(*view.World()); });
  onLeavingWorld_ = events.leavingWorld.Subscribe([this](WorldView&) { Detach(); });
}

void CombatTextOverlays::Attach(TileWorld& world) {
  // Drops the subscriptions of an earlier world first; if the same world were attached twice, each
  // hit would otherwise be counted twice.
  Detach();
  if (!world.Tunables().Battle_ShowCombatText) return;
  for (EntityOwner* owner : world.Owners().AllOwners()) {
    onOwners_.push_back(owner->ownedEntityReceivedAttack.Subscribe(
        [this](const AttackData& attack) { HandleOwnedEntityReceivedAttack(attack); }));
  }
  // A peaceful world is still listened to. It merely gets no overlays in advance, and the first
  // attack there makes its own.
  if (world.Setup().IsPeaceful()) return;
  for (int i = 0; i < kTextsMadeAhead; ++i) AddText();
}

void CombatTextOverlays::Detach() {
  onOwners_.clear();
  for (const Text& text : texts_) {
    if (text.overlay) text.overlay->Object().Destroy();
  }
  texts_.clear();
}

void CombatTextOverlays::HandleOwnedEntityReceivedAttack(const AttackData& attack) {
  if (!attack.combatTextAllowed || !attack.target) return;
  if (attack.damage == 0 || attack.damage >= kOutrightKill) return;
  const CombatTextType type = SelectCombatText(attack);

  Text* idle = nullptr;
  for (Text& text : texts_) {
    // AddText stores no null overlay, so an empty handle means that the overlay has gone since.
    if (!text.overlay) continue;
    const bool isSame = text.target == attack.target && text.type == type;
    // A refusal means that this number's time for adding is over. The search goes on, as a later
    // entry may still take the damage, and it remembers the first idle overlay on the way.
    if (isSame && text.overlay->AddDamage(attack.damage)) return;
    if (!idle && text.overlay->IsIdle()) idle = &text;
  }
  if (!idle) idle = AddText();
  if (!idle) return;

  idle->target = attack.target;
  idle->type = type;
  Vector3 offset = type == CombatTextType::EntityHeal ? kHealOffset : Vector3();
  if (attack.target->IsUnit()) offset += kOverUnit;
  idle->overlay->FloatUp(attack.damage, type, attack.target->ViewPosition() + offset);
  const auto isInWay = [&](const Text& text) {
    return text.overlay && text.overlay != idle->overlay && idle->overlay->StepOver(*text.overlay);
  };
  // StepOver moves the number as it tests, so a pass ends at the first text in the way and the
  // next pass looks at all of them again from the new height. The limit guarantees an end: with
  // six texts there are at most six lifts.
  size_t steps = 0;  // each may lead into another's way
  while (steps < texts_.size() && std::ranges::any_of(texts_, isInWay)) ++steps;
}

CombatTextOverlays::Text* CombatTextOverlays::AddText() {
  FloatingCombatTextOverlay* overlay = FloatingCombatTextOverlay::Create();
  // The pointer leads into the vector, so it is good only until the next text is added or the list
  // is cleared.
  return overlay ? &texts_.emplace_back(Text{overlay}) : nullptr;
}

}  // namespace vorn
