/*
 * Shows the editor's state on the ground through two means: one stretched square of lines, and a
 * map of coloured sprites by tile. Editor events only raise a flag. The next frame then clears the
 * target colours, paints them anew from the selection and moves each sprite a step towards its
 * target. The order of painting carries meaning, since rings and overlaps look at the target
 * alphas that earlier steps have left.
 */
#include "view/grids/world_grid.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_large_wall.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr float kLinesFadeSeconds = 1;
// Times the frame's seconds, this is the share of the remaining way: at 0.02 s a slot fades in by
// a fifth of it and out by a tenth.
constexpr float kSlotFadeInRate = 10, kSlotFadeOutRate = 5;  // [1/s] of what is left
// A fade by shares only creeps towards zero, so a slot on its way out counts as gone from here
// down.
constexpr float kSlotGoneAlpha = 0.05f;

// Both bounds are inclusive, hence the - 1: a building 3 wide at x = 4 gives 4 to 6, and with a
// margin of 1 it gives 3 to 7.
TileArea FootprintOf(const TileEntity& building, int32_t margin = 0) {
  const EntityPosition& position = building.Position();
  const auto [x, y] = position.Tile();
  return {x - margin, y - margin, x + position.TileWidth() - 1 + margin,
          y + position.TileHeight() - 1 + margin};
}

template <class Visit>
void ForEachTileOf(const TileArea& area, Visit visit) {
  for (int32_t x = area.minX; x <= area.maxX; ++x) {
    for (int32_t y = area.minY; y <= area.maxY; ++y) visit(TilePosition{x, y});
  }
}

}  // namespace

REGISTER_COMPONENT(WorldGrid);

void WorldGrid::Colors::Declare(Settings& settings) {
  settings.Require("valid", valid);
  settings.Require("invalid", invalid);
  settings.Require("invalidUnselected", invalidUnselected);
  settings.Require("overlapping", overlapping);
  settings.Require("swap", swap);
  settings.Require("wall", wall);
  settings.Add("ring", rings);
}

void WorldGrid::Ring::Declare(Settings& settings) {
  settings.Require("color", color);
  settings.Require("onBuilding", onBuilding);
}

void WorldGrid::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("gridLines", gridLines_);
  settings.Require("gridSlot", gridSlot_);
  settings.Require("atBottom", atBottom_);
  settings.Require("onTop", onTop_);
  settings.Require("colors", colors_);
}

void WorldGrid::WorldChanged(TileWorld* world) {
  onEditor_.clear();
  // The map is emptied as it is read, so no slot stays behind with a destroyed sprite.
  for (const auto& [tile, slot] : std::exchange(slots_, {})) {
    if (slot.sprite) slot.sprite->Object().Destroy();
  }
  editor_ = world ? world->FindComponent<WorldEditor>() : nullptr;
  // The flag goes up only with an editor. OnFrame relies on that when it uses the pointer
  // unchecked.
  selectionInvalidated_ = editor_ != nullptr;
  SetLinesVisible(editor_ && editor_->Mode().Active(), 0);
  if (!editor_) return;

  const auto invalidate = [this] { selectionInvalidated_ = true; };
  onEditor_.push_back(editor_->Selection().changed.Subscribe(invalidate));
  onEditor_.push_back(editor_->Mover().movingTileChanged.Subscribe(invalidate));
  onEditor_.push_back(editor_->Mode().movingChanged.Subscribe(invalidate));
  onEditor_.push_back(editor_->Mode().changed.Subscribe([=, this](bool editing) {
    invalidate();
    SetLinesVisible(editing, kLinesFadeSeconds);
  }));
  onEditor_.push_back(editor_->multiselectModeChanged.Subscribe([=, this](bool on) {
    invalidate();
    // OnFrame doesn't repaint in this mode, so the old colours have to be cleared here. When the
    // mode ends, the raised flag brings them back.
    if (on) ClearGrid();
  }));
}

