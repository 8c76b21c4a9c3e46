// The presentations that several screens share. The session keeps it, and each is made anew when a
// profile is filled: ask at each use, and whoever still holds an old one keeps it alive.
// There is none yet: the demo's screens share nothing but the model.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <typeindex>

#include "model/context/model_context.h"
#include "ui/presentations/view_factory.h"

namespace vorn {

class PersistentPresentationFactory {
 public:
  explicit PersistentPresentationFactory(ModelContext& context)
      : onFilled_(context.events.profileFilled.Subscribe([this] { Register(); })) {}

  // From the next Register on.
  template <class Presentation>
  void Add() {
    entries_[typeid(Presentation)].make = [] { return ViewFactory::Create<Presentation>(); };
  }
  void Register() {
    for (auto& [type, entry] : entries_) entry.made = entry.make();
  }

  template <class Presentation>
  std::shared_ptr<Presentation> GetPresentation() const {  // null until it is registered
    const auto found = entries_.find(typeid(Presentation));
    if (found == entries_.end()) return nullptr;
    return std::static_pointer_cast<Presentation>(found->second.made);
  }

 private:
  struct Entry {
    std::function<std::shared_ptr<BasePresentation>()> make;
    std::shared_ptr<BasePresentation> made;
  };

  std::map<std::type_index, Entry> entries_;
  Subscription onFilled_;
};

}  // namespace vorn
