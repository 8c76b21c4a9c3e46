#include "view/effects/beam_effects.h"

#include <algorithm>
#include <cmath>

#include "engine/colliders/box_collider.h"
#include "engine/colliders/loose_body.h"
#include "engine/drawing/textures/texture.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

// Within one repeat, where a float stays exact however long the game has run.
float ScrolledBy(float speed) {
  return static_cast<float>(std::fmod(SceneClock().Time() * speed, 1));
}

}  // namespace

// ---- TavrinBeamEffect ----

REGISTER_COMPONENT(TavrinBeamEffect);

void TavrinBeamEffect::SetEnd(size_t end, SceneObject* marker, Vector3 position) {
  if (marker) marker->SetPosition(position);
  if (auto* line = Object().Get<LineRenderer>()) {
    line->inWorld = true;
    line->points.resize(2, position);
    line->points[end] = position;
  }
}

void TavrinBeamEffect::OnFrame() {
  auto* line = uvSpeed_ == Vector2() ? nullptr : Object().Get<LineRenderer>();
  if (Material* material = line ? line->OwnMaterial() : nullptr) {
    material->SetTextureOffset(kMainTexture, {ScrolledBy(uvSpeed_.x), ScrolledBy(uvSpeed_.y)});
  }
}

void TavrinBeamEffect::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("uvSpeed", uvSpeed_);
  settings.Add("beamMuzzle", beamMuzzle_);
  settings.Add("beamImpact", beamImpact_);
}

// ---- VFXBeamEffect ----

REGISTER_COMPONENT(VFXBeamEffect);

bool VFXBeamEffect::Timer::IsDue(float rate) {
  elapsed += SceneClock().DeltaTime();
  if (elapsed < rate) return false;
  elapsed = 0;
  return true;
}

void VFXBeamEffect::OnCreated() {
  line_ = &Object().GetOrAdd<LineRenderer>();
  initialBeamOffset_ = Scene::Current().chance.GetFloat();
  if (uvTime_ == 0) ShowFrame(0);
}

void VFXBeamEffect::OnSpawned() {
  spawned_ = true;
  frameTimer_ = oscillateTimer_ = {};
  if (beamFrames_.size() > 1) ShowFrame(0);
}

void VFXBeamEffect::OnFrame() {
  Raycast();
  if (points_ <= 0) line_->points = {{}, kViewForward * beamLength_};
  if (Material* material = beamScale_ != 0 ? line_->OwnMaterial() : nullptr) {
    material->SetTextureScale(kMainTexture, {beamLength_ * beamScale_ / 10, 1});
    if (uvTime_ != 0) {
      material->SetTextureOffset(kMainTexture, {ScrolledBy(uvTime_) + initialBeamOffset_, 0});
    }
  }
  if (!spawned_) return;

  if (const auto frames = static_cast<int32_t>(beamFrames_.size());
      frames > 1 && frameTimer_.IsDue(frameStep_)) {
    ShowFrame(randomizeFrames_ ? Scene::Current().chance.Range(0, frames) : (frame_ + 1) % frames);
  }
  if (points_ > 0 && oscillateTimer_.IsDue(oscillateTime_)) Oscillate();
}

void VFXBeamEffect::Raycast() {
  constexpr float kPush = 0.1f;                              // [units/s]
  constexpr float kMuzzleAhead = 0.1f, kImpactShort = 0.5f;  // [units]
  const Vector3 start = Object().Position(), forward = Object().Forward();
  const std::optional<RayHit> hit = CastRay({start, forward}, layerMask_, maxBeamLength_);
  beamLength_ = hit ? hit->distance : maxBeamLength_;
  if (auto* body = hit ? hit->collider->Object().GetInParents<LooseBody>() : nullptr) {
    body->Push(forward * kPush);
  }
  if (rayMuzzle_) rayMuzzle_->SetPosition(start + forward * kMuzzleAhead);
  if (rayImpact_)
    rayImpact_->SetPosition(start + forward * (beamLength_ - (hit ? kImpactShort : 0)));
}

void VFXBeamEffect::ShowFrame(size_t frame) {
  frame_ = frame;
  if (Material* material = beamFrames_.empty() ? nullptr : line_->OwnMaterial()) {
    material->Set(kMainTexture, beamFrames_[frame].Get());
  }
}

void VFXBeamEffect::Oscillate() {
  const auto noise = [this] { return Scene::Current().chance.Range(-amplitude_, amplitude_); };
  const int32_t last = std::max(static_cast<int32_t>(beamLength_ / 10 * points_), 2) - 1;
  line_->points.assign(1, Vector3());
  for (int32_t i = 1; i < last; ++i) {
    line_->points.push_back({noise(), noise(), beamLength_ * i / last});
  }
  line_->points.push_back(kViewForward * beamLength_);
}

void VFXBeamEffect::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("layerMask", layerMask_);
  settings.Add("maxBeamLength", maxBeamLength_);
  settings.Add("rayMuzzle", rayMuzzle_);
  settings.Add("rayImpact", rayImpact_);
  settings.Add("beamFrames", beamFrames_);
  settings.Add("frameStep", frameStep_);
  settings.Add("randomizeFrames", randomizeFrames_);
  settings.Add("beamScale", beamScale_);
  settings.Add("uvTime", uvTime_);
  settings.Add("points", points_);
  settings.Add("amplitude", amplitude_);
  settings.Add("oscillateTime", oscillateTime_);
  settings.Action("OnSpawned", this, &VFXBeamEffect::OnSpawned);
  settings.Action("OnDespawned", this, &VFXBeamEffect::OnDespawned);
}

}  // namespace vorn
