// The catalogue of what the device remembers between runs. Screens, start-up and login read and
// write it here and nowhere else. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/settings/setting.h"
#include "config/settings/troop_sort_type.h"
#include "records/forward.h"
#include "records/net/user.h"

namespace vorn {

class Config;

enum class SocialService : uint8_t { GooglePlay, GameCenter, Facebook };
enum class SocialStatus : uint8_t { LoginDisabled, LoginEnabled, Unknown };
std::string_view Name(SocialStatus status);

class DeviceSettings {
  AppConfig& app_;
  Config& config_;
  ScopedPrefs plain_;

 public:
  DeviceSettings(Preferences& preferences, AppConfig& app, Config& config);

  // For what else goes with the selected server, whoever plays there; Of(clide) is for one player.
  ScopedPrefs environmentPrefs;
  void Save() { plain_.Save(); }

  // ---- The player's choices ----
  StoredSetting<bool> musicEnabled{plain_, "Music", true};
  StoredSetting<bool> sfxEnabled{plain_, "Sfx", true};
  StoredSetting<float> musicVolume{plain_, "MusicVolume", 1};  // from 0 to 1
  StoredSetting<float> sfxVolume{plain_, "SfxVolume", 1};
  StoredSetting<bool> screenRecordingEnabled{plain_, "ScreenRecording", true};
  StoredSetting<bool> chatNotificationBubble{environmentPrefs, "ChatNotifyBubble", true};
  StoredSetting<bool> canvasPowerCoresShown{plain_, "DisableCanvasCores"};  // in spite of its key
  StoredSetting<TroopSortType> troopSortType{plain_, "TroopSort"};

  // ---- What he has seen ----
  StoredSetting<bool> gdprDialogCompleted{environmentPrefs, "GDPRDialog"};
  StoredSetting<bool> hasSeenReplayTapHint{plain_, "HasSeenReplayTapHint"};
  // These are for the player of that id alone: the next one on this device is to see it, too.
  StoredSetting<bool> HasHeardOfWorkshop(const std::string& clide) const {
    return {environmentPrefs.Of(clide), "HasHeardOfWorkshop"};
  }
  StoredSetting<std::string> AcceptedEvent(const std::string& clide) const {  // the last one
    return {environmentPrefs.Of(clide), "AcceptedEvent"};
  }
  StoredSetting<std::string> SeenEvent(const std::string& clide) const {  // likewise
    return {environmentPrefs.Of(clide), "SeenEvent"};
  }
  // What came out of a crystal and wasn't shown yet; see missed_prizes.h.
  StoredSetting<std::string> untoldPrizes{environmentPrefs, "UntoldPrizes"};
  // Of his steps, which a restart had kept: the servers didn't take some, or a raid's result.
  StoredSetting<bool> hasUntoldLoss{environmentPrefs, "UntoldLoss"};
  StoredSetting<commands::LockAttemptStatus> untoldRaidRefusal{environmentPrefs, "UntoldRaid"};
  // See unsavable_battle.h.
  StoredSetting<std::string> unsavableBattle{environmentPrefs, "UnsavableBattle"};
  StoredSetting<std::string> unseenBattle{environmentPrefs, "UnseenBattle"};

  // ---- Language and country ----
  // An ISO 639-1 code; at first the system's. Numbers are written in the manner of this language.
  const std::string& Language();
  void SetLanguage(std::string code);
  void UpdateCulture();  // once the language config has changed

  bool LanguageChanged() const;
  void SetLanguageChanged(bool changed);

  StoredSetting<std::string> country{plain_, "Country"};  // two letters in lower case

  // ---- The account ----
  StoredSetting<bool> hasLostIdentity{plain_, "LostIdentity"};  // and not been told yet
  // [Unix ms]
  StoredSetting<int64_t> registrationTimestamp{environmentPrefs, "RegistrationTimestamp"};

  // By which identity to log in, when several lead to different accounts.
  userservice::LoginBy AuthLoginBy() const;
  void SetAuthLoginBy(userservice::LoginBy loginBy);

  // Disabled wherever the game config switches the service off.
  SocialStatus GetSocialStatus(SocialService service) const;
  void SetSocialStatus(SocialService service, SocialStatus status);

  // To guess the downloads before the login; null when it is unknown.
  const config::FactionConfig* LastFaction() const;
  void SetLastFaction(const config::FactionConfig* faction);

  // ---- The last run ----
  static constexpr char kAppVersionKey[] = "AppVersion";  // read before there are settings
  StoredSetting<std::string> lastLaunchedAppVersion{plain_, kAppVersionKey};
  // A login has begun and not ended; read before there are settings, too.
  static constexpr char kLoginUnderWayKey[] = "LoginUnderWay";
  StoredSetting<bool> loginUnderWay{plain_, kLoginUnderWayKey};
  void MarkSuccessfulLoadVersion();
  bool WasPreviousSuccessfulLoadSameVersion() const;

  // For the detection of crashes; 0 for none. [Unix ms]
  int64_t SessionScreenTimestamp() const;
  void SetSessionScreenTimestamp(int64_t timestamp);

  // ---- For developers ----
  StoredSetting<bool> devLogin{plain_, "DeveloperLogin"};
  StoredSetting<bool> mockedComms{plain_, "OfflineMode"};  // play without a server
  StoredSetting<bool> debugAllowed{plain_, "DebugAllowed", true};
  StoredSetting<bool> debugShop{plain_, "DebugShop"};
  StoredSetting<bool> debugTimelines{plain_, "DebugTimelines"};
  StoredSetting<bool> debugLogLevel{environmentPrefs, "DebugLogLevel"};  // send more than errors
  StoredSetting<bool> tileLogger{plain_, "TileLogger"};
  StoredSetting<bool> showPerformance{plain_, "ShowPerformance"};
  StoredSetting<bool> skipTutorial{environmentPrefs, "TutorialSkip"};
  StoredSetting<bool> backgroundPreloadBundles{plain_, "BackgroundPreloadBundles", true};
  StoredSetting<bool> simulateAskToBuyInSandbox{plain_, "SimulateAskToBuyInSandbox"};
  StoredSetting<std::string> savedVillageName{plain_, "SavedVillageName", "default"};
  StoredSetting<std::string> overrideProfile{plain_, "OverrideProfile"};
  bool debugTroops = false;  // not stored
  bool skipReqs = false;     // not stored

  std::vector<std::string> GetRecentUsernames() const;  // the oldest first
  void AddRecentUsername(const std::string& newUsername);

 private:
  std::string language_;
  std::vector<Subscription> sideEffects_;
};

}  // namespace vorn
