/*
 * Gathers what a camera draws, sorts it and sends it in as few calls as it can. Reset starts a
 * round, Add files a copy of each draw with a small place to sort by, and Send sorts the places
 * and turns each run of alike neighbours into one call. The draws keep pointers to meshes,
 * materials and properties, so these must last until Send is done.
 */
#include "engine/drawing/renderers/draw_list.h"

#include <algorithm>
#include <bit>

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object.h"

namespace vorn {
namespace {

// Grows as the distance shrinks: the bits of a float, put in order.
uint32_t NearnessAt(float distance) {
  // The bits of positive floats rise with the value, so they are inverted: 2 gives 0x3fffffff and
  // 1 gives 0x407fffff, and the farther comes first. Behind the eye the sign bit puts them after
  // all others.
  const auto bits = std::bit_cast<uint32_t>(distance);
  return bits >> 31 ? bits : ~bits & 0x7fffffff;
}

// The same for those that can be one call, and in every run of the program.
uint32_t GroupOf(const Draw& draw) {
  // Material 2, mesh 5, part 1, mirrored: 524288 + 40 + 2 + 1. Large numbers run into each other's
  // bits, but DrawAlike compares the real things, so a clash can only cost extra calls.
  return (draw.material->serial << 18) + (draw.mesh->serial << 3) + (draw.part << 1) +
         IsMirroring(draw.pose);
}

bool DrawAlike(const Draw& a, const Draw& b) {
  // Joined draws may differ in mesh but not in pose or tint, as they become one instance. For the
  // others it is the other way round.
  const bool meshesFit =
      a.joins ? b.joins && a.pose == b.pose && a.tint == b.tint : !b.joins && a.mesh == b.mesh;
  return meshesFit && a.part == b.part && a.material == b.material && a.clip == b.clip &&
         IsMirroring(a.pose) == IsMirroring(b.pose) &&
         (a.properties == b.properties ||
          (a.properties && b.properties && *a.properties == *b.properties));
}

}  // namespace

void DrawList::Reset(const Camera& viewer, const Material* standIn) {
  viewer_ = &viewer;
  standIn_ = standIn;
  eye_ = Plane::Through(viewer.Object().Position(), viewer.Object().Forward());
  draws_.clear();
  places_.clear();
}

void DrawList::Add(const Draw& draw) {
  if (!draw.mesh || !draw.material || !draw.material->shader) return;
  // The count is checked first, because Part throws for a part that isn't there.
  if (draw.part >= draw.mesh->PartCount() || draw.mesh->Part(draw.part).empty()) return;
  const int32_t queue = draw.queue ? *draw.queue : draw.material->Queue();
  const bool isOpaque = queue <= kLastOpaqueQueue;
  if (standIn_ && !isOpaque) return;

  const auto index = static_cast<uint32_t>(draws_.size());
  Draw& added = draws_.emplace_back(draw);
  if (standIn_) {
    // What set the draws apart goes too, so that more of them fit into one call. This must precede
    // GroupOf, which reads the material.
    added.material = standIn_;
    added.properties = nullptr;
    added.clip.reset();
  }
  const auto distance = [&] {
    return eye_.DistanceTo(draw.pose.TransformPoint(draw.mesh->bounds.Center()));
  };
  places_.push_back({queue, draw.order, isOpaque ? GroupOf(added) : NearnessAt(distance()), index});
}

const Mesh& DrawList::Join(std::span<const Place> run, size_t slot) {
  Mesh& mesh = slot < joined_.size() ? joined_[slot] : joined_.emplace_back();
  mesh.Clear();
  for (const Place& place : run) mesh.Append(*draws_[place.index].mesh);
  mesh.Changed();
  return mesh;
}

void DrawList::Send(Gpu& gpu, const Properties& ofPass, const Properties& globals) {
  std::sort(places_.begin(), places_.end());
  size_t joins = 0;
  for (auto next = places_.begin(); next != places_.end();) {
    const auto start = next;
    const Draw& first = draws_[next->index];
    instances_.clear();
    do {
      instances_.push_back({draws_[next->index].pose, draws_[next->index].tint});
    } while (++next != places_.end() && DrawAlike(first, draws_[next->index]));
    const bool joined = first.joins && instances_.size() > 1;
    // Their poses and tints are equal and the joined mesh holds them all, so more instances would
    // draw everything again.
    if (joined) instances_.resize(1);
    gpu.Draw({.mesh = joined ? &Join({start, next}, joins++) : first.mesh,
              .part = first.part,
              .shader = first.material->shader,
              .properties = {first.properties, first.material, &ofPass, &globals},
              .instances = instances_,
              .mirrored = IsMirroring(first.pose),
              .clip = first.clip});
  }
}

}  // namespace vorn
