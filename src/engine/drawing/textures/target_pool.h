// The scene's service that lends targets, so that whoever needs one for a moment makes no new one.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/drawing/textures/texture.h"
#include "foundation/collections/event.h"

namespace vorn {

class TargetPool {
 public:
  TargetPool();

  // It goes back when the last pointer is dropped, and may hold anything when it comes.
  std::shared_ptr<Texture> Borrow(const TargetFormat& format);
  size_t Count() const { return kept_.size(); }  // lent or waiting

 private:
  struct Kept {
    TargetFormat format;
    std::shared_ptr<Texture> target;
    int idleFrames = 0;
  };

  void DropIdle();

  std::vector<Kept> kept_;
  Subscription onFrame_;
};

}  // namespace vorn
