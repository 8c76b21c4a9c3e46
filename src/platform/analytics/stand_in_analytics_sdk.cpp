/*
 * Turns calls into JSON lines in one text, which an upload appends to the output file and a pause
 * or quit saves to the spool. The first Init takes the spool's lines back into the queue, so they
 * go out with the next upload. A record carries the user and time of its making, so lines of
 * several players can share the queue.
 */
#include "platform/analytics/stand_in_analytics_sdk.h"

#include <nlohmann/json.hpp>

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"

namespace vorn {

void StandInAnalyticsSdk::Init(const Setup& setup) {
  // Must come before userId_ is set, since that is what IsInitialised looks at. For a later player
  // the queue stays, and the spool isn't read into it again.
  if (!IsInitialised()) {
    queue_ = TextOf(spool_.Load(), "lines");
    spoolHoldsSome_ = !queue_.empty();
  }
  userId_ = setup.userId;
  Queue("start", {{"game", setup.gameId}, {"appVersion", setup.appVersion}});
}

void StandInAnalyticsSdk::NamedEvent(const std::string& name,
                                     const AnalyticsParameters& parameters) {
  Queue("event", {{"name", name}, {"parameters", parameters}});
}

void StandInAnalyticsSdk::Purchase(const std::string& item, const std::string& currencyType,
                                   int32_t currencyQuant, int32_t itemQuant) {
  Queue("purchase", {{"item", item},
                     {"currency", currencyType},
                     {"price", currencyQuant},
                     {"quantity", itemQuant}});
}

void StandInAnalyticsSdk::Iap(int32_t quantity, const std::string& productId, double productPrice,
                              const std::string& currency) {
  Queue("iap", {{"item", productId},
                {"currency", currency},
                {"price", productPrice},
                {"quantity", quantity}});
}

void StandInAnalyticsSdk::UserUpdate(const AnalyticsParameters& userParams) {
  Queue("user", {{"parameters", userParams}});
}

// It sends no push messages, and so has no reason to keep the token.
void StandInAnalyticsSdk::RegistrationIdReceived(const std::string&) {
  Queue("registration", {});
}

void StandInAnalyticsSdk::SendQueuedEvents() {
  if (queue_.empty()) return;
  Answer([this](bool succeeded) {
    // The queue is read when the answer comes, so records added since the request go along. After
    // a failure they stay for the next upload.
    if (!succeeded || !Append(queue_)) return;
    queue_.clear();
    // Otherwise the next run would load lines that have been uploaded and send them again.
    if (spoolHoldsSome_) SaveQueue();
  });
}

void StandInAnalyticsSdk::ApplicationPaused() {
  Queue("pause", {});
  SaveQueue();
}

void StandInAnalyticsSdk::ApplicationResumed() {
  Queue("resume", {});
}

void StandInAnalyticsSdk::ApplicationQuit() {
  Queue("quit", {});
  SaveQueue();
}

void StandInAnalyticsSdk::Queue(const std::string& type, nlohmann::json record) {
  constexpr size_t kMaxQueuedBytes = 4 << 20;
  // Checked before adding, so the queue can exceed 4,194,304 bytes by the last record.
  if (queue_.size() > kMaxQueuedBytes) {
    return Logger::WarnCh(LogChannels::Analytics, "The queue is full: dropped a record of", type);
  }
  // An event without fields comes as null, which this first assignment makes an object.
  record["type"] = type;
  record["user"] = userId_;
  record["time"] = DateTimeToUnixMs(DeviceClock::Now());
  queue_ += Line(record);
}

void StandInAnalyticsSdk::SaveQueue() {
  if (spool_.Save({{"lines", queue_}})) spoolHoldsSome_ = !queue_.empty();
}

}  // namespace vorn
