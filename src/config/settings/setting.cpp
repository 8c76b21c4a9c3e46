/*
 * Builds the full key for each access and passes it to the Preferences, so one store holds plain,
 * per-server and per-player values side by side. The environment is asked for at every call: after
 * a change of server, the same object reads and writes other keys. 64-bit integers travel as
 * decimal text.
 */
#include "config/settings/setting.h"

#include <charconv>

#include "config/environment/app_config.h"
#include "system/files/preferences.h"

namespace vorn {

ScopedPrefs ScopedPrefs::Of(const std::string& clide) const {
  // In the copy the new player replaces the former one, so calls of Of don't nest.
  ScopedPrefs his = *this;
  his.player_ = clide.empty() ? "" : clide + ".";
  return his;
}

std::string ScopedPrefs::GetKey(std::string_view key) const {
  // With the environment "live" and the player "p7", "SeenEvent" becomes "env.live.p7.SeenEvent".
  std::string whole = environmentOf_ ? "env." + environmentOf_->Environment() + "." : "";
  return whole.append(player_).append(key);
}

int32_t ScopedPrefs::Get(std::string_view key, int32_t fallback) const {
  return preferences_->GetInt(GetKey(key), fallback);
}

int64_t ScopedPrefs::Get(std::string_view key, int64_t fallback) const {
  const std::string text = preferences_->GetString(GetKey(key));
  const char* const end = text.data() + text.size();
  int64_t value = 0;
  const auto parsed = std::from_chars(text.data(), end, value);
  // The whole text must be a number that fits: "1500" gives 1500, while an empty text, "15x" or a
  // number too large gives the fallback.
  return parsed.ec == std::errc() && parsed.ptr == end ? value : fallback;
}

float ScopedPrefs::Get(std::string_view key, float fallback) const {
  return preferences_->GetFloat(GetKey(key), fallback);
}

std::string ScopedPrefs::Get(std::string_view key, std::string_view fallback) const {
  return preferences_->GetString(GetKey(key), fallback);
}

void ScopedPrefs::Set(std::string_view key, int32_t value) {
  preferences_->SetInt(GetKey(key), value);
}

void ScopedPrefs::Set(std::string_view key, int64_t value) {
  Set(key, std::to_string(value));
}

void ScopedPrefs::Set(std::string_view key, float value) {
  preferences_->SetFloat(GetKey(key), value);
}

void ScopedPrefs::Set(std::string_view key, std::string_view value) {
  preferences_->SetString(GetKey(key), value);
}

bool ScopedPrefs::HasKey(std::string_view key) const {
  return preferences_->HasKey(GetKey(key));
}

void ScopedPrefs::DeleteKey(std::string_view key) {
  preferences_->DeleteKey(GetKey(key));
}

void ScopedPrefs::Save() {
  preferences_->Save();
}

}  // namespace vorn
