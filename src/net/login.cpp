/*
 * Takes a session from nothing to a loaded player: connect, authenticate, ask the server for a
 * sync, bring the config databases up to date and then fill the profile. The steps must run in
 * that order, as the sync's reply names the configs and the profile is linked to them. The reply
 * is copied into sync_, which the later steps read and partly empty. Routines yield frame by
 * frame, announce themselves through stepBegan and leave their result in outcome_.
 */
#include "net/login.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "config/access/config.h"
#include "config/settings/device_settings.h"
#include "foundation/logging/logger.h"
#include "foundation/time/server_time.h"
#include "model/alliance/alliance_effects.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "net/client/status_name.h"
#include "net/client/vorn_network.h"
#include "net/commands/session/sync_commands.h"
#include "net/online_state.h"
#include "records/record.h"
#include "sim/home/home_base.h"
#include "sim/world/world_entities.h"
#include "system/logging/engine_log.h"

namespace vorn {
namespace {

constexpr int32_t kSyncFailed = 28;
constexpr int32_t kConfigFailed = 94;

// A database on its way. The downloader may report after the login has ended.
struct ConfigDownload {
  std::string_view name;
  // Empty while the download runs, then true or false. The callback holds its own share, so a late
  // report still has somewhere to write when the routine and its list are gone.
  std::shared_ptr<std::optional<bool>> applied = std::make_shared<std::optional<bool>>();

