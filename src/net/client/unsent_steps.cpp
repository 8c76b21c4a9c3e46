#include "net/client/unsent_steps.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "config/environment/app_config.h"
#include "config/settings/device_settings.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "net/client/authenticator.h"
#include "net/client/batch_call.h"
#include "net/client/errands.h"
#include "net/client/gateway_response.h"
#include "net/client/refusal.h"
#include "net/client/sending_pace.h"
#include "net/client/service_call.h"
#include "net/client/vorn_network.h"
#include "net/online_state.h"
#include "net/transport/frames.h"
#include "system/machine.h"

namespace vorn {
namespace {

using commands::BatchResp;
using commands::RespStatus;
using network::GatewayStatus;

// Frames as they go over the line. Like the preferences it can be read by its owner alone: it holds
// the session's ticket.
constexpr std::string_view kFile = "UnsentSteps.bytes";

constexpr TimeSpan kSilence = std::chrono::seconds(5);

std::vector<VornServiceReq> StepsOf(const NetworkCall& call) {
  return veskel::FromBytes<commands::BatchReq>(call.payload).requests;
}

// By the ticket of that call. Its number is older than any, so that what was kept isn't.
NetworkCall MakePoll(const NetworkCall& call) {
  auto batch = veskel::FromBytes<commands::BatchReq>(call.payload);
  batch.id = 0;
  batch.requests.clear();
  VornServiceReq& poll = batch.requests.emplace_back();
  poll.type = ReqRepType::Poll;
  poll.poll.Ensure();
  NetworkCall made{.header = call.header, .payload = veskel::ToBytes(batch)};
  made.header.tokenid.clear();
  return made;
}

// How a battle has ended, if that step tells it.
const model::BattleResultTO* ResultIn(const VornServiceReq& step) {
  if (step.reqSaveBattle) return step.reqSaveBattle->battleResult.get();
  if (step.saveCampaignBattle) return step.saveCampaignBattle->battleLog.get();
  return step.saveRaid ? step.saveRaid->battleResult.get() : nullptr;
}

NetworkCall MakePing() {
  NetworkCall ping;
  ping.header.service = ping.header.tokenid = "ping";
  return ping;
}

}  // namespace

// The server has looked at the call. Else it still may.
bool UnsentSteps::Answer::IsVerdict() const {
  return reply && reply->status != RespStatus::SERVER_BUSY;
}

bool UnsentSteps::Answer::MayBeForCall() const {
  if (reply || !response) return !reply && hadLine;
  return response->header.status != GatewayStatus::GW_UNDER_MAINTENANCE &&
         response->header.status != GatewayStatus::GW_FORCED_UPGRADE_REQUIRED;
}

UnsentSteps::UnsentSteps(OnlineState& online, const CommandQueue& queue,
                         const Authenticator& authenticator, Errands& errands)
    : online_(online),
      queue_(queue),
      authenticator_(authenticator),
      errands_(errands),
      server_(online.Process().app.Selected().name),
      folder_(online.Process().machine.persistentData.Below(server_)) {}

// ---- This session's ----

void UnsentSteps::BatchLeaves(const NetworkCall& call, CommandQueue::Batch batch) {
  underWay_ = {.call = {.header = call.header, .payload = call.payload},
               .batch = std::move(batch),
               .sendTime = DeviceClock::Now()};
  // A step must never be kept in another batch than the one that it has gone out with: the server
  // would take it twice.
  if (keptCount_ > 0) Keep();
}

bool UnsentSteps::BatchReturns(RespStatus status) {
  if (status == RespStatus::RELOAD || status == RespStatus::SERVER_BUSY) return false;
  underWay_.reset();
  if (status == RespStatus::OK && std::exchange(doubtsTicket_, false)) LoseAll();
  return true;
}

void UnsentSteps::Update() {
  const size_t count = Count();
  const bool isSilent = underWay_ && DeviceClock::Now() - underWay_->sendTime >= kSilence;
  if (isSilent ? count != keptCount_ : count == 0 && keptCount_ > 0) Keep();
}

void UnsentSteps::Keep() {
  if (doubtsTicket_) return;  // this session has none yet
  if (authenticator_.Ticket()) {
    Store(MakeCalls());
    keptCount_ = Count();
  } else if (std::exchange(keptCount_, 0) > 0) {
    Store({});  // they have been refused
  }
}

size_t UnsentSteps::Count() const {
  return static_cast<size_t>(
      std::ranges::count(queue_.Commands(), false, &VornServiceCommand::IsRPC));
}

UnsentSteps::Calls UnsentSteps::MakeCalls() const {
  Calls calls;
  CommandQueue::Batch steps;
  for (const auto& command : queue_.Commands()) {
    if (!command->IsRPC()) steps.push_back(command);
  }
  if (underWay_ && !underWay_->batch.front()->IsRPC()) {  // it may have arrived
    calls.push_back(underWay_->call);
    std::erase_if(steps, [&](const auto& step) { return Contains(underWay_->batch, step); });
  }
  const size_t batchSize = SendingPace(online_.Data().Globals()).batchSize;
  for (size_t i = 0; i < steps.size(); i += batchSize) {
    std::vector<VornServiceReq> requests;
    for (size_t j = i; j < std::min(i + batchSize, steps.size()); ++j) {
      requests.push_back(steps[j]->Req());
    }
    calls.push_back(
        MakeBatchCall(online_, authenticator_.Ticket()->hash, std::move(requests), nullptr));
  }
  return calls;
}

// ---- Where they are kept ----

UnsentSteps::Calls& UnsentSteps::Kept() {
  auto& perServer = online_.Process().unsent;
  if (!perServer.contains(server_)) perServer[server_] = Read();
  return perServer[server_];
}

UnsentSteps::Calls UnsentSteps::Read() {
  Calls calls;
  try {
    FrameSplitter frames;
    frames.Append(folder_.Read(kFile).value_or(""));
    while (const auto body = frames.NextBody()) {
      NetworkRequest request = ReadRequestFrame(*body);
      // A batch with the id of a former one would be taken for old.
      int32_t& lastId = online_.Process().lastBatchId;
      lastId = std::max(lastId, veskel::FromBytes<commands::BatchReq>(request.payload).id);
      calls.push_back({.header = request.header, .payload = std::move(request.payload)});
    }
    if (frames.HasPart()) throw FrameError("The last batch is cut off");
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Comms, "Can't read the steps that were kept:", error);
    folder_.SetAside(kFile);
  }
  return calls;
}

