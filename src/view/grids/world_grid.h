// The ground of the home base's editor: lines between the tiles, and coloured tiles that tell
// where the selected buildings can stand. It repaints at most once a frame.
#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/object_template.h"
#include "engine/tweens/tween.h"
#include "sim/world/space/tile_area.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class TileEntity;
class TileWorld;
class WorldEditor;

class WorldGrid : public Component {
 public:
  // A coloured tile. It fades towards its colour's alpha, and goes when it has faded out.
  struct Slot {
    Handle<Renderer> sprite;
    Color color;
    bool onTop = false;  // of the building that stands there
  };

  void WorldChanged(TileWorld* world);  // null for none; one without an editor has no grid

  // For the tool that selects several: this area and the selections, and nothing else.
  void SetGridColor(const TileArea& area, Color color);
  void ClearGrid();

  const Slot* FindSlot(TilePosition tile) const;  // null for a plain tile

  void Declare(Settings& settings) override;

 private:
  // The tiles at one distance round a selection.
  struct Ring {
    void Declare(Settings& settings);

    Color color, onBuilding;
  };
  struct Colors {
    void Declare(Settings& settings);

    Color valid, invalid, invalidUnselected, overlapping, swap, wall;
    std::vector<Ring> rings;  // from the inside out
  };

  void OnFrame() override;
  void SetLinesVisible(bool visible, float seconds);
  void FadeSlots();

  void PaintSelections();
  void PaintLargeWalls();
  void PaintFootprint(const TileEntity& building, bool invalidOnly);
  void PaintRing(const TileEntity& building, size_t ring);
  void Paint(const TileArea& area, Color color);
  void Paint(TilePosition tile, Color color, bool onTop = false);
  float TargetAlpha(TilePosition tile) const;
  bool HoldsUnselectedBuilding(TilePosition tile) const;
  bool IsUnderOtherInvalid(TilePosition tile, const TileEntity& building) const;

  Handle<Renderer> gridLines_;  // a square of side 1, flat on the ground
  Handle<const ObjectTemplate> gridSlot_;
  Handle<Material> atBottom_, onTop_;
  Colors colors_;

  WorldEditor* editor_ = nullptr;
  std::vector<Subscription> onEditor_;
  bool selectionInvalidated_ = false;
  std::map<std::pair<int32_t, int32_t>, Slot> slots_;
  Tween linesFade_;
};

}  // namespace vorn