  // An empty optional equals neither true nor false, so a download under way has neither succeeded
  // nor failed.
  bool Succeeded() const { return *applied == true; }
  bool Failed() const { return *applied == false; }
};

// A database that came inside the sync is put to use, and taken out of it.
template <class Handle, class Record>
bool TakeEmbedded(Handle& handle, veskel::Box<Record>& embedded) {
  // False tells the caller to download by version instead.
  if (!embedded) return false;
  handle.SetAndSave(std::move(*embedded));
  // Otherwise the moved-from record would still be in sync_ when FillProfile links it and hands it
  // to listeners.
  embedded = nullptr;
  return true;
}

}  // namespace

void Login::Connect() {
  online_.assetLoginFinished = online_.commsLoginFinished = false;
  online_.CreateProfile();
  online_.Network().GoOnline();
}

FrameRoutine Login::Authenticate() {
  VornNetwork& network = online_.Network();
  Logger::InfoCh(LogChannels::Comms, "Login::Authenticate - Going to auth");
  // Both waits end at any other status, good or bad.
  stepBegan.Raise(Step::Connect);
  while (network.Status() == VornNetworkStatus::Connecting) co_await NextFrame();
  co_await network.SendUnsent();
  network.Auth();
  stepBegan.Raise(Step::Auth);
  while (network.Status() == VornNetworkStatus::Authenticating) co_await NextFrame();
  if (network.IsOnline()) co_await network.SendUnsent();  // what an old ticket couldn't settle
}

FrameRoutine Login::Sync() {
  online_.Live().Reset();
  stepBegan.Raise(Step::Sync);
  Logger::LogCh(LogChannels::Loading, "SyncLoading Task Begun");
  const VornServiceResult result = SyncCommand::Request(online_, overrideTutorialGroup_);
  co_await result.Wait();

  // Without a reply no incident is raised; the outcome is Offline.
  const VornServiceResp* reply = result.Response();
  if (!reply) {
    outcome_ = Outcome::Offline;
    co_return;
  }
  // A reply with status OK can still lack its player. The status chooses the text, not the error
  // code.
  if (!reply->respSync || !reply->respSync->player) {
    Fail(kSyncFailed, reply->status == commands::RespStatus::OK
                          ? "Sync had null values."
                          : "Sync.status was not ok: " + StatusName(reply->status));
    co_return;
  }
  Logger::LogCh(LogChannels::Loading, "SyncLoading Task RESPONSE");
  // A copy, because BundleListVersion and ActiveAttack read it after this routine and its result
  // are gone.
  sync_ = *reply->respSync;
  ServerTime::Instance().SetCurrentTime(sync_.serverTime);

  stepBegan.Raise(Step::Config);
  co_await NextFrame();
  co_await UpdateConfigs();
  // UpdateConfigs returns nothing, so outcome_ carries its failure. Without this check Loaded
  // would overwrite Failed below.
  if (outcome_ == Outcome::Failed) co_return;

  stepBegan.Raise(Step::PostSync);
  co_await NextFrame();
  // An exception from linking or filling becomes an incident here. What FillProfile had done by
  // then stays done.
  try {
    FillProfile();
    outcome_ = Outcome::Loaded;
  } catch (const std::exception& error) {
    Fail(kSyncFailed, std::string("Sync could not be loaded: ") + error.what());
  }
}

FrameRoutine Login::Run() {
  Connect();
  co_await Authenticate();
  co_await Sync();
  // The comparison comes first, so both flags are true for Loaded and false for any other outcome.
  online_.assetLoginFinished = online_.commsLoginFinished = outcome_ == Outcome::Loaded;
}

void Login::Fail(int32_t errorCode, std::string detail) {
  // Set before the incident is raised, because that can stop the session's routines, the calling
  // one among them.
  outcome_ = Outcome::Failed;
  online_.Errors().Throw({.errorCode = errorCode, .debugMessage = std::move(detail)});
}

FrameRoutine Login::UpdateConfigs() {
  Config& config = online_.Process().config;
  std::vector<ConfigDownload> downloads;
  const auto download = [&](ConfigHandleBase& handle, const std::string& version,
                            std::string_view name) {
    // No version means nothing to fetch, and nothing is added to the list that the loop below
    // waits for.
    if (version.empty()) return;
    // Copies the pointer instead of referring into the vector, whose elements may move when the
    // next download is added.
    const auto applied = downloads.emplace_back(ConfigDownload{name}).applied;
    online_.ports.requestCMSUpdate(handle, version, sync_.configBaseUrl,
                                   [applied](bool success) { *applied = success; });
  };

  if (!TakeEmbedded(config.gameHandle, sync_.gameConfig)) {
    download(config.gameHandle, sync_.gameConfigVersion, "game");
  }
  if (!TakeEmbedded(config.langHandle, sync_.langConfig)) {
    download(config.langHandle, sync_.langConfigVersion, "lang");
  }
  // The bundle list has no embedded form. Where the port doesn't allow streaming it is skipped,
  // though BundleListVersion still names it.
  if (!sync_.assetBundlesConfigVersion.empty() && online_.ports.isStreamingAssetsAllowed()) {
    WriteEngineLog(EngineLogType::Warning, "REQUEST CMS UPDATE FOR ASSET BUNDLES");
    config.assetBundlesHandle.Reset();
    download(config.assetBundlesHandle, sync_.assetBundlesConfigVersion, "ASSETBUNDLES");
  }

  // An empty list passes at once. With game applied and lang pending the loop waits another frame;
  // if lang then reports false, the login fails, whatever the others do.
  while (!std::ranges::all_of(downloads, &ConfigDownload::Succeeded)) {
    const auto failed = std::ranges::find_if(downloads, &ConfigDownload::Failed);
    if (failed != downloads.end()) {
      const std::string why = "Error applying " + std::string(failed->name) + " config so bailing";
      Logger::InfoCh(LogChannels::Config, why);
      Fail(kConfigFailed, why);
      co_return;
    }
    co_await NextFrame();
  }
  co_await NextFrame();

  // Nothing waits for the news.
  if (!TakeEmbedded(config.newsHandle, sync_.newsConfig)) {
    // Added after the last look at the list, so a failed news download doesn't fail the login.
    download(config.newsHandle, sync_.newsConfigVersion, "news");
  }
}

void Login::FillProfile() {
  // It was linked to the game config that the client had when it came.
  veskel::Link(sync_, online_.Data().Root());
  online_.syncReceived.Raise(sync_);

  // Sync has checked that there is a player. His profile may be missing, and a default one then
  // stands in for it.
  const model::PlayerTO& player = *sync_.player;
  const model::ProfileTO profile = player.profile ? *player.profile : model::ProfileTO();
  Logger::InfoCh(LogChannels::Comms, "Sync profile",
                 player.villageLayout ? player.villageLayout->entities.size() : 0, profile.name,
                 profile.nameId);

  UserProfile& user = online_.User();
  user.PopulateFromSync(sync_);
  user.Info().SetVersionSwitch();
  online_.Settings().registrationTimestamp.Set(profile.registrationTimestamp);
  if (TileWorld* home = FindHomeTileWorld(user)) home->Entities().SyncValidatedBuildings();
  online_.Context().Notifications().AddFromSync(sync_);
  ClaimApprovedMembership(user);
}

}  // namespace vorn
