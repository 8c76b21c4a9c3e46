// The scene's service that lists the components of one class which are active and enabled, in the
// order in which they became so. They join and leave by themselves, also while it is gone through.
#pragma once

#include <cstddef>
#include <unordered_map>
#include <vector>

namespace vorn {

template <class T>
class Roll {
 public:
  void Join(T& member) {
    if (visits_ == 0 && members_.size() > 2 * places_.size()) CloseGaps();
    if (places_.emplace(&member, members_.size()).second) members_.push_back(&member);
  }
  void Leave(T& member) {
    if (const auto place = places_.extract(&member)) members_[place.mapped()] = nullptr;
  }

  template <class Visit>
  void ForEach(Visit visit) {
    struct Visiting {
      ~Visiting() { --visits; }
      int& visits;
    } visiting{++visits_};
    for (size_t i = 0; i < members_.size(); ++i) {
      if (members_[i]) visit(*members_[i]);
    }
  }

 private:
  void CloseGaps() {
    std::erase(members_, nullptr);
    for (size_t i = 0; i < members_.size(); ++i) places_[members_[i]] = i;
  }

  std::vector<T*> members_;  // null where one has left
  std::unordered_map<const T*, size_t> places_;
  int visits_ = 0;
};

}  // namespace vorn
