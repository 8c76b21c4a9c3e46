/*
 * Keeps typed values in a map and stores them as one JSON object. The constructors load the file
 * once; after that the getters answer from memory, asking the former store for keys that are
 * missing here, and the setters change only the map and mark it as changed. Save writes the whole
 * object if that mark is set. Clear doesn't wait for Save: it deletes the file at once.
 */
#include "system/files/preferences.h"

#include <nlohmann/json.hpp>

#include "foundation/logging/logger.h"

namespace vorn {

Preferences::Preferences(Folder folder) : folder_(std::move(folder)), file_("Preferences.json") {
  Load();
}

Preferences::Preferences(Folder folder, std::string file, const Preferences& former)
    : folder_(std::move(folder)), file_(std::move(file)), durable_(true), former_(&former) {
  Load();
}

void Preferences::Load() {
  // Outside the try, so that a refused read reaches the caller and isn't treated as damage.
  const auto bytes = folder_.Read(file_);
  if (!bytes) return;
  try {
    // Valid JSON that isn't an object throws here and counts as damaged, too.
    const auto object = nlohmann::json::parse(*bytes).get<nlohmann::json::object_t>();
    for (const auto& [key, value] : object) {
      // Asked first, because is_number holds for whole numbers as well. Values of other kinds,
      // such as true or null, are skipped.
      if (value.is_number_integer()) {
        values_[key] = value.get<int32_t>();
      } else if (value.is_number()) {
        values_[key] = value.get<float>();
      } else if (value.is_string()) {
        values_[key] = value.get<std::string>();
      }
    }
  } catch (const std::exception& failure) {
    values_.clear();
    Logger::WarnCh(LogChannels::Persistence, "Failed to load preferences:", failure);
    folder_.SetAside(file_);
    wasSetAside = true;
  }
}

template <class T>
const T* Preferences::Find(std::string_view key) const {
  const auto found = values_.find(key);
  if (found == values_.end()) return former_ ? former_->Find<T>(key) : nullptr;
  // Null if the value has another type. The former store isn't asked then: an entry here hides the
  // one there, whatever its type.
  return std::get_if<T>(&found->second);
}

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) const {
  const int32_t* value = Find<int32_t>(key);
  return value ? *value : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
  const float* value = Find<float>(key);
  return value ? *value : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(fallback);
}

void Preferences::SetInt(std::string_view key, int32_t value) {
  Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
  Set(key, value);
}

void Preferences::SetString(std::string_view key, std::string_view value) {
  Set(key, std::string(value));
}

void Preferences::Set(std::string_view key, Value value) {
  const auto found = values_.find(key);
  // Equal means the same type as well: a float 1 over an integer 1 is a change. Only this store is
  // compared, so a value equal to the former one's is still stored here.
  if (found != values_.end() && found->second == value) return;
  values_.insert_or_assign(std::string(key), std::move(value));
  changed_ = true;
}

bool Preferences::HasKey(std::string_view key) const {
  return values_.contains(key) || (former_ && former_->HasKey(key));
}

void Preferences::DeleteKey(std::string_view key) {
  const auto found = values_.find(key);
  // The former store is left alone, so after a deletion its value for the key shows again and
  // HasKey may still be true.
  if (found == values_.end()) return;
  values_.erase(found);
  changed_ = true;
}

void Preferences::Clear() {
  values_.clear();
  changed_ = false;
  folder_.Delete(file_);
}

void Preferences::Save() {
  if (!changed_) return;
  nlohmann::json object = nlohmann::json::object();
  for (const auto& [key, value] : values_) {
    nlohmann::json& member = object[key];
    // The JSON number keeps the type: a float 2 is written as 2.0 and loads as a float, an integer
    // 2 as 2.
    std::visit([&](const auto& plain) { member = plain; }, value);
  }
  // Bytes that aren't UTF-8 are replaced; by default dump would throw on them, and this call is
  // outside the try.
  const std::string text = object.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
  try {
    durable_ ? folder_.WriteDurably(file_, text) : folder_.Write(file_, text);
    // Reached only when the write has succeeded, so after a failure the next Save tries again.
    changed_ = false;
  } catch (const std::exception& failure) {
    Logger::WarnCh(LogChannels::Persistence, "Failed to save preferences:", failure);
  }
}

}  // namespace vorn
