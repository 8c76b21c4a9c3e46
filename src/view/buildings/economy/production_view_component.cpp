/*
 * Drives the pump clips of a producer and a heap that shows the harvest waiting in it. OnInit
 * finds the harvest component and adds the heap, then late frames choose the pump's clip and pose
 * the heap by the current amount. A harvest plays the emptying clip, and the heap is left alone
 * until that has ended. The amount last shown links the two: it saves needless posing and tells
 * where the emptying starts.
 */
#include "view/buildings/economy/production_view_component.h"

#include <algorithm>

#include "records/config/entity.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {

void ProductionViewComponent::OnInit() {
  if (Entity().World().BattleDirector()) KeepSecretUntilFirstCast(/*conceal=*/false);
  // Forgotten so that the first update poses the new heap even if its amount equals the last one
  // shown.
  shownAmount_.reset();
  harvest_ = Entity().FindComponent<ResourceHarvestEntity>();
  if (harvest_) {
    ListenWhileBound(harvest_->onHarvest, [this](auto&, int32_t) { ShowHarvest(); });
    heap_ = AddToModel(Object(), Entity().TemplateAsBuilding()->resourcePrefab());
    heapPlayer_ = heap_ ? heap_->GetInChildren<ClipPlayer>() : nullptr;
    if (heapPlayer_) heapPlayer_->Stop();
  }
  if (BuildingSubViewComponent* subView = SubView()) {
    subView->PlayAnimation("Idle", ClipWrap::kLoop, BuildingSubViewComponent::From::kAnywhere);
  }
  // Run at once so that the heap is posed as soon as it is added.
  OnLateFrame();
}

void ProductionViewComponent::OnLateFrame() {
  if (!IsBound()) return;
  UpdatePump();
  UpdateHeap();
}

void ProductionViewComponent::OnRelease() {
  if (heap_) heap_->Destroy();
  // UpdateHeap reads harvest_ without a check and relies on this being null whenever there is no
  // heap.
  heapPlayer_ = nullptr;
}

void ProductionViewComponent::UpdatePump() {
  if (!harvest_ || IsBeingBuiltOrUpgraded(Entity())) return Play("Stop_Pumping", ClipWrap::kClamp);
  const BuildingSubViewComponent* subView = SubView();
  if (subView && subView->IsPlayingAnimation("Stop_Pumping")) {
    return Play("Start_Pumping", ClipWrap::kClamp);
  }
  Play("Idle", ClipWrap::kLoop);
}

void ProductionViewComponent::UpdateHeap() {
  // Posing the heap now would cut off the emptying clip.
  if (!heapPlayer_ || heapPlayer_->IsPlaying("Empty")) return;
  const int32_t amount = harvest_->GetResourceAmountForTime(Entity().World().Now());
  ClipState* fill = heapPlayer_->Find("Fill_up");
  if (shownAmount_ == amount) return;
  shownAmount_ = amount;
  if (!fill) return;
  // The clip serves as a gauge: it stands still at the share that is set, so 250 of 1000 holds it
  // at 0.25. Sample applies that pose right away.
  fill->speed = 0;
  fill->SetNormalizedTime(ShownShare());
  heapPlayer_->Play(fill->name);
  heapPlayer_->Sample();
}

void ProductionViewComponent::ShowHarvest() {
  ClipState* empty = heapPlayer_ ? heapPlayer_->Find("Empty") : nullptr;
  if (!empty) return;
  // The clip runs from full to nothing, so a heap at 0.25 enters it at 0.75.
  empty->SetNormalizedTime(1 - ShownShare());
  heapPlayer_->Play(empty->name);
  shownAmount_.reset();  // it may leave as much as there was
}

float ProductionViewComponent::ShownShare() const {
  const auto cap = static_cast<float>(harvest_->ResourceCap());
  // A cap of 0 would divide by zero, so it counts as empty; an amount above the cap counts as
  // full.
  return cap > 0 ? std::clamp(shownAmount_.value_or(0) / cap, 0.0f, 1.0f) : 0;
}

}  // namespace vorn