void WorldGrid::SetLinesVisible(bool visible, float seconds) {
  if (!gridLines_) return;
  SceneObject& lines = gridLines_->Object();
  if (editor_) {
    const WorldSetup& setup = editor_->World().Setup();
    const Vector2 size = TilePosition{setup.width, setup.height}.ToVector2();
    // The square is scaled about its centre, which therefore goes to half the size: a world of 40
    // by 30 has it at 20 and 15, with the texture repeated 40 by 30 times.
    lines.SetLocalScale({size.x, 1, size.y});
    lines.SetLocalPosition({size.x / 2, lines.LocalPosition().y, size.y / 2});
    gridLines_->OwnMaterial()->SetTextureScale(kMainTexture, size);
  }
  // A fade still under way has to end first, or its completion could switch off lines that have
  // just been shown again.
  linesFade_.Kill();
  Color tint = gridLines_->tint;
  tint.a = visible ? 1 : 0;
  // Lines that fade in must be active from the start. Those that fade out stay active until the
  // tween completes.
  if (visible || seconds <= 0) lines.SetActive(visible);
  if (seconds <= 0) {
    gridLines_->tint = tint;
    return;
  }
  linesFade_ = TweenTo(*gridLines_, &Renderer::tint, tint, seconds);
  linesFade_.With(Ease::kOutCirc).OnComplete([&lines, visible] { lines.SetActive(visible); });
}

void WorldGrid::OnFrame() {
  // The flag is used up in multi-select mode too, where SetGridColor does the painting.
  if (std::exchange(selectionInvalidated_, false) && !editor_->MultiSelectMode()) {
    ClearGrid();
    if (editor_->Mode().Active()) PaintSelections();
  }
  FadeSlots();
}

// ---- The slots ----

void WorldGrid::FadeSlots() {
  const float seconds = SceneClock().DeltaTime();
  for (auto entry = slots_.begin(); entry != slots_.end();) {
    const auto& [sprite, color, onTop] = entry->second;
    const float shown = sprite->tint.a;
    // From 0 towards 0.5 at 0.02 s a frame, the alpha goes to 0.1 and then to 0.18. Only alpha
    // fades; a new hue shows at once.
    const float rate = color.a > shown ? kSlotFadeInRate : kSlotFadeOutRate;
    sprite->tint = {color.r, color.g, color.b, Lerp(shown, color.a, seconds * rate)};
    sprite->SetSharedMaterial(onTop ? onTop_ : atBottom_);
    // The target has to be zero as well, or a slot that has just been painted, and still starts
    // from alpha 0, would be removed at once.
    const bool isGone = color.a <= 0 && sprite->tint.a <= kSlotGoneAlpha;
    if (isGone) sprite->Object().Destroy();
    entry = isGone ? slots_.erase(entry) : std::next(entry);
  }
}

// A slot that is fading out is still found, with a target alpha of zero.
const WorldGrid::Slot* WorldGrid::FindSlot(TilePosition tile) const {
  const auto found = slots_.find({tile.x, tile.y});
  return found != slots_.end() ? &found->second : nullptr;
}

// Zero stands for no slot as well as for one that is fading out, so the painters take both as
// unpainted.
float WorldGrid::TargetAlpha(TilePosition tile) const {
  const Slot* slot = FindSlot(tile);
  return slot ? slot->color.a : 0;
}

void WorldGrid::Paint(TilePosition tile, Color color, bool onTop) {
  Slot& slot = slots_[{tile.x, tile.y}];
  // A tile painted again while it fades keeps its sprite and its shown alpha, and goes on from
  // there without a flicker.
  if (!slot.sprite) {
    SceneObject& object = gridSlot_->Instantiate(&Object());
    object.SetLocalPosition(object.LocalPosition() + SwapYZ(tile.ToCentreVector3()));
    slot.sprite = object.Get<Renderer>();
    slot.sprite->tint.a = 0;
  }
  slot.color = color;
  slot.onTop = onTop;
}

void WorldGrid::Paint(const TileArea& area, Color color) {
  ForEachTileOf(area, [&](TilePosition tile) { Paint(tile, color); });
}

void WorldGrid::ClearGrid() {
  // The hue stays for the fade-out. Slots that are painted again before the next FadeSlots don't
  // dim at all.
  for (auto& [tile, slot] : slots_) slot.color.a = 0, slot.onTop = false;
}

// Paints at once instead of raising the flag. The area is cut to the grid, and the selections come
// last, so that footprints show on top of it.
void WorldGrid::SetGridColor(const TileArea& area, Color color) {
  if (!editor_) return;
  ClearGrid();
  Paint(area.Within(editor_->World().Tiles().Grid()), color);
  PaintSelections();
}

// ---- What they show ----

