// The components that are called in one phase of a frame. They may join and leave during the calls.
#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class PhaseList {
 public:
  PhaseList(Component::Phase phase, void (Component::*callback)())
      : phase_(phase), callback_(callback) {}

  void Join(Component& component);
  void Leave(Component& component);

  // Calls those that were created before this frame. Whoever joins meanwhile waits for the next
  // run.
  void Run(int64_t createdBeforeFrame);

 private:
  void CloseGaps();

  Component::Phase phase_;
  void (Component::*callback_)();
  std::vector<Component*> members_;  // null where one has left
  bool hasGaps_ = false;
};

}  // namespace vorn
