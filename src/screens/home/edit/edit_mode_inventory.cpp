// The strip of the buildings that are put aside during an edit, ui/home/edit/inventory: a cell for
// each kind. A tap on one puts a building in the middle of the view; dragged upwards, it follows
// the finger.
#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_listener.h"
#include "foundation/text/lang.h"
#include "screens/home/edit/editor_dependent.h"
#include "screens/home/edit/place_in_view.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/space/placement.h"
#include "sim/world/tile_world.h"
#include "ui/tables/qv_pooled_ui_table.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

struct BuildingInventoryInfo {
  const config::BuildingTemplate* building = nullptr;  // null: an empty cell
  int32_t quantity = 0;
};

// In the order in which the first of each was taken.
std::vector<BuildingInventoryInfo> CountByKind(const EditMode& mode) {
  std::vector<BuildingInventoryInfo> kinds;
  for (const config::LayoutEntity& item : mode.InventoryItems()) {
    const auto* building = mode.World().Data().GetBuildingById(item.entityId);
    const auto known = std::ranges::find(kinds, building, &BuildingInventoryInfo::building);
    if (known == kinds.end()) {
      kinds.push_back({building, 1});
    } else {
      ++known->quantity;
    }
  }
  return kinds;
}

class EditModeInventoryItem : public EditorDependent, public TouchListener {
 public:
  void Populate(const BuildingInventoryInfo& info) {
    building_ = info.building;
    populateNode_->SetActive(building_ != nullptr);
    if (!building_) return;
    portrait_->SetTemplate(*building_, {.quantity = info.quantity > 1 ? info.quantity : 0});
    // The portrait's own label may show the power instead.
    level_->SetText(
        Lang::Tran("level-n-short", {{"Level", std::to_string(building_->level)}}, "Lv [Level]"));
  }

  void Declare(Settings& settings) override {
    EditorDependent::Declare(settings);
    settings.Require("populateNode", populateNode_);
    settings.Require("portrait", portrait_);
    settings.Require("level", level_);
  }

 private:
  // Where it is seen, too: a piece of wall soon stands behind a castle.
  void OnClick() override {
    if (!building_) return;
    Vector3 ground = View()->GetGroundPointFromScreenCenter();
    if (const auto place = FindPlaceInView(*View()->World(), ground, *building_)) {
      const TileSize size = GetSize(*building_);
      ground = place->ToVector3() + TilePosition{size.width, size.height}.ToVector3() * 0.5f;
    }
    if (const TileEntity* placed = TakeOut(ground, /*forDrag=*/false)) {
      BringIntoView(*View(), *placed);
    }
  }

  bool KeepsDrag(Vector2 movement) const override { return movement.y > std::abs(movement.x); }
  void OnDragStart() override { takenOut_ = false; }
  void OnDrag(Vector2) override {
    const Vector2 pointer = Service<Input>().PointerPosition();
    const std::optional<Vector2> point = PointAtPixel(Object(), pointer);
    if (takenOut_ || !point || point->y <= Object().Get<Widget>()->LocalRect().Max().y) return;
    takenOut_ = true;
    // The rest of this drag is the building's; the strip switches it on again.
    Object().GetInParents<ScrollView>()->SetEnabled(false);
    TakeOut(View()->GetGroundPointFromScreen(pointer), /*forDrag=*/true);
  }

  // Null if there is no room for it.
  const TileEntity* TakeOut(Vector3 ground, bool forDrag) const {
    if (!building_) return nullptr;
    EditorInventory& inventory = FindEditor()->Inventory();
    const TileEntity* placed =
        inventory.PlaceInventoryBuildingOnCanvas(*building_, ground, forDrag);
    Service<Sound>().PostEvent(placed ? "button_click" : "button_refuse");
    return placed;
  }

  Handle<SceneObject> populateNode_;
  Handle<PortraitPanelSymbol> portrait_;
  Handle<Label> level_;

  const config::BuildingTemplate* building_ = nullptr;
  bool takenOut_ = false;  // by this drag; the cell may show another kind by now
};

class EditModeInventory : public EditorDependent {
 public:
  void Declare(Settings& settings) override {
    EditorDependent::Declare(settings);
    settings.Require("container", container_);
    settings.Require("table", table_);
    settings.Require("cellStep", cellStep_);
  }

 private:
  void OnCreated() override {
    WorldEditor* editor = FindEditor();
    if (!editor) return;
    rows_ =
        table_->Populate(std::vector<BuildingInventoryInfo>(), &EditModeInventoryItem::Populate);
    const EditMode& mode = editor->Mode();
    Listen(editor->Mode().inventoryChanged, [this, &mode] { Show(CountByKind(mode)); });
    Show(CountByKind(mode));
  }

  void OnFrame() override {
    if (!Service<Input>().PointerHeld()) table_->View()->SetEnabled(true);
  }

  // Empty cells fill up the strip.
  void Show(std::vector<BuildingInventoryInfo> kinds) {
    container_->SetActive(!kinds.empty());
    const int32_t fitting = table_->Object().Get<Widget>()->Width() / std::max(cellStep_, 1);
    kinds.resize(std::max(kinds.size(), static_cast<size_t>(fitting)));
    rows_->Replace(std::move(kinds));
  }

  Handle<SceneObject> container_;
  Handle<QVPooledUITable> table_;
  int32_t cellStep_ = 0;  // [units] a cell's width and the gap

  std::shared_ptr<QVTableScalablePopulator<BuildingInventoryInfo>> rows_;
};

}  // namespace

REGISTER_COMPONENT(EditModeInventoryItem);
REGISTER_COMPONENT(EditModeInventory);

}  // namespace vorn
