// What the device remembers between runs under a key: whole numbers, fractions and texts, in one
// file. Changes reach the disk with Save. Main thread only.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "system/files/folder.h"

namespace vorn {

class Preferences {
 public:
  // "Preferences.json" in `folder`. A damaged one is logged, set aside, and counts as empty. One
  // that the system doesn't let us read throws std::system_error: a newcomer would take its place.
  explicit Preferences(Folder folder);
  // A file of its own for what the player can't do without: once saved, it outlasts a power cut.
  // A key that isn't set there has the value that it has in `former`, which must outlive this.
  Preferences(Folder folder, std::string file, const Preferences& former);

  // The fallback is given for a missing key and for a value of another type.
  int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
  float GetFloat(std::string_view key, float fallback = 0) const;
  std::string GetString(std::string_view key, std::string_view fallback = {}) const;

  void SetInt(std::string_view key, int32_t value);
  void SetFloat(std::string_view key, float value);
  void SetString(std::string_view key, std::string_view value);

  bool HasKey(std::string_view key) const;
  void DeleteKey(std::string_view key);
  void Clear();  // all of them, also in the file

  // Writes the file if anything has changed. A failure is logged; the values stay.
  void Save();

  bool wasSetAside = false;  // a damaged file, as this was made

 private:
  using Value = std::variant<int32_t, float, std::string>;

  void Load();
  template <class T>
  const T* Find(std::string_view key) const;
  void Set(std::string_view key, Value value);

  Folder folder_;
  std::string file_;
  bool durable_ = false;
  const Preferences* former_ = nullptr;
  std::map<std::string, Value, std::less<>> values_;
  bool changed_ = false;
};

}  // namespace vorn
