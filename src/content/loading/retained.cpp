#include "content/loading/retained.h"

#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"

namespace vorn {

Retained::Retained(Asset* loaded) : texture_(dynamic_cast<Texture*>(loaded)) {
  ResourcePool& pool = Service<ResourceLoader>().Pool();
  if (pool.Owns(texture_)) pool_ = &pool;
}

Retained Retained::Find(std::string_view id) {
  ResourcePool& pool = Service<ResourceLoader>().Pool();
  Retained found(pool.FindRetained(id));
  if (found.pool_) pool.Retain(std::string(id), found.Get());
  return found;
}

Retained Retained::Add(std::string id, std::unique_ptr<Texture> made) {
  return Retained(&Service<ResourceLoader>().Pool().Retain(std::move(id), std::move(made)));
}

Retained Retained::Share() const {
  if (pool_) pool_->Retain({}, texture_);
  return Retained(texture_);
}

Retained& Retained::operator=(Retained&& other) noexcept {
  if (this == &other) return *this;
  if (pool_) pool_->Release(texture_);
  texture_ = std::exchange(other.texture_, nullptr);
  pool_ = std::exchange(other.pool_, nullptr);
  return *this;
}

Retained::~Retained() {
  if (pool_) pool_->Release(texture_);
}

Texture* Retained::HandOver() {
  pool_ = nullptr;
  return std::exchange(texture_, nullptr);
}

}  // namespace vorn
