// One value that the device remembers between runs, under a fixed key and with a default. What is
// missing or unreadable reads as the default. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "foundation/collections/event.h"

namespace vorn {

class AppConfig;
class Preferences;

// The preferences with their keys as they are, or with those of the selected server environment:
// what was set on one server is invisible from another. Likewise those of one player there.
class ScopedPrefs {
 public:
  explicit ScopedPrefs(Preferences& preferences, const AppConfig* environmentOf = nullptr)
      : preferences_(&preferences), environmentOf_(environmentOf) {}

  ScopedPrefs Of(const std::string& clide) const;  // of that player; of all for an empty id

  std::string GetKey(std::string_view key) const;  // "env.live.TutorialSkip"

  int32_t Get(std::string_view key, int32_t fallback) const;
  int64_t Get(std::string_view key, int64_t fallback) const;
  float Get(std::string_view key, float fallback) const;
  std::string Get(std::string_view key, std::string_view fallback) const;

  void Set(std::string_view key, int32_t value);
  void Set(std::string_view key, int64_t value);  // as decimal text
  void Set(std::string_view key, float value);
  void Set(std::string_view key, std::string_view value);

  bool HasKey(std::string_view key) const;
  void DeleteKey(std::string_view key);
  void Save();  // the whole file

 private:
  Preferences* preferences_;
  const AppConfig* environmentOf_;
  std::string player_;  // his part of the key
};

// T is a flag, an enumeration, or one of the types above.
template <class T>
class StoredSetting {
 public:
  StoredSetting(ScopedPrefs prefs, std::string_view key, T fallback = {})
      : prefs_(prefs), key_(key), fallback_(std::move(fallback)) {}

  T Get() const {
    const Stored stored = prefs_.Get(key_, static_cast<Stored>(fallback_));
    if constexpr (std::is_same_v<T, bool>) {
      return stored > 0;
    } else {
      return static_cast<T>(stored);
    }
  }

  // It reaches the disk with the next save of the preferences.
  void Set(const T& value) {
    prefs_.Set(key_, static_cast<Stored>(value));
    changed.Raise(value);
  }

  Event<const T&> changed;  // by every Set

 private:
  using Stored = std::conditional_t<std::is_enum_v<T> || std::is_same_v<T, bool>, int32_t, T>;

  ScopedPrefs prefs_;
  const std::string_view key_;
  const T fallback_;
};

}  // namespace vorn
