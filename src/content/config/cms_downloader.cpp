/*
 * Fetches config databases in frame routines and applies them to their handles. A request joins
 * the queue of its handle, and one Serve routine for each queue takes them in order: Download
 * tries the content server, AskServer the game service if that gave no data. What arrives goes to
 * `pending`, from which ApplyPendingUpdates sets the newest and tells those who asked. Unpacking
 * and a trial decoding run on the thread pool, so frames go on meanwhile. Callbacks may call back
 * into this class, so `stopped_` is checked again after them.
 */
#include "content/config/cms_downloader.h"

#include <fmt/format.h>

#include <cctype>

#include "config/access/config.h"
#include "config/complete_record.h"
#include "foundation/logging/logger.h"
#include "model/context/analytics.h"
#include "net/commands/session/settings_commands.h"
#include "net/online_state.h"
#include "system/compression/gzip.h"
#include "system/machine.h"
#include "system/network/http_download.h"

namespace vorn {
namespace {

using CMSType = commands::ReqGetCMS::CMSType;
using commands::RespGetCMS;

constexpr int32_t kDownloadAttempts = 3;
constexpr int32_t kConfigFailed = 94;
constexpr HttpLimits kConfigLimits{.timeout = std::chrono::minutes(5),
                                   .maxSilence = std::chrono::seconds(15),
                                   .minSpeed = kLowestUsefulSpeed};
// What has failed at once may succeed the next time. Who has waited longer asks somebody else.
constexpr std::chrono::seconds kAtOnce(5);

// The cast checks nothing. A number that fits no case makes WithDatabase throw.
CMSType TypeOf(const ConfigHandleBase& handle) {
  return static_cast<CMSType>(handle.CMSType());
}

// Calls `use` with the two fields in which a reply may carry that database, and with its handle.
template <class Use>
auto WithDatabase(CMSType type, RespGetCMS& reply, Use use) {
  // The argument types differ from case to case, so `use` must be generic, and it must return the
  // same type for all of them.
  switch (type) {
    case CMSType::GameConfig:
      return use(reply.gameConfig, reply.gameConfigCompressedBytes, &Config::gameHandle);
    case CMSType::LangConfig:
      return use(reply.langConfig, reply.langConfigCompressedBytes, &Config::langHandle);
    case CMSType::LiveConfig:
      return use(reply.liveConfig, reply.liveConfigCompressedBytes, &Config::liveHandle);
    case CMSType::NewsConfig:
      return use(reply.newsConfig, reply.newsConfigCompressedBytes, &Config::newsHandle);
    case CMSType::AssetBundlesConfig:
      return use(reply.assetBundlesConfig, reply.assetBundlesConfigCompressedBytes,
                 &Config::assetBundlesHandle);
  }
  throw std::logic_error("No such config database.");
}

// For a worker. Throws unless the bytes are a whole database of that type.
std::string UnpackDatabase(CMSType type, std::string_view packed) {
  // A server may have marked the file as packed, and the download has unpacked it then.
  std::string bytes = IsGzip(packed) ? Gunzip(packed) : std::string(packed);
  if (bytes.empty()) throw veskel::WireError("no data");
  // Serves just to let the lambda deduce the record type. The decoded record is dropped: this is a
  // trial, and the bytes themselves are what gets applied later.
  RespGetCMS none;
  WithDatabase(type, none, [&]<class Record>(veskel::Box<Record>&, auto&, auto) {
    CompleteFromBytes<Record>(bytes);
  });
  return bytes;
}

// "a b/1" becomes "a%20b%2F1". The bytes are taken as unsigned because isalnum is undefined for
// negative values; those from 0x80 on are escaped in any locale.
std::string EscapedForUrl(std::string_view text) {
  std::string escaped;
  for (const unsigned char c : text) {
    if ((c < 0x80 && std::isalnum(c)) || c == '-' || c == '.' || c == '_' || c == '~') {
      escaped += static_cast<char>(c);
    } else {
      escaped += fmt::format("%{:02X}", c);
    }
  }
  return escaped;
}

std::string About(const ConfigHandleBase& handle, std::string_view text) {
  return fmt::format("{}: {}", Name(TypeOf(handle)), text);
}

template <class... Values>
void Say(const ConfigHandleBase& handle, fmt::format_string<Values...> text, Values&&... values) {
  Logger::LogCh(LogChannels::Config,
                About(handle, fmt::format(text, std::forward<Values>(values)...)));
}

}  // namespace

// Slashes at the end of the base are dropped, so "base" and "base//" give the same result. The
// version is escaped whole, so a slash in it can't begin another folder.
std::string GetCMSURL(CMSType type, std::string_view version, std::string_view configBaseUrl) {
  while (configBaseUrl.ends_with('/')) configBaseUrl.remove_suffix(1);
  return fmt::format("{}/{}/active/{}.gz", configBaseUrl, Name(type), EscapedForUrl(version));
}

CMSDownloader::CMSDownloader(OnlineState& online)
    : online_(online), routines_(online.Process().machine.routines) {}

void CMSDownloader::RequestCMSUpdate(ConfigHandleBase& handle, std::string newVersion,
                                     std::string configBaseUrl, OnComplete onComplete,
                                     bool applyImmediately) {
  if (stopped_) return;
  Say(handle, "Received request for version {} clients current version is {}", newVersion,
      handle.Version());
  // Serve keeps this reference over many frames. That works because a std::map doesn't move its
  // entries when others are added, and none is erased here.
  Queue& queue = queues_[&handle];
  // GetCurrentVersion is asked before the request is in the list, so it gives the version that
  // this one follows. With the handle at 1 and requests for 2 and then 3, the second notes 2 as
  // its old version.
  queue.requests.push_back({&handle, std::move(configBaseUrl), GetCurrentVersion(handle),
                            std::move(newVersion), std::move(onComplete), applyImmediately});
  // A routine that already runs will find the new request by itself; a second one would serve the
  // same queue twice.
  if (!std::exchange(queue.serving, true)) routines_.Start(Serve(queue));
}

// Goes from newest to oldest: Serve moves requests to `pending` in order, so whatever still waits
// in `requests` is newer than all that is pending.
std::string CMSDownloader::GetCurrentVersion(ConfigHandleBase& handle) const {
  if (const auto found = queues_.find(&handle); found != queues_.end()) {
    const Queue& queue = found->second;
    if (!queue.requests.empty()) return queue.requests.back().toVersion;
    if (!queue.pending.empty()) return queue.pending.back().request.toVersion;
  }
  return handle.Version();
}

// The queues stay, since whoever calls this may have been called while one is served.
void CMSDownloader::Stop() {
  stopped_ = true;
  routines_.StopAll();
  for (auto& [handle, queue] : queues_) queue = {};
}

FrameRoutine CMSDownloader::Serve(Queue& queue) {
  while (!queue.requests.empty()) {
    // A copy, since it is used after pop_front has destroyed the original.
    const Request request = queue.requests.front();
    // Updates left waiting by earlier requests take effect before the download begins. Their
    // callbacks may stop the downloader, hence the check that follows.
    if (request.immediate) ApplyPendingUpdates(*request.handle);
    if (stopped_) co_return;

    std::optional<Data> data;
    co_await Download(request, data);
    Track("cms.patch_not_attempted", request);
    if (!data) co_await AskServer(request, data);
    if (stopped_) co_return;

    // The request stays in the list while its data is fetched, so that GetCurrentVersion counts
    // it. No wait lies between this and the move to `pending`, so nobody sees the version drop
    // back in between.
    queue.requests.pop_front();
    if (data) {
      queue.pending.push_back({request, std::move(*data)});
    } else {
      ReportFailure(request);
    }
    if (request.immediate) ApplyPendingUpdates(*request.handle);
  }
  // Nothing waits between finding the list empty and this line, so a later request sees the flag
  // cleared and starts a new routine.
  queue.serving = false;
}

// Leaves `data` empty on failure, which sends Serve on to AskServer.
FrameRoutine CMSDownloader::Download(const Request& request, std::optional<Data>& data) {
  ClientProcess& process = online_.Process();
  const std::string url =
      GetCMSURL(TypeOf(*request.handle), request.toVersion, request.configBaseUrl);
  Say(*request.handle, "Getting {} from {}", request.toVersion, url);
  const FrameClock& clock = process.machine.clock;
  const auto start = clock.SinceStart();
  for (int32_t attempt = 0; attempt < kDownloadAttempts; ++attempt) {
    // Measured from the first attempt: a failure after 2 seconds is followed by another try, one
    // after 8 seconds ends the download.
    if (clock.SinceStart() - start > kAtOnce) co_return;
    HttpDownload download(process.machine.downloads, url, kConfigLimits,
                          process.NetworkConfig().trustStore);
    do co_await NextFrame();
    while (!download.IsDone());
    if (!download.Error().empty()) {
      Say(*request.handle, "Download failed: {}", download.Error());
      continue;
    }
    // The routine ends here even if the data can't be unpacked: a file that has arrived isn't
    // fetched again.
    co_await Unpack(request, download.TakeBody(), data);
    if (data) Say(*request.handle, "Received {} from Download", request.toVersion);
    co_return;
  }
}

FrameRoutine CMSDownloader::AskServer(const Request& request, std::optional<Data>& data) {
  Say(*request.handle, "Requesting CMS from RPC");
  const CMSType type = TypeOf(*request.handle);
  const VornServiceResult result =
      GetCMSCommand::CreateAndEnqueue(online_, type, request.toVersion);
  co_await result.Wait();
  if (!result.Response() || !result.Response()->respGetCMS) co_return;

  // A copy, because its fields are moved out below.
  RespGetCMS reply = *result.Response()->respGetCMS;
  std::string packed;
  // The server may send the database as an object or as packed bytes. The object wins when both
  // are there, and it stays inside the reply until Apply takes it out.
  const bool hasObject = WithDatabase(type, reply, [&](auto& object, std::string& bytes, auto) {
    packed = std::move(bytes);
    return static_cast<bool>(object);
  });
  if (hasObject) {
    data.emplace().reply = std::move(reply);
  } else if (!packed.empty()) {
    co_await Unpack(request, std::move(packed), data);
  }
  if (data) Say(*request.handle, "Received {} from GetCMSCommand", request.toVersion);
}

FrameRoutine CMSDownloader::Unpack(const Request& request, std::string packed,
                                   std::optional<Data>& data) {
  Job<std::string> job(online_.Process().machine.threadPool,
                       [type = TypeOf(*request.handle), packed = std::move(packed)] {
                         return UnpackDatabase(type, packed);
                       });
  while (!job.IsDone()) co_await NextFrame();
  // An exception that Take() passes on is logged, and `data` stays empty, as if nothing had come.
  try {
    data = Data{.bytes = job.Take()};
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Config, About(*request.handle, "Unreadable data:"), error);
  }
}

