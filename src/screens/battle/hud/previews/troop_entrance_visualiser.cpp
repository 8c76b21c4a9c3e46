// The visualiser of a troop: a flag where it is going, another over what it will attack first and,
// if the tunables say so, arrows along the way from its shuttle.

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/drawing/renderers/renderer.h"
#include "engine/templates/settings.h"
#include "engine/tweens/blend.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "screens/battle/hud/markers/deploy_overlay_ui.h"
#include "screens/battle/hud/previews/troop_visualiser.h"
#include "sim/battle/deployability_map.h"
#include "sim/battle/troop_preview.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

// Builds its flags and arrows anew for each unit it is shown for, and takes them down in Clear.
// The flags belong to the root UI and not to this object, so they wouldn't vanish along with it.
class TroopEntranceVisualiser : public TroopVisualiser {
 public:
  void Declare(Settings& settings) override {
    TroopVisualiser::Declare(settings);
    settings.Add("deployFlag", deployFlag_);  // both with a DeployOverlayUI
    settings.Add("targetFlag", targetFlag_);
    settings.Add("arrow", arrow_);
    settings.Add("brightColor", brightColor_);
    settings.Add("faintColor", faintColor_);
  }

 private:
  static constexpr float kTilesPerArrow = 0.8f;
  static constexpr float kArrowsPerWave = 10, kArrowsPerSecond = 20;

  void Regenerate(TileWorld& world, const config::EntityTemplate& unit, Vector2 point) override {
    // The cast throws for anything but a troop. ShowEntrance takes the troop's visualiser from the
    // config for troops only, so this class belongs on that template and not on the combiner's.
    const auto& troop = dynamic_cast<const config::TroopTemplate&>(unit);
    if (arrow_ && world.Tunables().Hud_VisualiseArrows) {
      LayArrows(PreviewEntrancePath(world, troop, point, kTilesPerArrow));
    }
    const bool valid = world.DeployMap().CanDeployAt(FloorToInt(point.x), FloorToInt(point.y));
    RaiseFlag(deployFlag_, troop, {point.x, point.y, 0}, valid);
    // Without a target there is just the landing flag. Otherwise both are equally faint when the
    // point isn't valid, as the second depends on the first.
    if (const TileEntity* target = PreviewFirstTarget(world, troop, point)) {
      RaiseFlag(targetFlag_, troop, target->CenterPosition(), valid);
    }
  }

  void RaiseFlag(const ObjectTemplate* original, const config::TroopTemplate& troop,
                 Vector3 position, bool valid) {
    auto* flag = RootUI::AddPrefab<DeployOverlayUI>(original);
    if (!flag) return;
    flag->SetUnit(troop);
    flag->UpdatePosition(position, valid);
    flags_.emplace_back(flag);
  }

  void LayArrows(const std::vector<Vector2>& path) {
    const auto inView = [&](size_t i) {
      return TileViewUtils::ModelToView({path[i].x, path[i].y, 0});
    };
    for (size_t i = 0; i < path.size(); ++i) {
      SceneObject& arrow = arrow_->Instantiate(&Object());
      arrow.SetPosition(inView(i));
      arrows_.emplace_back(&arrow);
      // Each arrow looks along the step that follows it. The last has none and takes the step
      // before: of three points, arrows 0, 1 and 2 use the steps 0 to 1, 1 to 2 and again 1 to 2.
      // A path of a single point has no direction, so its arrow isn't turned.
      const size_t ahead = std::min(i + 1, path.size() - 1);
      if (ahead > 0) arrow.SetRotation(LookRotation(inView(ahead) - inView(ahead - 1)));
    }
  }

  // Waves of brightness run towards the point, at one pace whatever the battle's.
  void OnFrame() override {
    arrowAnimTime_ += SceneClock().UnscaledDeltaTime();
    for (size_t i = 0; i < arrows_.size(); ++i) {
      const float behind = static_cast<float>(arrows_.size() - i);
      // The last arrow has 1 for `behind`, the first the number of arrows. Phase 0 is the bright
      // end of the blend: at 0 s it is at the arrow with 10, and at 0.05 s, when 1 has been added,
      // at the one with 9, which is nearer to the point. Each arrow goes through two waves a
      // second.
      const float phase = std::fmod(behind + kArrowsPerSecond * arrowAnimTime_, kArrowsPerWave);
      if (auto* renderer = arrows_[i]->GetInChildren<Renderer>()) {
        renderer->tint = Blend(brightColor_, faintColor_, phase / kArrowsPerWave);
      }
    }
    // Comes last because it may call RemoveSelf, which empties the list that the loop runs over.
    TroopVisualiser::OnFrame();
  }

  void RemoveSelf() override {
    // Before the base, which may give the object back to the pool: the next unit must not find the
    // flags and arrows of this one.
    Clear();
    TroopVisualiser::RemoveSelf();
  }

  void OnDestroyed() override { Clear(); }

  void Clear() {
    // The lists are emptied first, so a second Clear, from OnDestroyed after RemoveSelf, finds
    // nothing to do.
    for (const auto& flag : std::exchange(flags_, {})) {
      if (flag) flag->Cancelled();
    }
    for (const auto& arrow : std::exchange(arrows_, {})) {
      if (arrow) arrow->Destroy();
    }
  }

  Handle<const ObjectTemplate> deployFlag_, targetFlag_, arrow_;
  Color brightColor_ = kWhite, faintColor_;

  std::vector<Handle<DeployOverlayUI>> flags_;
  std::vector<Handle<SceneObject>> arrows_;
  float arrowAnimTime_ = 0;  // [s]
};

REGISTER_COMPONENT(TroopEntranceVisualiser);

}  // namespace vorn
