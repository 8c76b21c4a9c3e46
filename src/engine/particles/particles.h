// Many short-lived spots that face the camera: sparks, smoke, dust. Left out, their material is
// "materials/particle". They start anew whenever their object is activated.
//
//   <particles life="0.4 0.7" speed="2 5" spread="60" gravity="9" size="0.3" growth="0 1, 1 0"
//              color="0: white, 0.3: gold, 1: bad 0%">
//     <burst count="20"/>
//   </particles>
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/gradient.h"
#include "engine/drawing/renderers/renderer.h"
#include "foundation/math/curve.h"

namespace vorn {

class Atlas;

// Each particle draws its own from "least most"; one number is the same for all.
struct ParticleRange {
  float least = 0;
  float most = least;
};
void ParseSetting(std::string_view text, ParticleRange& range);

struct ParticleBurst {
  void Declare(Settings& settings);

  float time = 0;  // [s] within the duration
  int32_t count = 0;
};

class Particles : public Renderer {
 public:
  // Where they appear: within this much room round the object. A disc lies on the ground.
  enum class Shape { kSphere, kDisc, kBox };
  friend constexpr std::string_view NamesOf(Shape) { return "sphere disc box"; }
  // They stand before the camera, lie level, or point their top where they go.
  enum class Facing { kCamera, kUp, kMotion };
  friend constexpr std::string_view NamesOf(Facing) { return "camera up motion"; }

  // ---- When they come ----
  bool playsAtOnce = true;
  bool emits = true;   // switched off it plays on, and those that live fly on
  float duration = 1;  // [s]
  bool loops = false;
  float rate = 0;  // [1/s]
  std::vector<ParticleBurst> bursts;
  int32_t limit = 500;  // alive at once

  // ---- How they fly ----
  Shape shape = Shape::kSphere;
  Vector3 room;                 // [units] across
  Vector3 direction = kViewUp;  // in the object's space
  float spread = 0;             // [degrees] away from it at most; 180 is every way
  ParticleRange speed{1};       // [units/s]
  ParticleRange life{1};        // [s]
  float gravity = 0;            // [units/s²] down in the world
  float drag = 0;               // [1/s]
  bool followsObject = false;   // otherwise they are left behind when it moves

  // ---- How they look, over a life from 0 to 1. The object's scale counts ----
  ParticleRange size{0.2f};           // [units]
  Curve growth = Curve::Constant(1);  // times the size
  Gradient color;
  Facing facing = Facing::kCamera;
  float stretch = 1;   // their height, as a share of the size
  ParticleRange turn;  // [degrees] within their plane
  float spin = 0;      // [degrees/s]

  void Play();   // after a pause it goes on; if it had stopped emitting it starts again
  void Pause();  // all stand still
  void Stop();   // no more come, and those that live fly on
  void Clear() { alive_.clear(); }
  void Rewind();  // its time is 0 again

  bool IsPlaying() const { return !paused_ && (running_ || !alive_.empty()); }
  size_t LiveCount() const { return alive_.size(); }

  BoundingBox Bounds() override;
  void Submit(DrawList& list) override;
  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  struct Particle {
    Vector3 position, velocity;  // in the world, unless they follow the object
    float size, turn;
    float age, life;  // [s]
  };

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  std::string_view DefaultMaterial() const override { return "materials/particle"; }

  void EmitFor(float seconds);
  void Emit(float count);
  Vector3 RandomPlace() const;
  Vector3 RandomDirection() const;
  template <class Visit>
  void ForEachSpot(Visit visit) const;
  Vector3 UpOf(const Particle& particle, Vector3 normal, Vector3 upright) const;
  Rect TakeSprite();

  // Their picture, for a material that shows one.
  Handle<const Atlas> atlas_;
  std::string sprite_;
  Properties properties_;

  std::vector<Particle> alive_;
  bool running_ = false;
  bool paused_ = false;
  float time_ = 0;  // [s] within the duration
  float owed_ = 0;  // the share of a particle that the rate has left over
  Mesh mesh_;
};

}  // namespace vorn