void CMSDownloader::ReportFailure(const Request& request) {
  std::string message = About(*request.handle, "Error getting from GetCMSCommand");
  const CMSType type = TypeOf(*request.handle);
  // A failure of these two is raised as an error of the session; for the other databases a warning
  // in the log is enough.
  if (type == CMSType::GameConfig || type == CMSType::LangConfig) {
    online_.Errors().Throw({.errorCode = kConfigFailed, .debugMessage = std::move(message)});
  } else {
    Logger::WarnCh(LogChannels::Config, message);
  }
  Track("cms.failed", request);
  if (request.onComplete && !stopped_) request.onComplete(false);
}

void CMSDownloader::ApplyPendingUpdates(ConfigHandleBase& handle) {
  // Taken off the list first: a handler of the change may ask for more.
  std::vector<PendingUpdate> updates = std::exchange(queues_[&handle].pending, {});
  if (updates.empty()) return;
  const FrameClock& clock = online_.Process().machine.clock;
  const auto start = clock.SinceStart();
  // With 2, 3 and 4 pending, 4 alone is set. If that fails, all three callers hear false, and 3
  // isn't tried in its place.
  const bool applied = Apply(updates.back());
  for (const PendingUpdate& update : updates) {
    // Asked anew for each call, since the one before may have called Stop().
    if (update.request.onComplete && !stopped_) update.request.onComplete(applied);
  }
  Say(handle, "Application took {} seconds", (clock.SinceStart() - start).count());
}

