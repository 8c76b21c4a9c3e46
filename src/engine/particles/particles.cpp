/*
 * Moves, ages and emits particles once per late frame, and draws the living ones as one mesh of
 * quads. Positions and velocities are kept in the world, or in the object's space when they follow
 * it, so emission, gravity, placing and orientation each branch on followsObject. Play, Pause and
 * Stop only set flags and times; OnLateFrame acts on them, and Submit builds the quads anew from
 * what is alive.
 */
#include "engine/particles/particles.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/drawing/cameras/camera.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/atlas.h"

namespace vorn {
namespace {

constexpr float kLeastDuration = 0.01f;  // [s]

float RandomIn(ParticleRange range) {
  return Scene::Current().chance.Range(range.least, range.most);
}

}  // namespace

REGISTER_ELEMENT(Particles, "particles");

void ParseSetting(std::string_view text, ParticleRange& range) {
  const auto [least, most] = Parsed<Vector2>(text);
  range = {least, most};
}

void ParticleBurst::Declare(Settings& settings) {
  settings.Add("time", time);
  settings.Require("count", count);
}

void Particles::Play() {
  // Ending a pause takes precedence: if it was paused while only the last particles flew, this
  // call lets them go on, and another is needed to start again.
  if (std::exchange(paused_, false) || running_) return;
  Rewind();
  running_ = true;
}

void Particles::Pause() {
  // When nothing plays there is nothing to pause, so the next Play starts it instead of merely
  // ending a pause. A second Pause keeps the first.
  paused_ = IsPlaying() || paused_;
}

void Particles::Stop() {
  running_ = paused_ = false;
}

void Particles::Rewind() {
  time_ = owed_ = 0;
}

void Particles::OnEnabled() {
  Renderer::OnEnabled();
  if (playsAtOnce) Play();
}

void Particles::OnDisabled() {
  Renderer::OnDisabled();
  Stop();
  Clear();
}

void Particles::OnLateFrame() {
  if (!IsPlaying()) return;
  const float seconds = SceneClock().DeltaTime();
  Vector3 fall = kViewUp * (-gravity * seconds);
  if (followsObject) fall = Inverse(Object().Rotation()) * fall;
  // Exponential, so two half steps slow a particle as much as one whole step.
  const float kept = std::exp(-drag * seconds);
  for (Particle& particle : alive_) {
    // Half the fall gives the mean speed over the step. With gravity 10 and 0.1 s the fall is 1
    // unit/s, and a particle at rest sinks 0.5 * 0.1 = 0.05 units.
    particle.position += (particle.velocity + fall / 2) * seconds;
    particle.velocity = (particle.velocity + fall) * kept;
    particle.age += seconds;
  }
  std::erase_if(alive_, [](const Particle& particle) { return particle.age >= particle.life; });
  // After the move, so new particles are first shown where they appear, at age 0.
  EmitFor(seconds);
}

void Particles::EmitFor(float seconds) {
  // The lower bound lets each lap use up some time, or a looping duration of 0 would never leave
  // the loop below.
  const float lap = std::max(duration, kLeastDuration);
  // Cuts the frame at the ends of laps. Looping with duration 1, at time 0.9 and with 0.3 s to go,
  // it first covers 0.9 to 1, then 0 to 0.2, so a burst at 0 comes in the same frame.
  while (running_ && seconds > 0) {
    const bool endsLap = time_ + seconds >= lap;
    const float until = endsLap ? lap : time_ + seconds;
    for (const ParticleBurst& burst : bursts) {
      // The end is left out, so a burst on the border of two steps comes once, in the later one.
      if (burst.time >= time_ && burst.time < until) Emit(burst.count);
    }
    owed_ += rate * (until - time_);
    Emit(owed_);
    // At rate 30 and 60 frames a second 0.5 is owed per frame, so one comes every second frame.
    // Whole particles held back by the limit or by emits are dropped here, not saved up.
    owed_ -= std::floor(owed_);

    seconds = endsLap ? seconds - (lap - time_) : 0;
    time_ = endsLap && loops ? 0 : until;
    running_ = !endsLap || loops;
  }
}

void Particles::Emit(float count) {
  const Matrix4 pose = followsObject ? Matrix4() : Object().LocalToWorld();
  for (; emits && count >= 1 && std::ssize(alive_) < limit; --count) {
    const Vector3 place = RandomPlace(), heading = RandomDirection();
    // The object's pose counts only at birth for those left behind. Life is kept above 0 because
    // the age is divided by it.
    alive_.push_back({pose.TransformPoint(place), pose.TransformVector(heading * RandomIn(speed)),
                      RandomIn(size), RandomIn(turn), 0, std::max(RandomIn(life), kLeastDuration)});
  }
}

Vector3 Particles::RandomPlace() const {
  constexpr ParticleRange kAcross{-0.5f, 0.5f};
  // Draws from a cube and tries again outside the ball or disc, which keeps the spread even;
  // scaling by the room comes last. A box takes its first draw.
  for (;;) {
    const Vector3 place{RandomIn(kAcross), shape == Shape::kDisc ? 0 : RandomIn(kAcross),
                        RandomIn(kAcross)};
    if (shape == Shape::kBox || Magnitude(place) <= kAcross.most) return Scaled(place, room);
  }
}

// Evenly over the cap of a sphere.
Vector3 Particles::RandomDirection() const {
  // Equal heights on a sphere cut off equal areas, so an even draw of the cosine is even over the
  // cap. Spread 0 gives 1, straight ahead; 90 gives 0 to 1, a half sphere.
  const float ahead = RandomIn({std::cos(spread / kDegreesInRadian), 1});
  const Vector3 tilted{std::sqrt(std::max(1 - ahead * ahead, 0.0f)), 0, ahead};
  return LookRotation(direction) * (AngleAxis(RandomIn({0, 360}), kViewForward) * tilted);
}

// Calls visit(particle, middle, width), in the world.
template <class Visit>
void Particles::ForEachSpot(Visit visit) const {
  const Matrix4& pose = Object().LocalToWorld();
  // Measured along the right axis alone, so this one decides the width when the object is scaled
  // unevenly.
  const float scale = Magnitude(pose.TransformVector(kViewRight));
  for (const Particle& particle : alive_) {
    const float share = particle.age / particle.life;
    visit(particle, followsObject ? pose.TransformPoint(particle.position) : particle.position,
          std::max(particle.size * growth.At(share), 0.0f) * scale);
  }
}

BoundingBox Particles::Bounds() {
  BoundingBox bounds;
  ForEachSpot([&](const Particle&, Vector3 middle, float width) {
    width *= std::max(stretch, 1.0f);
    bounds.Include(BoundingBox::Around(middle, {width, width, width}));
  });
  return bounds;
}

// Where its top points, at right angles to `normal`.
Vector3 Particles::UpOf(const Particle& particle, Vector3 normal, Vector3 upright) const {
  if (facing == Facing::kMotion) {
    const Vector3 way = followsObject ? Object().Rotation() * particle.velocity : particle.velocity;
    // Only the part of the motion within the quad's plane can turn it. Flying straight along the
    // normal leaves nothing to normalize, so upright stands in.
    const Vector3 seen = way - normal * Dot(way, normal);
    return NearlyEqual(seen, Vector3()) ? upright : Normalized(seen);
  }
  const float degrees = particle.turn + spin * particle.age;
  return degrees == 0 ? upright : AngleAxis(degrees, normal) * upright;
}

// Gives its place on the texture.
Rect Particles::TakeSprite() {
  const AtlasSprite* sprite = atlas_ ? atlas_->Find(sprite_) : nullptr;
  if (!sprite) return {0, 0, 1, 1};
  properties_.Set(kMainTexture, atlas_->texture.Get());
  return atlas_->UvOf(sprite->rect);
}

void Particles::Submit(DrawList& list) {
  if (alive_.empty()) return;
  const Quaternion viewer = list.Viewer().Object().Rotation();
  const bool lie = facing == Facing::kUp;
  // The normal points away from the viewer; for lying particles it points down, as if seen from
  // above. Cross(top, normal) then gives the right-hand side in both cases.
  const Vector3 normal = lie ? -kViewUp : viewer * kViewForward;
  const Vector3 upright = lie ? kViewForward : viewer * kViewUp;
  const Rect region = TakeSprite();
  mesh_.Clear();
  ForEachSpot([&](const Particle& particle, Vector3 middle, float width) {
    const Vector3 top = UpOf(particle, normal, upright);
    const Vector3 right = Cross(top, normal), up = top * stretch;
    // Takes the count before the corners are added, which is the index of the first of them.
    mesh_.AddQuad(static_cast<uint32_t>(mesh_.positions.size()));
    for (const Vector2 uv : kQuadCorners) {
      mesh_.positions.push_back(middle + (right * (uv.x - 0.5f) + up * (uv.y - 0.5f)) * width);
      mesh_.uvs[0].push_back({region.x + uv.x * region.width, region.y + uv.y * region.height});
    }
    // Resizing fills only the new entries, so earlier particles keep their colors.
    mesh_.colors.resize(mesh_.positions.size(), color.At(particle.age / particle.life));
  });
  mesh_.Changed();
  Draw draw = DrawOf(mesh_);
  // The corners are already in the world, and the object's pose would move them twice.
  draw.pose = {};
  draw.properties = &properties_;
  draw.joins = true;
  list.Add(draw);
}

void Particles::Declare(Settings& settings) {
  Renderer::Declare(settings);
  settings.Add("playsAtOnce", playsAtOnce);
  settings.Add("emits", emits);
  settings.Add("duration", duration);
  settings.Add("loops", loops);
  settings.Add("rate", rate);
  settings.Add("burst", bursts);
  settings.Add("limit", limit);
  settings.Add("shape", shape);
  settings.Add("room", room);
  settings.Add("direction", direction);
  settings.Add("spread", spread);
  settings.Add("speed", speed);
  settings.Add("life", life);
  settings.Add("gravity", gravity);
  settings.Add("drag", drag);
  settings.Add("followsObject", followsObject);
  settings.Add("size", size);
  settings.Add("growth", growth);
  settings.Add("color", color);
  settings.Add("facing", facing);
  settings.Add("stretch", stretch);
  settings.Add("turn", turn);
  settings.Add("spin", spin);
  settings.Add("atlas", atlas_);
  settings.Add("sprite", sprite_);
  settings.Action("Play", this, &Particles::Play);
  settings.Action("Stop", this, &Particles::Stop);
}

void Particles::OnRead(Reading& reading) {
  Renderer::OnRead(reading);
  constexpr int32_t kMaxLimit = 10'000;
  if (limit > kMaxLimit) throw Mistake(fmt::format("the limit is above {}", kMaxLimit));
  if (duration < kLeastDuration) {
    throw Mistake(fmt::format("the duration is below {}", kLeastDuration));
  }
  if (!sprite_.empty() && !(atlas_ && atlas_->Find(sprite_))) {
    throw Mistake("its atlas has no sprite \"" + sprite_ + '"');
  }
  for (const ParticleBurst& burst : bursts) {
    // EmitFor leaves out the end of the lap, so a burst right at the duration would never come.
    if (burst.time < 0 || burst.time >= duration) throw Mistake("a burst is outside the duration");
  }
}

}  // namespace vorn
