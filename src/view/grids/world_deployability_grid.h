// The border of the ground on which troops may be deployed, pieced together tile by tile. In a
// battle it shows before the start and while a spell is dragged; at home, briefly after a move.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class TileWorld;

// What lies on a closed tile next to open ones. Unturned, a line runs along its +x side, an outer
// corner along that and its +y side, and an inner corner touches just the corner between them.
struct BorderPiece {
  enum class Kind : uint8_t { kLine, kOuterCorner, kInnerCorner };
  static std::optional<BorderPiece> At(TilePosition tile,
                                       const std::function<bool(TilePosition)>& isOpen);

  bool operator==(const BorderPiece&) const = default;

  Kind kind;
  float degrees;  // clockwise, seen from above
};

class WorldDeployabilityGrid : public Component {
 public:
  void WorldChanged(TileWorld* world);  // null for none. It is hidden
  void Show();                          // for the battle's HUD, when it starts
  void Hide();

  float Alpha() const { return alpha_; }

  void Declare(Settings& settings) override;

 private:
  using Pieces = std::map<std::pair<int32_t, int32_t>, Handle<MeshRenderer>>;

  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;

  void Fade(bool in);
  void SetAlpha(float alpha);
  void Tint(MeshRenderer& piece) const;
  FrameRoutine FadeInThenOutTask();
  FrameRoutine Regenerate(int32_t tilesPerFrame);
  void Lay(TilePosition tile, std::optional<BorderPiece> piece);

  Color spriteColor_ = kWhite;
  Handle<Material> material_;
  std::vector<Handle<Mesh>> meshes_;  // the config's, by the kind of piece

  TileWorld* world_ = nullptr;
  std::vector<Subscription> onWorld_;
  bool shown_ = false;
  bool invalidated_ = true;
  float alpha_ = 0;
  Pieces pieces_;
  RoutineHandle regenerating_, flashing_;
};

}  // namespace vorn
