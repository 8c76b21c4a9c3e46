/*
 * Looks up other players and the user's rank as a collector, and sends complaints. A visit's reply
 * stays with the caller, who hands the result of Request to MakeWorldSetup; online times and the
 * collections overview are stored by their callbacks. The three lookups bring a made-up reply for
 * mocked play, the complaints do not. Callbacks check the optional parts of a reply, so an
 * incomplete one leaves the model as it was.
 */
#include "net/commands/players/lookup_commands.h"

#include "model/alliance/alliance.h"
#include "model/collections/player_collections.h"
#include "net/online_state.h"
#include "sim/battle/setups/visits/visit_world_setup.h"

namespace vorn {
namespace {

// Writes out the user's own profile, whatever id was asked for.
VornServiceResp MadeUpVisit(const UserProfile& user) {
  VornServiceResp resp;
  resp.visitPlayer.Ensure().player = user.PopulateToTO();
  return resp;
}

// Of the members that mocked play makes up.
VornServiceResp MadeUpOnlineTimes(int64_t nowMs) {
  VornServiceResp resp;
  // Ids run from "0" to "29", each seen 30 seconds before the one in front: "4" two minutes ago,
  // "29" fourteen and a half.
  for (int64_t i = 0; i < 30; ++i) {
    resp.onlineStatus.Ensure().onlineStatus.push_back(
        {.clide = std::to_string(i), .timestamp = nowMs - i * 30'000});
  }
  return resp;
}

// Depends on nothing but constants, so it can be passed as the mocked reply without a lambda.
VornServiceResp MadeUpCollectionsOverview() {
  VornServiceResp resp;
  model::CollectionsOverviewTO& overview =
      resp.collectionsOverview.Ensure().collectionsOverview.Ensure();
  overview.points = 12345;
  overview.worldRank = 365;
  overview.allianceRank = 2;
  return resp;
}

}  // namespace

VornServiceResult GetPlayerCommand::Request(OnlineState& online, const std::string& clide) {
  return online.Execute(ReqRepType::VisitPlayer,
                        [&](VornServiceReq& req) { req.visitPlayer.Ensure().clide = clide; },
                        {.mockedReply = [&online] { return MadeUpVisit(online.User()); }});
}

std::unique_ptr<VisitWorldSetup> GetPlayerCommand::MakeWorldSetup(OnlineState& online,
                                                                  const VornServiceResult& result,
                                                                  bool canHaveUpgradingState) {
  const VornServiceResp* resp = result.Response();
  // No response, no body and no player all end as the same null. The pointer reaches into
  // `result`, which must stay alive while the setup is created.
  const auto* player = resp && resp->visitPlayer ? resp->visitPlayer->player.get() : nullptr;
  auto setup = VisitWorldSetup::Create(online.Host(), player);
  // Create may give null, which is passed on to the caller.
  if (setup) setup->canHaveUpgradingState = canHaveUpgradingState;
  return setup;
}

VornServiceResult GetOnlineStatusCommand::Request(OnlineState& online, Alliance& alliance) {
  // Stamped on asking, not on the answer, so a request that fails counts as a fetch too.
  alliance.Members().lastOnlineStatusFetch = online.Context().Now();
  // Holds the alliance weakly: it may be gone before the reply comes, which is then dropped. If
  // the user has changed alliance meanwhile, the times still go to the one that was asked about.
  const auto onResponse = [handle = alliance.Handle()](const VornServiceResp& resp) {
    const auto asked = handle.lock();
    if (asked && resp.onlineStatus) {
      asked->Members().PopulateOnlineStatus(resp.onlineStatus->onlineStatus);
    }
  };
  return online.Execute(ReqRepType::OnlineStatus,
                        [](VornServiceReq& req) { req.onlineStatus.Ensure(); },
                        {.onResponse = onResponse,
                         .mockedReply = [&online] { return MadeUpOnlineTimes(online.NowMs()); }});
}

void CollectionsOverviewCommand::Enqueue(OnlineState& online) {
  const auto onResponse = [&online](const VornServiceResp& resp) {
    // Both the body and the overview inside it may be missing.
    if (!resp.collectionsOverview || !resp.collectionsOverview->collectionsOverview) return;
    online.User().Collections().SetOverview(*resp.collectionsOverview->collectionsOverview);
  };
  online.Enqueue(ReqRepType::CollectionsOverview,
                 [](VornServiceReq& req) { req.collectionsOverview.Ensure(); },
                 {.onResponse = onResponse, .mockedReply = MadeUpCollectionsOverview});
}

void ReportOffenceCommand::ReportPlayer(OnlineState& online, const std::string& clide,
                                        commands::ReportReason reason,
                                        const commands::NotificationTO* srcNotification) {
  online.Enqueue(ReqRepType::ReportOffence, [&](VornServiceReq& req) {
    commands::ReqReportOffence& report = req.reportOffence.Ensure();
    report.reason = reason;
    report.clide = clide;
    // Copied into the report, so the caller's notification is needed only until the request is
    // built.
    if (srcNotification) report.reportedMessage = *srcNotification;
  });
}

void ReportOffenceCommand::ReportAllianceName(OnlineState& online, const std::string& allianceId) {
  online.Enqueue(ReqRepType::ReportOffence, [&](VornServiceReq& req) {
    // Shares its request type with reports on players; the reason and the alliance's id set it
    // apart, and `clide` stays unset. Ensure() has to come first, as the next line reaches through
    // the pointer.
    req.reportOffence.Ensure().reason = commands::ReportReason::OffensiveAllianceName;
    req.reportOffence->allianceId = allianceId;
  });
}

}  // namespace vorn
