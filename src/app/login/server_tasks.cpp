/*
 * Carries out the server side of a login as coroutine tasks: connect and authenticate, sync, ask
 * for the player's bundles, then set up the session. The first two work on a shared Login, whose
 * stepBegan event drives text and progress through Follow. The presync hands its answer on by
 * writing bundle names into another task. A failed sync or presync leaves its task early, without
 * the work that needs the answer, while missing fonts don't keep the session's set-up from
 * finishing.
 */
#include "app/login/server_tasks.h"

#include <fmt/format.h>

#include "app/login/content_tasks.h"
#include "content/bundles/bundle_loader.h"
#include "content/bundles/get_bundles_visitor.h"
#include "content/device/vorn_device.h"
#include "content/fonts/font_replacement_set.h"
#include "content/sound/player_sounds.h"
#include "content/sound/sound.h"
#include "engine/assets/assets.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/profile/player_env.h"
#include "net/commands/session/sync_commands.h"
#include "net/login.h"
#include "net/poller.h"
#include "platform/analytics/game_state_events.h"
#include "platform/push/push_service.h"
#include "platform/reminders/local_reminders.h"
#include "platform/social/social_sdk.h"
#include "screens/player/sign_in/vorn_social.h"
#include "session/client.h"
#include "session/session.h"

namespace vorn {
namespace {

constexpr float kStepProgress = 0.1f;
constexpr float kFontDownloadProgress = 0.08f;

// The step's number is the index, so the rows must stand in the order of Login::Step, and a new
// step needs its row here.
std::string TextOfStep(Login::Step step) {
  constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
      {"loading-connect", "Connecting..."},
      {"loading-auth", "Authenticating..."},
      {"loading-sync", "Syncing..."},
      {"loading-config", "Gathering ancient powers"},
      {"loading-postsync", "Unleashing ancient powers"}};
  const auto [key, fallback] = kTexts[static_cast<size_t>(step)];
  return Lang::Tran(key, fallback);
}

}  // namespace

// The subscription lives in this coroutine's frame, so it reports steps exactly as long as the
// awaited routine runs. The lambda captures this, so the task must outlive the wait.
FrameRoutine LoginStepTask::Follow(FrameRoutine step) {
  const Subscription onStep = login_.stepBegan.Subscribe([this](Login::Step began) {
    // A step that begins means that the one before is done, so progress counts at the beginning of
    // the next. Connect and Sync open their parts of the login and have nothing to count yet.
    if (began != Login::Step::Connect && began != Login::Step::Sync) AddProgress(kStepProgress);
    SetText(TextOfStep(began));
  });
  co_await std::move(step);
}

// The social sign-in has to end before authentication starts; until then its own texts show in
// place of those of the steps.
FrameRoutine ConnectTask::Load() {
  login_.Connect();
  SocialSdk::EnsureInit();
  FrameRoutine signIn = VornSocial::StartupTask([this](const auto& text) { SetText(text); });
  co_await std::move(signIn);
  co_await Follow(login_.Authenticate());
}

FrameRoutine SyncLoadingTask::Load() {
  co_await Follow(login_.Sync());
  if (login_.Result() != Login::Outcome::Loaded) co_return;
  // No later step begins to count the last one, so it is added here, and only after success.
  AddProgress(kStepProgress);
  // From here on the bundle loader need not wait for a newer manifest. After a failed sync it
  // isn't told so.
  Service<BundleLoader>().SyncApplied();
}

