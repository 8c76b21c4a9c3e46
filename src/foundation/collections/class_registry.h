// Makes objects of the class that is registered for a key, and tells the key of an object: for
// messages whose kind is a number or a name. Nobody needs it yet: records know their kinds.
#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <typeindex>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {

template <class Key, class Base>
class ClassRegistry {
 public:
  // Replaces what was registered for the key or for the class.
  template <std::derived_from<Base> Class>
  void Register(Key key) {
    makers_.insert_or_assign(key,
                             []() -> std::unique_ptr<Base> { return std::make_unique<Class>(); });
    keys_.insert_or_assign(typeid(Class), std::move(key));
  }

  // nullptr, with a warning, for a key without a class.
  std::unique_ptr<Base> Create(const Key& key) const {
    const auto found = makers_.find(key);
    if (found != makers_.end()) return found->second();
    Logger::WarnCh(LogChannels::Comms, "Failed to find class mapping for ", key);
    return nullptr;
  }

  std::optional<Key> GetKey(const Base& object) const {
    const auto found = keys_.find(typeid(object));
    return found == keys_.end() ? std::nullopt : std::optional<Key>(found->second);
  }

 private:
  std::map<Key, std::unique_ptr<Base> (*)()> makers_;
  std::map<std::type_index, Key> keys_;
};

}  // namespace vorn
