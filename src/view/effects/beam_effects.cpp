/*
 * Draws beams with a line renderer in two ways. TavrinBeamEffect is told where its ends are and
 * puts a marker and a line point there. VFXBeamEffect finds its own length by a ray along its
 * forward axis in each frame, then fits the texture, the frame animation and the line's points to
 * it.
 */
#include "view/effects/beam_effects.h"

#include <algorithm>

#include "engine/colliders/box_collider.h"
#include "engine/colliders/loose_body.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

// ---- TavrinBeamEffect ----

REGISTER_COMPONENT(TavrinBeamEffect);

// The index must be 0 or 1. On a line without points, resize puts both at this position, so the
// beam has no length until the other end is set; an existing other end is kept.
void TavrinBeamEffect::SetEnd(size_t end, SceneObject* marker, Vector3 position) {
  if (marker) marker->SetPosition(position);
  if (auto* line = Object().Get<LineRenderer>()) {
    line->inWorld = true;
    line->points.resize(2, position);
    line->points[end] = position;
  }
}

void TavrinBeamEffect::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("beamMuzzle", beamMuzzle_);
  settings.Add("beamImpact", beamImpact_);
}

// ---- VFXBeamEffect ----

REGISTER_COMPONENT(VFXBeamEffect);

void VFXBeamEffect::OnCreated() {
  line_ = &Object().GetOrAdd<LineRenderer>();
  if (!beamFrames_.empty()) ShowFrame(0);
}

void VFXBeamEffect::OnFrame() {
  // This comes first because the texture and the points below use the length that it measures.
  Raycast();
  RepeatTexture();
  Animate();
  if (points_ <= 0) {
    // A straight line is laid anew in each frame. One with noise keeps its points until the next
    // oscillation, so a new length shows only then.
    line_->points = {{}, kViewForward * beamLength_};
  } else if (spawned_ && (sinceOscillation_ += SceneClock().DeltaTime()) >= oscillateTime_) {
    sinceOscillation_ = 0;
    Oscillate();
  }
}

void VFXBeamEffect::Raycast() {
  constexpr float kPush = 0.1f;         // [units/s]
  constexpr float kImpactShort = 0.5f;  // [units]
  const Vector3 start = Object().Position(), forward = Object().Forward();
  const std::optional<RayHit> hit = CastRay({start, forward}, layerMask_, maxBeamLength_);
  beamLength_ = hit ? hit->distance : maxBeamLength_;
  if (auto* body = hit ? hit->collider->Object().GetInParents<LooseBody>() : nullptr) {
    body->Push(forward * kPush);
  }
  if (!rayImpact_) return;
  // On a hit the impact sits half a unit before the surface: 8 units away puts it at 7.5. Without
  // a hit it goes to the full length.
  rayImpact_->SetPosition(start + forward * (beamLength_ - (hit ? kImpactShort : 0)));
}

void VFXBeamEffect::RepeatTexture() {
  if (beamScale_ <= 0) return;
  if (Material* material = line_->OwnMaterial()) {
    // A length of 20 with a scale of 3 gives 20 * 3 / 10, so the texture repeats 6 times.
    material->SetTextureScale(kMainTexture, {beamLength_ * beamScale_ / 10, 1});
  }
}

void VFXBeamEffect::Animate() {
  const size_t count = beamFrames_.size();
  // The timer is last in the test, so it runs only after the spawn and with at least two frames to
  // change between.
  if (!spawned_ || count < 2 || (sinceFrame_ += SceneClock().DeltaTime()) < frameStep_) return;
  sinceFrame_ = 0;
  ShowFrame(randomizeFrames_ ? Scene::Current().chance.Range(0, static_cast<int32_t>(count))
                             : (frame_ + 1) % count);
}

void VFXBeamEffect::ShowFrame(size_t index) {
  frame_ = index;
  if (Material* material = line_->OwnMaterial()) {
    material->Set(kMainTexture, beamFrames_[index].Get());
  }
}

void VFXBeamEffect::Oscillate() {
  const auto noise = [this] { return Scene::Current().chance.Range(-amplitude_, amplitude_); };
  // points_ counts for each 10 units: a length of 30 with 4 gives 12 points, so the last index is
  // 11. A short beam still gets its two ends.
  const int32_t last = std::max(static_cast<int32_t>(beamLength_ / 10 * points_), 2) - 1;
  line_->points.assign(1, Vector3());
  for (int32_t i = 1; i < last; ++i) {
    // Only the points between the ends get noise, so the beam starts and ends on its axis.
    line_->points.push_back({noise(), noise(), beamLength_ * i / last});
  }
  line_->points.push_back(kViewForward * beamLength_);
}

void VFXBeamEffect::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("layerMask", layerMask_);
  settings.Add("maxBeamLength", maxBeamLength_);
  settings.Add("rayImpact", rayImpact_);
  settings.Add("points", points_);
  settings.Add("amplitude", amplitude_);
  settings.Add("oscillateTime", oscillateTime_);
  settings.Add("beamFrames", beamFrames_);
  settings.Add("frameStep", frameStep_);
  settings.Add("randomizeFrames", randomizeFrames_);
  settings.Add("beamScale", beamScale_);
  settings.Action("OnSpawned", this, &VFXBeamEffect::OnSpawned);
}

}  // namespace vorn