// Every footprint before any ring, since a ring gives way to what is painted already.
void WorldGrid::PaintSelections() {
  // A building to swap with takes the place of footprints, walls and rings: nothing else is
  // painted here.
  if (const TileEntity* other = editor_->Mover().GetSpotSwappableEntity()) {
    return Paint(FootprintOf(*other), colors_.swap);
  }
  const std::vector<TileEntity*>& selections = editor_->Selection().Selections();
  if (std::ranges::any_of(selections, &TileEntity::FindComponent<EntityLargeWall>)) {
    PaintLargeWalls();
  }
  // The selected ones go second, since their pass colours every tile of the footprint and so
  // replaces what the invalid items left there.
  for (const TileEntity* item : editor_->Mover().InvalidItems()) PaintFootprint(*item, true);
  for (const TileEntity* selection : selections) PaintFootprint(*selection, false);
  // Ring by ring and not building by building, so the near ring of one building claims a tile
  // before the far ring of another.
  for (size_t ring = 0; ring < colors_.rings.size(); ++ring) {
    for (const TileEntity* selection : selections) PaintRing(*selection, ring);
  }
}

// With the gaps that their joints close.
void WorldGrid::PaintLargeWalls() {
  for (const TileEntity* wall : editor_->World().Entities().All()) {
    if (!wall->IsWall() || !wall->Targetable() || !wall->Position().UpdateTiles()) continue;
    if (wall->Position().TileWidth() <= 1) continue;
    Paint(FootprintOf(*wall), colors_.wall);
    const auto* joints = wall->FindComponent<EntityLargeWall>();
    if (!joints) continue;
    const auto [x, y] = wall->Position().Tile();
    // For a wall at (10, 10) that is 2 by 2, this gap is x = 9 with y from 10 to 11, and the one
    // below is y = 12 with x from 10 to 11.
    if (joints->GetWall(DualWallDirection::Top2)) {
      Paint(TileArea{x - 1, y, x - 1, y + 1}, colors_.wall);
    }
    if (joints->GetWall(DualWallDirection::Right2)) {
      Paint(TileArea{x, y + 2, x + 1, y + 2}, colors_.wall);
    }
  }
}

void WorldGrid::PaintFootprint(const TileEntity& building, bool invalidOnly) {
  const Color invalid = invalidOnly ? colors_.invalidUnselected : colors_.invalid;
  ForEachTileOf(FootprintOf(building), [&](TilePosition tile) {
    // The range comes first, because the next test dereferences the tile's container.
    if (!building.World().Tiles().InRange(tile.x, tile.y)) {
      Paint(tile, invalid);
    } else if (HoldsUnselectedBuilding(tile)) {
      Paint(tile, invalid, /*onTop=*/true);
    } else if (TargetAlpha(tile) <= 0 && IsUnderOtherInvalid(tile, building)) {
      Paint(tile, colors_.overlapping, /*onTop=*/true);
    } else if (!invalidOnly) {
      // With invalidOnly a tile without a problem keeps whatever it has.
      Paint(tile, colors_.valid);
    }
  });
}

void WorldGrid::PaintRing(const TileEntity& building, size_t ring) {
  const auto& [color, onBuilding] = colors_.rings[ring];
  // The ring is the outer area without the inner one: round a building of 3 by 3, ring 0 has 25 -
  // 9 = 16 tiles and ring 1 has 49 - 25 = 24.
  const TileArea inside = FootprintOf(building, static_cast<int32_t>(ring));
  const TileArea outside = FootprintOf(building, static_cast<int32_t>(ring) + 1);
  for (int32_t x = outside.minX; x <= outside.maxX; ++x) {
    for (int32_t y = outside.minY; y <= outside.maxY; ++y) {
      if (inside.Contains(x, y) || !building.World().Tiles().InRange(x, y)) continue;
      const TilePosition tile{x, y};
      if (HoldsUnselectedBuilding(tile)) {
        // Over another building a ring fills only unpainted tiles. On open ground it also replaces
        // a weaker colour, so 0.3 yields to 0.5, while equal alphas keep the first.
        if (TargetAlpha(tile) <= 0) Paint(tile, onBuilding);
      } else if (TargetAlpha(tile) < color.a) {
        Paint(tile, color);
      }
    }
  }
}

// The tile must be in range. Selected buildings don't count, so one that is being moved isn't
// blocked by itself.
bool WorldGrid::HoldsUnselectedBuilding(TilePosition tile) const {
  const TileContainer& container = *editor_->World().Tiles().Get(tile.x, tile.y);
  return container.HasPlacedBuilding() && !editor_->Selection().IsSelected(container.GetBuilding());
}

bool WorldGrid::IsUnderOtherInvalid(TilePosition tile, const TileEntity& building) const {
  return std::ranges::any_of(editor_->Mover().InvalidItems(), [&](const TileEntity* item) {
    return item != &building && FootprintOf(*item).Contains(tile.x, tile.y);
  });
}

}  // namespace vorn
