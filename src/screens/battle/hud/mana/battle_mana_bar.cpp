/*
 * Shows the attacker's mana as a number and lit slots, and marks on the slots what techniques
 * cost. Populate ties the bar to a world and has to come before Glow, which reads that world. The
 * amount is polled in each frame, whereas changes among the units only set indicatorsStale_, so
 * that several in one frame cost a single rebuild of the markers. Mana that a unit or building
 * gives also sends an overlay flying to the bar, independently of the number shown.
 */
#include "screens/battle/hud/mana/battle_mana_bar.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweener.h"
#include "engine/widgets/ui_utils.h"
#include "screens/battle/hud/mana/harvest_mana_overlay.h"
#include "screens/battle/hud/mana/mana_bar_technique_indicator.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/counters/change_emphasis_label.h"

namespace vorn {

void BattleManaBar::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("manaSlotHolder", manaSlotHolder_);
  settings.Require("slot", slot_);  // with the child "lit"
  settings.Add("maxSlots", maxSlots_);
  settings.Add("techniqueIndicator", techniqueIndicator_);
  settings.Require("amount", amount_);
  settings.Add("glow", glow_);
}

void BattleManaBar::Populate(TileWorld& world) {
  world_ = &world;
  WorldAttackerState& attacker = *world.AttackerState();
  // Slots are only added, up to the smaller of the attacker's maximum and maxSlots_: with 40 and
  // 30 there are 30. A repeated call keeps those that exist.
  while (std::ssize(slots_) < std::min(attacker.MaxMana(), maxSlots_)) {
    SceneObject& slot = UIUtils::AddChild(*manaSlotHolder_, *slot_);
    slots_.push_back({&slot, slot.FindChild("lit")});
  }

  // Dropping the old subscriptions first keeps a repeated Populate from handling an event twice.
  onWorld_.clear();
  onWorld_.push_back(attacker.manaAdded.Subscribe(
      [this](int32_t points, TileEntity* giver) { HandleManaAdded(points, giver); }));
  onWorld_.push_back(world.Entities().added.Subscribe([this](TileEntity& unit) { Track(unit); }));
  onWorld_.push_back(world.Entities().removed.Subscribe([this](TileEntity& unit) {
    // units_ holds plain pointers, so a removed unit has to leave it before the next rebuild reads
    // them. Its technique subscription goes with it.
    indicatorsStale_ |= std::erase_if(units_, [&](auto& each) { return each.unit == &unit; }) > 0;
  }));
  units_.clear();
  // Entities that were there before the subscription are announced by no event, so they are
  // tracked here.
  for (TileEntity* entity : world.Entities().All()) Track(*entity);
  SetManaPoints(attacker.Mana());
}

void BattleManaBar::OnFrame() {
  if (!world_) return;
  if (const int32_t mana = world_->AttackerState()->Mana(); mana != manaPoints_)
    SetManaPoints(mana);
  // The flag is cleared before the rebuild, so a change reported during it would still lead to
  // another one in the next frame.
  if (std::exchange(indicatorsStale_, false)) RefreshTechniqueIndicators();
}

// ---- The amount ----

void BattleManaBar::SetManaPoints(int32_t points) {
  // The first amount is merely shown; later ones are animated and glow.
  const bool isChange = manaPoints_.has_value();
  manaPoints_ = points;
  amount_->SetValue(points, isChange ? Animated::kYes : Animated::kNo);
  if (isChange) Glow();
  for (int32_t i = 0; i < std::ssize(slots_); ++i) {
    // With 3 points the slots 0, 1 and 2 are lit.
    SceneObjectUtils::SetActiveIfExists(slots_[i].lit, i < points);
  }
  for (const auto& [cost, marker] : indicatorByCost_) marker->SetAffordableState(points >= cost);
}

void BattleManaBar::Glow() {
  if (glow_ && world_->BattleDirector()->Stage() == BattleDirectorStage::Started) glow_->Restart();
}

const SceneObject& BattleManaBar::AmountObject() const {
  return amount_->Object();
}

void BattleManaBar::HandleManaAdded(int32_t points, TileEntity* giver) {
  if (!giver) return;
  const config::BuildingTemplate* building = giver->TemplateAsBuilding();
  if (winFromCastleDestroy && building &&
      GetBuildingType(*building) == config::BuildingType::Castle) {
    // Set before the check below, so the castle's own mana already doesn't fly. Nothing in this
    // class sets it back.
    showMana_ = false;
  }
  if (showMana_) HarvestManaOverlay::Create(*giver, points, *this);
}

// ---- The prices ----

// Not the troop of a preview, whose id is negative.
void BattleManaBar::Track(TileEntity& unit) {
  // Only the attacker's units with techniques count, which also lets the rebuild dereference
  // Technique() without a check.
  if (unit.Id() < 0 || !unit.Technique() || &unit.Owner() != world_->OffensiveOwner()) return;
  units_.push_back(
      {&unit, unit.Technique()->onStartTechnique.Subscribe([this] { indicatorsStale_ = true; })});
  indicatorsStale_ = true;
}

void BattleManaBar::RefreshTechniqueIndicators() {
  if (!techniqueIndicator_) return;
  // The markers are built anew instead of adjusted, as each collects techniques from several
  // units.
  for (const auto& [cost, marker] : indicatorByCost_) marker->Object().DestroyNow();
  indicatorByCost_.clear();

  for (const TrackedUnit& tracked : units_) {
    const EntityTechnique& techniques = *tracked.unit->Technique();
    std::set<int32_t> costsOfUnit;
    for (const std::string_view id : techniques.GetSubtechniqueIds()) {
      const int32_t cost = techniques.GetManaCost(id);
      if (cost < 1 || cost >= std::ssize(slots_) || !techniques.HasUsesRemaining(id)) continue;
      // Each unit adds at most one technique per price: two of its techniques for 3 mana count
      // once, but two units with one each add two to the same marker.
      if (!costsOfUnit.insert(cost).second) continue;
      Handle<ManaBarTechniqueIndicator>& marker = indicatorByCost_[cost];
      if (!marker) {
        // A price of 3 stands on the third slot, slots_[2].
        marker = &UIUtils::AddChild(*slots_[cost - 1].object, *techniqueIndicator_)
                      .GetOrAdd<ManaBarTechniqueIndicator>();
      }
      marker->AddTechnique(world_->Data().GetTechniqueById(id));
      marker->SetAffordableState(manaPoints_ >= cost);
    }
  }
  // Of marks side by side every second one stands above both its neighbours.
  const auto countAt = [this](int32_t cost) {
    // Looks up with find, because [] would insert an empty marker into the map that the loop below
    // is walking.
    const auto marker = indicatorByCost_.find(cost);
    return marker == indicatorByCost_.end() ? 0 : marker->second->Count();
  };
  bool isRaised = false;
  for (const auto& [cost, marker] : indicatorByCost_) {
    // The map runs by rising price, so isRaised still tells of the previous marker. Prices 2, 3, 4
    // and 6 raise only 3: 2 and 6 have no left neighbour, and 4 follows a raised one.
    isRaised = !isRaised && countAt(cost - 1) > 0;
    if (isRaised) marker->StandAbove(std::max(countAt(cost - 1), countAt(cost + 1)));
  }
}

REGISTER_COMPONENT(BattleManaBar);

}  // namespace vorn
