/*
 * Implements the settings that need more than one value under one key. Keys of plain_ are the same
 * on every server, while those of environmentPrefs change with the selected one. The language is
 * kept in memory after its first read and drives the number format; a social status is read
 * through the switches of the game config. Writes wait for a Save, which this code calls itself
 * for overrideProfile, simulateAskToBuyInSandbox and the recent usernames.
 */
#include "config/settings/device_settings.h"

#include <fmt/format.h>

#include <sstream>

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "config/language/locale_key_map.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "records/config/lang.h"
#include "system/device/device_info.h"

namespace vorn {
namespace {

using userservice::LoginBy;

constexpr std::string_view kLanguageKey = "Language";
constexpr std::string_view kLanguageChangedKey = "LanguageChanged";
constexpr std::string_view kAuthLoginByKey = "AuthLoginBy";
constexpr std::string_view kLastFactionKey = "LastFaction";
constexpr std::string_view kPreviousLoadKey = "PreviousLoadVersion";
constexpr std::string_view kSessionStartKey = "SessionStartTimestamp";
constexpr std::string_view kRecentUsernamesKey = "RecentUsernames";
constexpr size_t kMaxRecentUsernames = 10;

std::string_view SocialKey(SocialService service) {
  // Indexed by the number of the service, so the order must be that of SocialService, and a new
  // service needs an entry here.
  constexpr std::string_view kKeys[] = {"SocialStatus_GooglePlay", "SocialStatus_GameCenter",
                                        "SocialStatus_Facebook"};
  return kKeys[static_cast<size_t>(service)];
}

}  // namespace

std::string_view Name(SocialStatus status) {
  switch (status) {
    case SocialStatus::LoginDisabled:
      return "LoginDisabled";
    case SocialStatus::LoginEnabled:
      return "LoginEnabled";
    case SocialStatus::Unknown:
      return "Unknown";
  }
  return {};
}

DeviceSettings::DeviceSettings(Preferences& preferences, AppConfig& app, Config& config)
    : app_(app), config_(config), plain_(preferences), environmentPrefs(preferences, &app) {
  // sideEffects_ is declared after the settings and so destroyed before them, while the events it
  // refers to still exist.
  sideEffects_.push_back(showPerformance.changed.Subscribe(
      [](bool shown) { Logger::Info("ShowPerformance =", shown); }));
  // These are set just before the application is ended.
  sideEffects_.push_back(overrideProfile.changed.Subscribe([this](const auto&) { Save(); }));
  sideEffects_.push_back(simulateAskToBuyInSandbox.changed.Subscribe([this](bool) { Save(); }));
}

// ---- Language ----

const std::string& DeviceSettings::Language() {
  if (!language_.empty()) return language_;
  std::string code = plain_.Get(kLanguageKey, "");
  if (code.empty()) {
    code = GetLanguageOfLocale(SystemLocale(), Lang::kFallbackLanguage);
    Logger::InfoCh(LogChannels::Localisation, "Detected system language:", code, "from",
                   SystemLocale());
  }
  // SetLanguage fills language_ before UpdateCulture calls Language again, so the inner call
  // returns at its first line. The detected code is stored too, so a later change of the system's
  // language doesn't alter it.
  SetLanguage(std::move(code));
  return language_;
}

void DeviceSettings::SetLanguage(std::string code) {
  language_ = std::move(code);
  plain_.Set(kLanguageKey, language_);
  // An empty code clears the choice, and the next call of Language detects it anew. Updating the
  // culture here would do that at once.
  if (!language_.empty()) UpdateCulture();
}

void DeviceSettings::UpdateCulture() {
  // The system's locale wins when its language is the chosen one; otherwise the config's culture
  // for that language counts. If the config lacks the language, the number format stays as it was.
  const std::string& code = Language();
  // A Swiss player of the German game keeps his own way to write numbers.
  if (const std::string own = SystemLocale(); LanguagePart(own) == ToLower(code)) {
    SetPlayerNumberFormat(NumberFormatOf(own));
  } else if (const auto* language = config_.langHandle.Data().GetLanguageById(code)) {
    SetPlayerNumberFormat(NumberFormatOf(language->defaultCulture));
  }
}

bool DeviceSettings::LanguageChanged() const {
  // Any text counts as true, even "false", which is why clearing the flag deletes the key.
  return !plain_.Get(kLanguageChangedKey, "").empty();
}

void DeviceSettings::SetLanguageChanged(bool changed) {
  if (changed) {
    plain_.Set(kLanguageChangedKey, "true");
  } else {
    plain_.DeleteKey(kLanguageChangedKey);
  }
}

// ---- The account ----

LoginBy DeviceSettings::AuthLoginBy() const {
  return static_cast<LoginBy>(
      environmentPrefs.Get(kAuthLoginByKey, static_cast<int32_t>(LoginBy::UNKNOWN)));
}

void DeviceSettings::SetAuthLoginBy(LoginBy loginBy) {
  environmentPrefs.Set(kAuthLoginByKey, static_cast<int32_t>(loginBy));
  Logger::InfoCh(LogChannels::Social, "AuthLoginBy =", loginBy);
}

SocialStatus DeviceSettings::GetSocialStatus(SocialService service) const {
  const config::FeatureConfig& features = config_.gameHandle.Data().Features();
  const bool isGooglePlay = service == SocialService::GooglePlay;
  const auto& allowed =
      isGooglePlay ? features.gameServicesLoginAndroid : features.socialNetworkLoginAndroid;
  // Game Center skips this switch. For the others the stored status is left alone, so it counts
  // again once the config allows the service.
  if (service != SocialService::GameCenter && !Resolve(allowed, false, app_)) {
    return SocialStatus::LoginDisabled;
  }
  const SocialStatus atFirst = isGooglePlay ? SocialStatus::Unknown : SocialStatus::LoginDisabled;
  return static_cast<SocialStatus>(plain_.Get(SocialKey(service), static_cast<int32_t>(atFirst)));
}

void DeviceSettings::SetSocialStatus(SocialService service, SocialStatus status) {
  // Compared with the status in effect, which the config may have forced to LoginDisabled, not
  // with the stored one. A change also forgets the preferred login identity, but just for the
  // selected environment, while the status is shared by all of them.
  if (status != GetSocialStatus(service)) {
    SetAuthLoginBy(LoginBy::UNKNOWN);
    plain_.Set(SocialKey(service), static_cast<int32_t>(status));
  }
  Logger::InfoCh(LogChannels::Social, SocialKey(service), "=", GetSocialStatus(service));
}

const config::FactionConfig* DeviceSettings::LastFaction() const {
  return config_.gameHandle.Data().GetFactionConfigById(plain_.Get(kLastFactionKey, ""));
}

void DeviceSettings::SetLastFaction(const config::FactionConfig* faction) {
  plain_.Set(kLastFactionKey, faction ? faction->id : "");
}

// ---- The last run ----

void DeviceSettings::MarkSuccessfulLoadVersion() {
  plain_.Set(kPreviousLoadKey, app_.appVersion);
}

bool DeviceSettings::WasPreviousSuccessfulLoadSameVersion() const {
  // Without HasKey, a missing entry would read as empty and match an empty appVersion.
  return plain_.HasKey(kPreviousLoadKey) && plain_.Get(kPreviousLoadKey, "") == app_.appVersion;
}

int64_t DeviceSettings::SessionScreenTimestamp() const {
  // The typed 0 picks the overload that reads decimal text, as SetSessionScreenTimestamp writes
  // it; a plain 0 would pick the 32-bit one.
  return plain_.Get(kSessionStartKey, int64_t{0});
}

void DeviceSettings::SetSessionScreenTimestamp(int64_t timestamp) {
  if (timestamp > 0) {
    plain_.Set(kSessionStartKey, timestamp);
  } else {
    plain_.DeleteKey(kSessionStartKey);
  }
}

// ---- For developers ----

std::vector<std::string> DeviceSettings::GetRecentUsernames() const {
  std::vector<std::string> names;
  std::istringstream stored(plain_.Get(kRecentUsernamesKey, ""));
  for (std::string name; std::getline(stored, name, '|');) {
    if (!name.empty()) names.push_back(name);
  }
  return names;
}

void DeviceSettings::AddRecentUsername(const std::string& newUsername) {
  std::vector<std::string> names = GetRecentUsernames();
  // A name used again moves to the end, as the latest, and isn't listed twice.
  std::erase(names, newUsername);
  names.push_back(newUsername);
  if (names.size() > kMaxRecentUsernames) {
    // Drops the oldest: with 11 names, end() - 10 points at the second, so just the first goes.
    names.erase(names.begin(), names.end() - kMaxRecentUsernames);
  }
  plain_.Set(kRecentUsernamesKey, fmt::format("{}", fmt::join(names, "|")));
  Save();
}

}  // namespace vorn
