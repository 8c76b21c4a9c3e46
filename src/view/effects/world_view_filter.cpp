/*
 * Limits how often each kind of effect or sound is let through, by a score per kind. A kind passes
 * while its score is below the cap, and Tick lowers each score by one, down to zero. With a cap of
 * 5, a trigger of 10 blocks its kind until the sixth tick brings it to 4.
 */
#include "view/effects/world_view_filter.h"

#include "config/access/config.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "records/config/combat.h"

namespace vorn {
namespace {

int32_t ConfiguredFilterCap() {
  constexpr int32_t kDefault = 5;
  const config::BattleConfig& config = Config::WorldConfig();
  const int32_t cap = Service<VornDevice>().isLowPerformance ? config.lowLodViewFilterMaxScore
                                                             : config.highLodViewFilterMaxScore;
  // Zero counts as not configured; taken literally, it would let nothing through.
  return cap == 0 ? kDefault : cap;
}

}  // namespace

bool WorldViewFilter::CanTrigger(WorldVFXType type) {
  if (!cap_) cap_ = ConfiguredFilterCap();
  return scores_[static_cast<size_t>(type)] < *cap_;
}

void WorldViewFilter::Triggered(WorldVFXType type, int32_t score) {
  scores_[static_cast<size_t>(type)] += score;
}

bool WorldViewFilter::TryTrigger(WorldVFXType type, int32_t score) {
  if (!CanTrigger(type)) return false;
  Triggered(type, score);
  return true;
}

void WorldViewFilter::Tick() {
  for (int32_t& score : scores_) {
    if (score > 0) --score;
  }
}

}  // namespace vorn
