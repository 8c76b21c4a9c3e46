#include "system/files/preferences.h"

#include <nlohmann/json.hpp>

#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr std::string_view kFile = "Preferences.json";

}  // namespace

Preferences::Preferences(Folder folder) : folder_(std::move(folder)) {
  try {
    const auto bytes = folder_.Read(kFile);
    if (!bytes) return;
    const auto object = nlohmann::json::parse(*bytes).get<nlohmann::json::object_t>();
    for (const auto& [key, value] : object) {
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
  }
}

template <class T>
const T* Preferences::Find(std::string_view key) const {
  const auto found = values_.find(key);
  return found == values_.end() ? nullptr : std::get_if<T>(&found->second);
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
  values_.insert_or_assign(std::string(key), value);
}

void Preferences::SetFloat(std::string_view key, float value) {
  values_.insert_or_assign(std::string(key), value);
}

void Preferences::SetString(std::string_view key, std::string_view value) {
  values_.insert_or_assign(std::string(key), std::string(value));
}

bool Preferences::HasKey(std::string_view key) const {
  return values_.contains(key);
}

void Preferences::DeleteKey(std::string_view key) {
  if (const auto found = values_.find(key); found != values_.end()) values_.erase(found);
}

void Preferences::Save() {
  nlohmann::json object = nlohmann::json::object();
  for (const auto& [key, value] : values_) {
    nlohmann::json& member = object[key];
    std::visit([&](const auto& plain) { member = plain; }, value);
  }
  try {
    folder_.Write(kFile, object.dump(1, ' ', false, nlohmann::json::error_handler_t::replace));
  } catch (const std::exception& failure) {
    Logger::WarnCh(LogChannels::Persistence, "Failed to save preferences:", failure);
  }
}

}  // namespace vorn
