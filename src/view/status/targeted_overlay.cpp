/*
 * Loads the mark that fits the mode, the aimer and the size in tiles, and keeps it at a fixed
 * offset from its target. Create places it at once; from then on OnLateFrame moves it, keeps its
 * loop clip going and destroys it when the target is gone or the out clip has ended.
 */
#include "view/status/targeted_overlay.h"

#include "config/access/config.h"
#include "content/loading/load_into.h"
#include "engine/motion/clip_player.h"
#include "engine/templates/settings.h"
#include "records/config/combat.h"

namespace vorn {

REGISTER_COMPONENT(TargetedOverlay);

TargetedOverlay* TargetedOverlay::Create(SceneObject& target, Vector3 offset, int32_t tileSize,
                                         bool isTroop, Mode mode) {
  const config::MavelAsset* asset = Config::GetSharedOrBaked([&](const GameData& data) {
    const config::BattleConfig& config = data.WorldConfig();
    const auto& bySize =
        mode == Mode::Targeted
            ? (isTroop ? config.troopTargetedOverlays() : config.targetedOverlays())
            : (isTroop ? config.troopTargetableOverlays() : config.targetableOverlays());
    // Sizes count from 1, entries from 0: a size of 3 takes entry 2, and is refused if the list
    // has only two.
    return tileSize >= 1 && tileSize <= std::ssize(bySize) ? bySize[tileSize - 1] : nullptr;
  });
  auto* overlay = asset ? LoadInto<TargetedOverlay>(nullptr, asset, {}) : nullptr;
  if (!overlay) return nullptr;
  overlay->target_ = &target;
  overlay->offset_ = offset;
  overlay->Object().SetPosition(target.Position() + offset);
  return overlay;
}

void TargetedOverlay::Hide() {
  // A second call must not start the out clip again, which would put off the end.
  if (std::exchange(hiding_, true)) return;
  auto* player = Object().Get<ClipPlayer>();
  if (!player || !player->Play(outClip_)) Object().Destroy();
}

void TargetedOverlay::OnLateFrame() {
  auto* player = Object().Get<ClipPlayer>();
  const bool isIdle = player && !player->IsPlaying();
  if (!target_ || (isIdle && hiding_)) return Object().Destroy();
  // Idle but not hiding: the first clip, or a round of the loop, has run out.
  if (isIdle) player->Play(loopClip_);
  Object().SetPosition(target_->Position() + offset_);
}

void TargetedOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("loopClip", loopClip_);
  settings.Add("outClip", outClip_);
}

}  // namespace vorn
