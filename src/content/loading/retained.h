// A texture and, if it is the pool's, one reference to it, which is released when this ends.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "content/loading/resource_pool.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

class Retained {
 public:
  Retained() = default;
  // Takes over the result of a load. It is empty if that is no texture.
  explicit Retained(Asset* loaded);
  // With a new reference: to what the pool has under that id, if anything, and to a new texture.
  static Retained Find(std::string_view id);
  static Retained Add(std::string id, std::unique_ptr<Texture> made);

  Retained(Retained&& other) noexcept { *this = std::move(other); }
  Retained& operator=(Retained&& other) noexcept;
  ~Retained();

  Retained Share() const;  // with a new reference

  Texture* Get() const { return texture_; }
  explicit operator bool() const { return Get() != nullptr; }
  Texture* HandOver();  // the reference is the caller's to release

 private:
  Handle<Texture> texture_;
  Handle<ResourcePool> pool_;  // none for a texture that belongs to its source
};

}  // namespace vorn
