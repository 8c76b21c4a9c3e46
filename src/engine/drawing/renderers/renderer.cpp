/*
 * Keeps what renderers have in common: material slots, bounds in the world, the settings and the
 * draw that a subclass starts from. A slot points to a shared material until OwnMaterial() copies
 * it, and setting a shared one again leaves that copy unused. Enabling and disabling a renderer
 * make it join and leave the roll of renderers.
 */
#include "engine/drawing/renderers/renderer.h"

#include "engine/scene/roll.h"
#include "engine/templates/settings.h"

namespace vorn {

template <>
struct SettingTraits<MaterialSlot> {
  using OfHandle = SettingTraits<Handle<Material>>;

  static void Parse(MaterialSlot& slot, std::string_view name, Reading& reading) {
    OfHandle::Parse(slot.used, name, reading);
  }
  static void Read(MaterialSlot& slot, const Element& element, Reading& reading) {
    OfHandle::Read(slot.used, element, reading);
  }
  static void Copy(MaterialSlot& to, const MaterialSlot& from, const Twins&) { to = from; }
};

MaterialSlot& MaterialSlot::operator=(const MaterialSlot& other) {
  if (this == &other) return *this;
  // A copy in use is copied again, so that the two slots don't share it. One that is no longer
  // used is left behind, and the slot shares what the other uses.
  own = other.own && other.used == other.own.get() ? other.own->Copy() : nullptr;
  used = own ? Handle(own.get()) : other.used;
  return *this;
}

Material* Renderer::SharedMaterial(size_t slot) const {
  return slot < slots_.size() ? slots_[slot].used.Get() : nullptr;
}

void Renderer::SetSharedMaterial(Material* material, size_t slot) {
  if (slot >= slots_.size()) slots_.resize(slot + 1);
  slots_[slot].used = material;
}

Material* Renderer::OwnMaterial(size_t slot) {
  if (!SharedMaterial(slot)) return nullptr;
  auto& [used, own] = slots_[slot];
  // They differ if there is no copy yet or another material was set since; the old copy ends here.
  if (used != own.get()) {
    own = used->Copy();
    used = own.get();
  }
  return own.get();
}

BoundingBox Renderer::Bounds() {
  const BoundingBox local = LocalBounds();
  const uint32_t version = Object().PoseVersion();
  // Both are compared, as the box can change without the pose, and the pose without the box.
  if (version != boundsMadeAt_ || local != boundsMadeOf_) {
    bounds_ = local.Transformed(Object().LocalToWorld());
    boundsMadeOf_ = local;
    boundsMadeAt_ = version;
  }
  return bounds_;
}

Draw Renderer::DrawOf(const Mesh& mesh) const {
  return {.mesh = &mesh,
          .material = SharedMaterial(),
          .pose = Object().LocalToWorld(),
          .tint = tint,
          .queue = queue,
          .order = order,
          .clip = clip};
}

void Renderer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("material", slots_);
  settings.Add("tint", tint);
  settings.Add("queue", queue);
  settings.Add("order", order);
  settings.Add("castsShadows", castsShadows);
}

void Renderer::OnRead(Reading& /*reading*/) {
  TakeDefaultMaterial();
}

void Renderer::OnCreated() {
  TakeDefaultMaterial();
}

void Renderer::TakeDefaultMaterial() {
  // Runs on reading and on creation; a slot that is there, even an empty one, keeps the default
  // out.
  if (!slots_.empty() || DefaultMaterial().empty()) return;
  SetSharedMaterial(dynamic_cast<Material*>(Service<Assets>().Find(DefaultMaterial())));
}

void Renderer::OnEnabled() {
  Service<Roll<Renderer>>().Join(*this);
}

void Renderer::OnDisabled() {
  Service<Roll<Renderer>>().Leave(*this);
}

BoundingBox BoundsOfSubtree(const SceneObject& root) {
  BoundingBox bounds;
  for (Renderer* renderer : root.GetAllInChildren<Renderer>()) {
    if (renderer->IsEnabled()) bounds.Include(renderer->Bounds());
  }
  return bounds;
}

}  // namespace vorn
