/*
 * Fetches an alliance's projects, gives resources to them and pays to skip the wait between gifts.
 * Gifts of the player and automatic completions share Contribute, which takes the resources while
 * the request is built and returns them if it is refused. A fetched list is stored first and then
 * searched for projects that can be completed without a gift, each of which sends a contribution
 * of zero.
 */
#include "net/commands/alliance/project_commands.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/random/qv_random.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_effects.h"
#include "model/alliance/alliance_projects.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

// The first paths are under way at these places in their lists of levels.
VornServiceResp MadeUpProjects(const GameData& data) {
  constexpr size_t kPlaces[] = {2, 1, 3, 1, 1};
  constexpr size_t kEnough = 6;
  // Each path is a list of levels in order. With five paths that are long enough, the first three
  // give a project under way and a completed one each, which makes six, and the loop stops there.
  const auto paths = GetProjectsByUpgradePath(data);
  QVRandom random;
  VornServiceResp resp;
  std::vector<model::AllianceProjectStatusTO>& projects =
      resp.getAllianceProjects.Ensure().projects;
  for (size_t i = 0; i < std::min(paths.size(), std::size(kPlaces)); ++i) {
    // A shorter path is taken at its last level: place 3 in a path of two levels becomes 1. The
    // path must have at least one level, because size() - 1 would wrap round on an empty one.
    const size_t place = std::min(kPlaces[i], paths[i].size() - 1);
    const config::AllianceProjectTemplate& project = *paths[i][place];
    const int32_t required = project.resourceRequired ? project.resourceRequired->amount : 0;
    // The product is taken in double, since a float can't hold every whole amount above
    // 16'777'216, and the cast drops the fraction.
    projects.push_back(
        {.projectTemplateId = project.id,
         .totalDonated = static_cast<int32_t>(required * double{random.GetFloat()})});
    // Only the level just before is listed as completed: for place 2 that is the one at 1, and the
    // one at 0 is left out.
    if (place > 0) {
      projects.push_back({.projectTemplateId = paths[i][place - 1]->id, .completed = true});
    }
    // Tested after a whole path has been added, so a count of five can still grow to seven.
    if (projects.size() >= kEnough) break;
  }
  return resp;
}

VornServiceResult Contribute(OnlineState& online, const config::AllianceProjectTemplate& project,
                             int32_t amount, int64_t contributionTime,
                             std::function<void(const VornServiceResp&)> onResponse) {
  const auto build = [&](VornServiceReq& req) {
    commands::ReqContributeToAllianceProject& gift = req.contributeToAllianceProject.Ensure();
    gift.projectTemplateId = project.id;
    gift.amount = amount;
    gift.contributionTime = contributionTime;
    PayProjectContribution(online.User(), project, amount);
  };
  // The project is held by reference until the reply, so the template must outlive the request.
  // The amount is copied, as it is what a refund gives back.
  const auto settle = [&online, &project, amount,
                       onResponse = std::move(onResponse)](const VornServiceResp& resp) {
    // An automatic completion gives zero and a project may ask for no resource; in both cases
    // there is nothing to return.
    if (WasRefused(resp) && amount > 0 && project.resourceRequired) {
      online.User().resources.Add(project.resourceRequired->type, amount);
    }
    // This runs after a refusal too, once the refund is made, so the handler must look at the
    // reply if the outcome matters to it.
    if (onResponse) onResponse(resp);
  };
  return online.Execute(ReqRepType::ContributeToAllianceProject, build,
                        {.onResponse = settle, .curtain = true});
}

// Those on which the user's alliance works now.
void CompleteFreeProjects(OnlineState& online, Alliance& alliance) {
  // The list may be that of another alliance, or the user may have left since he asked.
  // Contributions are made only for his own.
  if (online.User().GetAlliance() != &alliance) return;
  for (const auto& [current, next] : alliance.Projects().GetProjectStatusPairs()) {
    // A pair may have no next project, and then there is nothing to complete.
    if (next) ContributeToAllianceProjectCommand::TryAutoComplete(online, *next);
  }
}

}  // namespace

VornServiceResult GetAllianceProjectsCommand::Request(OnlineState& online, Alliance& alliance,
                                                      const std::string& projectTemplateId) {
  const auto build = [&](VornServiceReq& req) {
    commands::ReqGetAllianceProjects& question = req.getAllianceProjects.Ensure();
    question.allianceId = alliance.Id();
    question.projectTemplateId = projectTemplateId;
    // A leaderboard is asked for only when a project is named.
    question.leaderboard = !projectTemplateId.empty();
  };
  const auto onResponse = [&online, handle = alliance.Handle()](const VornServiceResp& resp) {
    const auto asked = handle.lock();
    if (!asked || !resp.getAllianceProjects || WasRefused(resp)) return;
    // The statuses must be filled in first, because the automatic completion below works on those
    // of the new list.
    asked->Projects().PopulateFromTO(resp.getAllianceProjects->projects);
    CompleteFreeProjects(online, *asked);
  };
  return online.Execute(ReqRepType::GetAllianceProjects, build,
                        {.onResponse = onResponse,
                         .mockedReply = [&online] { return MadeUpProjects(online.Data()); }});
}

VornServiceResult ContributeToAllianceProjectCommand::Request(
    OnlineState& online, const config::AllianceProjectTemplate& project, int32_t amount,
    int64_t contributionTime) {
  return Contribute(online, project, amount, contributionTime, {});
}

std::optional<VornServiceResult> ContributeToAllianceProjectCommand::TryAutoComplete(
    OnlineState& online, AllianceProjectStatus& status) {
  // No value means that no request was sent, so the caller has nothing to wait for.
  if (!status.TakeAutoComplete()) return std::nullopt;
  // Offline the zero donation is recorded at once. It too returns no value, though the status has
  // changed.
  if (online.Mocked()) {
    status.AddMyDonation(0);
    return std::nullopt;
  }
  // The user's alliance is the registry's, so the status lasts as long as the session.
  return Contribute(online, status.Template(), 0, online.NowMs(),
                    [&status](const VornServiceResp&) { status.AddMyDonation(0); });
}

void PayToSkipAllianceProjectCooldownCommand::CreateAndEnqueue(
    OnlineState& online, const config::AllianceProjectTemplate& project,
    const config::Resource& paid, int32_t secsToFinish) {
  // The price is paid and the wait skipped as the request is built. Nothing here handles a refusal
  // or flushes the queue.
  online.Enqueue(ReqRepType::PayToSkipProjectDonation, [&](VornServiceReq& req) {
    commands::ReqPayToSkipProjectDonation& skip = req.payToSkipProjectDonation.Ensure();
    skip.projectTemplateId = project.id;
    skip.spent = paid;
    skip.secsToFinish = secsToFinish;
    ApplySkipProjectCooldown(online.User(), project.id, paid);
  });
}

}  // namespace vorn
