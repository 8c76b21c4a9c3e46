// The row of stored crystals in ui/army/crystals/bridge: a stack for each kind, then empty places.
// A tap on a stack opens one of its crystals, and so does dragging one onto a collector.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/scene/component.h"
#include "records/box.h"
#include "records/config/reward.h"
#include "records/net/model.h"

namespace vorn {

class DragItem;
class Label;
class QVPooledUITable;
class RewardPanelSymbol;

// On what has a TouchArea: a crystal that is dropped there is opened.
class DraggableChestCollector : public Component {};

class DraggableChestContainer : public Component {
 public:
  using OnConfirmed = std::function<void(const veskel::Box<config::BaseReward>&)>;

  void Setup(const model::InventoryItemTO& stack, OnConfirmed onConfirmed);  // empty for 0 of them

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void Confirm();
  void Released(SceneObject* over);
  void ShowQuantity(int32_t quantity);
  void InfoClicked();

  Handle<SceneObject> emptyContainer_, fullContainer_;
  Handle<RewardPanelSymbol> portrait_;
  Handle<DragItem> draggableItem_;
  Handle<Label> quantityLabel_;

  model::InventoryItemTO stack_;
  OnConfirmed onConfirmed_;
};

class ChestSelector : public Component {
 public:
  // In the late frame: a crystal's own tap may have changed the list.
  void Setup(std::vector<model::InventoryItemTO> stacks);
  DraggableChestContainer::OnConfirmed onConfirmed;

  void Declare(Settings& settings) override;

 private:
  Handle<QVPooledUITable> table_;
  int32_t numberOfEmptyContainers_ = 8;  // so many places there are at least
};

}  // namespace vorn