void UnsentSteps::Store(Calls calls) {
  Calls& kept = Kept();
  if (kept.empty() && calls.empty()) return;
  kept = std::move(calls);
  std::string frames;
  for (const NetworkCall& call : kept) frames += WriteRequestFrame(call.header, call.payload);
  try {
    if (kept.empty()) {
      folder_.Delete(kFile);
    } else {
      folder_.WriteDurably(kFile, frames);
    }
  } catch (const std::exception& error) {
    Logger::WarnCh(LogChannels::Comms, "Can't write the steps that are unsent:", error);
  }
}

void UnsentSteps::StoreAllButFirst() {
  Store({std::next(Kept().begin()), Kept().end()});
}

// ---- The next session ----

FrameRoutine UnsentSteps::Send(INetwork& network) {
  network.Pause();  // it would give up over the wait
  bool hasFailed = false;
  while (!Kept().empty()) {
    Answer answer;
    co_await Ask(Kept().front(), answer);
    if (answer.IsVerdict()) {
      Take(*answer.reply);
      hasFailed = false;
      continue;
    }
    if (answer.MayBeForCall()) {
      Answer poll, ping;
      co_await Ask(MakePoll(Kept().front()), poll);
      if (!poll.response && poll.hadLine) co_await Ask(MakePing(), ping);
      const bool isTicketToBlame =
          ping.response && ping.response->header.status == GatewayStatus::GW_OK;
      if (poll.IsVerdict() || isTicketToBlame) {
        if (!std::exchange(hasFailed, !hasFailed)) continue;  // once more
        doubtsTicket_ = isTicketToBlame;
        if (doubtsTicket_) break;
        Logger::WarnCh(LogChannels::Comms, "The servers can't stand the last session's steps");
        for (const VornServiceReq& step : StepsOf(Kept().front())) {
          if (const auto* result = ResultIn(step)) {
            online_.Settings().unsavableBattle.Set(result->battleId);
          }
        }
        Lose(Kept().front());
        StoreAllButFirst();
        continue;
      }
      answer = std::move(poll);
    }
    if (answer.response) {
      ValidateGatewayResponse(online_, answer.response->header);
      ThrowForFailedBatch(online_.Errors(), answer.reply ? &*answer.reply : nullptr);
    }
    co_return network.Disconnect();  // or the login would go out, after which they are refused
  }
  network.Resume();
}

FrameRoutine UnsentSteps::Ask(NetworkCall call, Answer& answer) {
  NetworkConfiguration configuration = online_.Process().NetworkConfig();
  configuration.retryCount = 1;  // he is waiting
  configuration.longestGap = TimeSpan::zero();
  const auto line = online_.Process().makeTransport(configuration);
  bool isLost = false;
  const Subscription onConnected = line->connected.Subscribe([&] { answer.hadLine = true; });
  const Subscription onLost = line->disconnected.Subscribe([&] {
    isLost = true;
    if (line->Info().isToldToWait) answer.hadLine = false;
  });
  // It says who is speaking: an older version might be turned away for good.
  call.header.version = online_.Process().app.appVersion;
  call.onResponse = [&](const NetworkResponse& response) {
    answer.response = response;
    answer.reply = DecodeReply<BatchResp>(response.payload);
    if (response.header.status != GatewayStatus::GW_ACCESS_DENIED) return;
    answer.reply.emplace().status = RespStatus::NOT_AUTHORIZED;  // the ticket has run out
  };
  line->Connect();
  line->Send(std::move(call));
  while (!answer.response && !isLost) co_await NextFrame();
}

// Its news and its live config come again with the login, which may be another player's.
void UnsentSteps::Take(const BatchResp& reply) {
  // Also if it is to reload, for it has done so. Those that follow build on what was refused.
  if (reply.status != RespStatus::OK) return LoseAll();
  DeviceSettings& settings = online_.Settings();
  for (const VornServiceResp& step : reply.responses) {
    using commands::LockAttemptStatus;
    const auto raid = step.saveRaid ? step.saveRaid->lockAttemptStatus : LockAttemptStatus::OK;
    if (raid == LockAttemptStatus::EXPIRED || raid == LockAttemptStatus::ALREADY_LOCKED) {
      settings.untoldRaidRefusal.Set(raid);
    } else if (WasRefused(step) && IsDeed(step.type)) {
      settings.hasUntoldLoss.Set(true);
    }
  }
  settings.Save();
  for (const VornServiceReq& step : StepsOf(Kept().front())) errands_.IsAnswered(step);
  StoreAllButFirst();
}

void UnsentSteps::Lose(const NetworkCall& call) {
  if (!std::ranges::any_of(StepsOf(call), IsDeed, &VornServiceReq::type)) return;
  online_.Settings().hasUntoldLoss.Set(true);
  online_.Settings().Save();
}

void UnsentSteps::LoseAll() {
  Logger::WarnCh(LogChannels::Comms, "The last session's steps were refused");
  for (const NetworkCall& call : Kept()) Lose(call);
  Store({});
}

}  // namespace vorn