void CMSDownloader::ApplyAllPendingUpdates() {
  // Callbacks may add queues during this loop: inserting into a std::map leaves its iterators
  // valid, and Stop() empties queues without erasing them.
  for (const auto& [handle, queue] : queues_) ApplyPendingUpdates(*handle);
}

bool CMSDownloader::Apply(PendingUpdate& update) {
  auto& [request, data] = update;
  Say(*request.handle, "Applying {} for {}", data.reply ? "object" : "bytes", request.toVersion);
  try {
    if (data.reply) {
      Config& config = online_.Process().config;
      // AskServer keeps a reply just when it holds this object, so the box isn't empty here. The
      // reply itself stays set after the move, and the tracking below can still ask for it.
      WithDatabase(TypeOf(*request.handle), *data.reply, [&](auto& object, auto&, auto handle) {
        (config.*handle).Set(std::move(*object));
      });
    } else {
      request.handle->SetAndSave(data.bytes);
    }
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Config, About(*request.handle, "Failed to apply:"), error);
    return false;
  }
  Track(data.reply ? "cms.rpc_apply" : "cms.bytes_apply", request);
  return true;
}

void CMSDownloader::Track(const std::string& event, const Request& request) {
  TrackEvent(online_.Context(), event,
             {{"cms_type", std::string(Name(TypeOf(*request.handle)))},
              {"cms_version", request.toVersion},
              {"cms_old_version", request.fromVersion}});
}

}  // namespace vorn
