/*
 * Founds an alliance and then tells the server how it is set up. The price is taken while the
 * request is built, and the reply decides what follows: a refund, an error, or the founding on
 * this device. The settings and the flag are queued from that reply, because both commands look at
 * the alliance or role that the founding gives the user.
 */
#include "net/commands/alliance/founding_commands.h"

#include <string>

#include "foundation/random/qv_random.h"
#include "model/alliance/alliance.h"
#include "model/context/analytics.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

void OnAllianceCreated(OnlineState& online, const AllianceCharter& charter,
                       const VornServiceResp& resp) {
  // The price was paid when the request was built, so a refusal has to give it back.
  if (WasRefused(resp)) return RefundAlliance(online.User());
  const commands::RespCreateAlliance* reply = resp.createAlliance.get();
  // A bare id is enough to go on with, and it is all that the made-up reply contains.
  if (!reply || (!reply->alliance && reply->allianceId.empty())) {
    online.Errors().Throw({.errorCode = 11, .debugMessage = "Failed to create alliance"});
    return;
  }
  const Alliance& alliance = FoundAlliance(online.User(), charter, *reply);
  TrackFBEvent(online.Context(), "CreatedAlliance");
  TrackEvent(online.Context(), "alliance.create", {{"alliance_id", alliance.Id()}});
  // FoundAlliance must have run by now: without an alliance this command sends nothing, and the
  // next one is dropped unless the user's role may change the flag.
  UpdateAllianceSettingsCommand::CreateAndEnqueue(online);
  SetAllianceFlagCommand::CreateAndEnqueue(online, charter.flag);
}

VornServiceResp MadeUpFounding(int64_t nowMs) {
  // A time in milliseconds may not fit into 32 bits; the cast keeps the low ones, which will do
  // for a seed.
  QVRandom random(static_cast<int32_t>(nowMs));
  VornServiceResp resp;
  resp.createAlliance.Ensure().allianceId = std::to_string(random.Range(1, 100'000));
  return resp;
}

}  // namespace

VornServiceResult CreateAllianceCommand::Request(OnlineState& online,
                                                 const AllianceCharter& charter) {
  const auto build = [&](VornServiceReq& req) {
    req.createAlliance.Ensure().name = charter.name;
    PayForAlliance(online.User());
  };
  // The charter is copied because the reply can come after the caller's own is gone. `build` holds
  // only references, so it must run before Request returns.
  const auto onResponse = [&online, charter](const VornServiceResp& resp) {
    OnAllianceCreated(online, charter, resp);
  };
  return online.Execute(ReqRepType::CreateAlliance, build,
                        {.onResponse = onResponse,
                         .mockedReply = [&online] { return MadeUpFounding(online.NowMs()); }});
}

void UpdateAllianceSettingsCommand::CreateAndEnqueue(OnlineState& online) {
  const Alliance* alliance = GetUserAlliance(online.Context());
  if (!alliance) return;
  online.Enqueue(ReqRepType::UpdateAllianceSettings, [&](VornServiceReq& req) {
    commands::ReqUpdateAllianceSettings& settings = req.updateAllianceSettings.Ensure();
    settings.type = alliance->info.type;
    settings.motd = alliance->info.motd;
    settings.moto = alliance->info.motto;
  });
  online.FlushASAP();
}

bool SetAllianceFlagCommand::CreateAndEnqueue(OnlineState& online,
                                              const config::AllianceFlag& flag) {
  // The profile is asked for first, so that User() isn't consulted before there is one.
  if (!online.HasProfile() || !online.User().CanChangeAllianceFlag()) return false;
  online.Enqueue(ReqRepType::SetAllianceFlag,
                 [&](VornServiceReq& req) { req.setAllianceFlag.Ensure().flag = flag; });
  online.FlushASAP();
  return true;
}

}  // namespace vorn