FrameRoutine PresyncTask::Load() {
  const VornServiceResult result = PreSyncCommand::Request(session_.Online());
  co_await result.Wait();
  const VornServiceResp* reply = result.Response();
  // An answer counts only if it has the presync part and neither an error text nor an error code.
  // Otherwise the other task's bundleNames stay as they were, and the login goes on without them.
  if (!reply || !reply->respPreSync || !reply->errorMessage.empty() || reply->errorCode != 0) {
    Logger::WarnCh(
        LogChannels::Comms, "Presync failed: ",
        reply ? fmt::format("{} - {}", reply->errorCode, reply->errorMessage) : "No response");
    co_return;
  }

  const QueryEnv env = GetQueryEnv(session_.Online().User());
  const config::FactionConfig* faction = Data().GetFactionConfigById(reply->respPreSync->faction);
  GetBundlesVisitor visitor(env, faction, GetBundlesVisitor::Context::Preload);
  visitor.Visit(faction);
  for (const std::string& id : reply->respPreSync->troopUpgradePathIds) {
    visitor.Visit(Data().GetTroopUpgradePathById(id));
  }
  // Replaces the whole list in one go, after the faction and each upgrade path have been visited.
  bundleTask_.bundleNames = visitor.GetAssetBundleNames();
}

FrameRoutine SessionLoadTask::Load() {
  OnlineState& online = session_.Online();
  SetText(Lang::Tran("loading-session", "Loading..."));
  Logger::LogCh(LogChannels::Loading, "Just loading non-sync task");
  AddProgress(kStepProgress);

  Service<Sound>().LoadUISFX();
  session_.Sounds().LoadFactionSounds();
  Logger::InfoCh(LogChannels::Comms, "Player clide:", online.User().clide);
  Service<VornDevice>().UpdateUsingConfig();
  StartPoll(online);
  GameStateEvents::StartSession();
  session_.Get<LocalReminders>()->Invalidate();
  RegisterForPush(session_);

  // The name is put in lower case because it becomes part of the bundle's name and of the asset's
  // path. Whatever happens to the fonts, the routine comes back here and the set-up goes on.
  co_await LoadFonts(ToLower(online.Settings().Language()));
  AddProgress(kStepProgress);
  co_await NextFrame();
  // Set last, a frame after the fonts: whoever sees the flag finds the sounds requested, the
  // poller started and the fonts dealt with.
  online.commsLoginFinished = true;
}

// Most languages have no fonts of their own.
FrameRoutine SessionLoadTask::LoadFonts(std::string language) {
  BundleLoader& bundles = Service<BundleLoader>();
  const std::string name =
      fmt::format("{}{}{}", FontReplacementSet::kBundlePrefix, language, kBundleExtension);
  FontReplacementSet::Clear();  // of the language before a restart
  AssetBundleStatus* status = bundles.GetBundleStatus(name);
  // No status means that there is no such bundle, the usual case, and no reason for a warning.
  if (!status) co_return;
  if (!status->IsLoaded()) {
    SetText(Lang::Tran("downloading-font"));
    // Maps the download's share onto a stretch of the bar that begins where the task stands now:
    // from 0.1, half a download gives 0.1 + 0.5 * 0.08 = 0.14.
    const BundleLoader::OnProgress onProgress = [this, start = Progress()](float share) {
      SetProgress(start + share * kFontDownloadProgress);
    };
    // Only logs; the check after the download decides whether to go on. The captured name lives in
    // the coroutine's frame until the load is over.
    const BundleLoader::OnError onError = [&name](const std::string&) {
      Logger::WarnCh(LogChannels::Asset, "Failed to download font bundle", name);
    };
    co_await bundles.LoadBundle(name, onProgress, onError);
    // Asked for again, since the first answer dates from before the download.
    status = bundles.GetBundleStatus(name);
  }
  if (!status || !status->IsLoaded()) {
    Logger::WarnCh(LogChannels::Asset, "Loaded font bundle, but doesn't appear to be open.");
    co_return;
  }
  status->dontUnload = true;
  const std::string asset = fmt::format("fonts/{}/{}", language, FontReplacementSet::kAssetName);
  // The cast gives null both for a missing asset and for one of another type, so one warning
  // serves both.
  if (auto* fonts = dynamic_cast<FontReplacementSet*>(Service<Assets>().Find(asset))) {
    fonts->Replace();
  } else {
    Logger::WarnCh(LogChannels::Asset, "Tried to load font replacement asset from bundle", name,
                   "but got none");
  }
}

}  // namespace vorn
