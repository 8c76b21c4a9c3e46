// Brings a newer version of a config database: from the content server, and when that fails from
// the game service. Each database is served one request at a time, different ones side by side.
// A session has one, which fills OnlinePorts::requestCMSUpdate.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "records/net/base_ops.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class ConfigHandleBase;
class OnlineState;

std::string GetCMSURL(commands::ReqGetCMS::CMSType type, std::string_view version,
                      std::string_view configBaseUrl);

class CMSDownloader {
 public:
  using OnComplete = std::function<void(bool applied)>;

  explicit CMSDownloader(OnlineState& online);  // which outlives it

  // `onComplete` may be empty, and may ask for another update or stop the downloader. Without
  // `applyImmediately` the data waits for ApplyPendingUpdates.
  void RequestCMSUpdate(ConfigHandleBase& handle, std::string newVersion, std::string configBaseUrl,
                        OnComplete onComplete, bool applyImmediately = true);

  // Only the newest is applied; those who asked for the earlier ones hear its outcome.
  void ApplyPendingUpdates(ConfigHandleBase& handle);
  void ApplyAllPendingUpdates();  // nobody needs it yet

  // The one that it will have when all that was asked for has come.
  std::string GetCurrentVersion(ConfigHandleBase& handle) const;

  // For good: nothing more is applied, and nobody is called.
  void Stop();

 private:
  struct Request {
    ConfigHandleBase* handle;
    std::string configBaseUrl;
    std::string fromVersion;
    std::string toVersion;
    OnComplete onComplete;
    bool immediate;
  };
  // Bytes that are known to decode, or the database itself in a reply.
  struct Data {
    std::string bytes;
    std::optional<commands::RespGetCMS> reply;
  };
  struct PendingUpdate {
    Request request;
    Data data;
  };
  struct Queue {
    std::deque<Request> requests;  // the first is being served
    std::vector<PendingUpdate> pending;
    bool serving = false;
  };

  FrameRoutine Serve(Queue& queue);
  FrameRoutine Download(const Request& request, std::optional<Data>& data);
  FrameRoutine AskServer(const Request& request, std::optional<Data>& data);
  FrameRoutine Unpack(const Request& request, std::string packed, std::optional<Data>& data);
  void ReportFailure(const Request& request);
  bool Apply(PendingUpdate& update);
  void Track(const std::string& event, const Request& request);

  OnlineState& online_;
  std::map<ConfigHandleBase*, Queue> queues_;
  bool stopped_ = false;
  RoutineOwner routines_;
};

}  // namespace vorn
