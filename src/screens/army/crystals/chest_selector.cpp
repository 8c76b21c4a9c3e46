/*
 * Turns a row of stored crystals into one callback, whether the player taps a stack or drags one
 * of its crystals away. ChestSelector pads the list with empty places and hands its public
 * onConfirmed to the cells as the table fills them, so the owner has to set that callback before
 * Setup. A cell keeps its own copy of the stack and reports the stack's reward; it never lowers
 * the count itself, so the row has to be set up again once the inventory has changed.
 */
#include "screens/army/crystals/chest_selector.h"

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/controls/drag_item.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_router.h"
#include "records/config/meta.h"
#include "screens/army/crystals/crystal_contents_dialog.h"
#include "screens/shop/rewards/reward_panel_symbol.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// ---- One stack ----

void DraggableChestContainer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("emptyContainer", emptyContainer_);
  settings.Require("fullContainer", fullContainer_);
  settings.Require("portrait", portrait_);
  settings.Require("draggableItem", draggableItem_);
  settings.Require("quantityLabel", quantityLabel_);
  settings.Action("Confirm", this, &DraggableChestContainer::Confirm);
  settings.Action("InfoClicked", this, &DraggableChestContainer::InfoClicked);
}

void DraggableChestContainer::OnCreated() {
  // While one is in the hand the label counts only what stays behind: a stack of 3 reads 2.
  // stack_.count is left alone, so Released can put the 3 back.
  Listen(draggableItem_->pickedUp, [this] { ShowQuantity(stack_.count - 1); });
  Listen(draggableItem_->dropped, [this](SceneObject* over) { Released(over); });
}

void DraggableChestContainer::Setup(const model::InventoryItemTO& stack, OnConfirmed onConfirmed) {
  stack_ = stack;
  onConfirmed_ = std::move(onConfirmed);
  // The type of the reward decides between the two containers, not the count. A padded place holds
  // no ChestReward and ends up empty.
  const auto* chest = veskel::As<config::ChestReward>(stack_.reward.get());
  emptyContainer_->SetActive(!chest);
  fullContainer_->SetActive(chest != nullptr);
  if (!chest) return;
  portrait_->Setup(chest, 1);
  ShowQuantity(stack_.count);
  HighlightsManager::SetHighlightKeyForObject(draggableItem_->Object(), chest->chestId_id);
}

void DraggableChestContainer::ShowQuantity(int32_t quantity) {
  PopulateUtil::Populate(quantityLabel_, quantity);
}

void DraggableChestContainer::Confirm() {
  // A cell may have been given no callback, and calling an empty std::function would throw.
  if (onConfirmed_) onConfirmed_(stack_.reward);
}

// Dropped elsewhere, it glides back to its place.
void DraggableChestContainer::Released(SceneObject* over) {
  constexpr float kReturnSeconds = 0.25f;
  ShowQuantity(stack_.count);
  // `over` is null if nothing lay under the finger. On a collector the glide is skipped and the
  // drop counts as a tap.
  if (over && over->GetInParents<DraggableChestCollector>()) return Confirm();
  SceneObject& crystal = draggableItem_->Object();
  // Read before the position is overwritten below. It relies on the item being back at its place
  // by the time `dropped` is heard; the crystal is then put under the finger again, and the tween
  // starts there.
  const Vector3 home = crystal.LocalPosition();
  const auto from = PointAtPixel(*crystal.Parent(), Service<TouchRouter>().Current()->position);
  // Without a point for that pixel the crystal just stays at home.
  if (!from) return;
  crystal.SetLocalPosition(ToVector3(*from));
  TweenTo(crystal, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, home,
          kReturnSeconds);
}

void DraggableChestContainer::InfoClicked() {
  if (const auto* chest = veskel::As<config::ChestReward>(stack_.reward.get())) {
    ShowCrystalContents(chest->chestId());
  }
}

REGISTER_COMPONENT(DraggableChestCollector);
REGISTER_COMPONENT(DraggableChestContainer);

// ---- The row ----

void ChestSelector::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("table", table_);
  settings.Add("numberOfEmptyContainers", numberOfEmptyContainers_);
}

void ChestSelector::Setup(std::vector<model::InventoryItemTO> stacks) {
  // Only ever lengthens the list: with 8 places, 3 stacks get 5 empty ones after them, and 10
  // stacks stay 10. The number must not be negative, since the cast would make it huge.
  stacks.resize(std::max(stacks.size(), static_cast<size_t>(numberOfEmptyContainers_)));
  table_->Populate(std::move(stacks),
                   [this](DraggableChestContainer& cell, const model::InventoryItemTO& stack) {
                     cell.Setup(stack, onConfirmed);
                   });
}

REGISTER_COMPONENT(ChestSelector);

}  // namespace vorn
