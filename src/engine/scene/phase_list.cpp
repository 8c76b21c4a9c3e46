/*
 * Calls a phase's components in the order of joining while the list may change under it: whoever
 * leaves becomes a null that the next run closes up, and whoever joins lands behind the counted
 * end.
 */
#include "engine/scene/phase_list.h"

#include <utility>

namespace vorn {

void PhaseList::Join(Component& component) {
  if (component.unused_[phase_]) return;
  component.places_[phase_] = static_cast<int32_t>(members_.size());
  members_.push_back(&component);
}

void PhaseList::Leave(Component& component) {
  const int32_t place = std::exchange(component.places_[phase_], Component::kNoPlace);
  if (place == Component::kNoPlace) return;
  members_[place] = nullptr;
  hasGaps_ = true;
}

void PhaseList::Run(int64_t createdBeforeFrame) {
  CloseGaps();
  for (size_t i = 0, count = members_.size(); i < count; ++i) {
    Component* component = members_[i];
    // A component created in frame 7 is passed over by Run(7) and called by Run(8).
    if (!component || component->createdInFrame_ >= createdBeforeFrame) continue;
    component->Call(callback_);
    if (component->unused_[phase_]) Leave(*component);
  }
}

void PhaseList::CloseGaps() {
  if (!std::exchange(hasGaps_, false)) return;
  std::erase(members_, nullptr);
  int32_t place = 0;
  for (Component* component : members_) component->places_[phase_] = place++;
}

}  // namespace vorn
