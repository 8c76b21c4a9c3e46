// What the members of an alliance build together: they give to a project, and once it is complete
// its perks are everybody's.
#include <algorithm>

#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_effects.h"

namespace vorn {
namespace {

using model::AllianceProjectDonationTO;
using model::AllianceProjectStatusTO;

// Requests about alliance projects work on the alliance record that the players share. A gift is
// charged to the giver, added to the project's total and to his own entry in it, and then
// announced to the alliance. Once the total reaches the cost, the project is completed, which
// hands its perks and levels to the alliance and is announced as well. Skipping a cooldown clears
// the time in the giver's entry, and listing copies the entries out. Entries for projects and
// givers come into being on first use, so the handlers needn't prepare them.
template <class Entry, class Id>
Entry& FindOrAdd(std::vector<Entry>& entries, Id Entry::*id, const Id& wanted) {
  Entry* known = Find(entries, [&](const Entry& entry) { return entry.*id == wanted; });
  if (known) return *known;
  // The vector may move its entries when it grows, so references got earlier from the same vector
  // must not be used after this.
  entries.emplace_back().*id = wanted;
  return entries.back();
}

AllianceProjectDonationTO& DonationOf(AllianceProjectStatusTO& project, const std::string& clide) {
  return FindOrAdd(project.donations, &AllianceProjectDonationTO::clide, clide);
}

void TellAlliance(ServedPlayer& player, const gateway::AllianceRecord& alliance,
                  commands::NotificationTO notification) {
  Tell(player, {.notification = std::move(notification), .allianceId = alliance.info->id});
}

// Its perks take the place of those of the level below.
void Complete(ServedPlayer& player, gateway::AllianceRecord& alliance,
              const config::AllianceProjectTemplate& project, AllianceProjectStatusTO& status) {
  // Contribute checks this flag, so perks and levels are granted once. It is set before the status
  // is copied for the news, which therefore shows the project as completed.
  status.completed = true;
  model::AllianceTO& info = *alliance.info;
  if (const auto* below = GetPreviousLevel(player.Data(), project)) {
    // Erased before the new perks go in: the other way round, a perk that both levels have would
    // be lost.
    std::erase_if(info.perkIds, [&](const auto& id) { return Contains(below->perks_id, id); });
  }
  info.perkIds.insert(info.perkIds.end(), project.perks_id.begin(), project.perks_id.end());
  // A level below 1 counts as 1: with famePoints of 3, level 0 becomes 4 and level 5 becomes 8.
  info.level = std::max(info.level, 1) + static_cast<int32_t>(project.famePoints);
  // Grows with every completion, even if the clock stands still or lags: 1000 becomes 1001 when it
  // is 900 now, but 5000 when it is 5000.
  info.modifyTime = std::max<uint64_t>(info.modifyTime + 1, player.nowMs);

  // A copy, so that the list of perks goes out with the news without being kept in the project's
  // own status.
  AllianceProjectStatusTO news = status;
  news.currentPerkIds = info.perkIds;
  TellAlliance(player, alliance,
               {.type = commands::NotificationType::ProjectStatus, .projectStatus = news});
}

// The client has paid already, whatever has become of the alliance or the project meanwhile.
void Contribute(ServedPlayer& player, const commands::ReqContributeToAllianceProject& gift) {
  const auto* found = player.Data().GetAllianceProjectById(gift.projectTemplateId);
  // A negative gift would lower the totals, so it ends here, before anything is paid. Zero passes.
  if (!found || gift.amount < 0) return;
  const config::AllianceProjectTemplate& project = *found;
  PayProjectContribution(player.User(), project, gift.amount);
  const bool mustWait = player.User().Context().device.resolve(
      player.Data().Features().allianceProjectContributionsCooldown);
  const std::string name = player.Store().profile->name;
  const Membership own = FindMembership(player);
  if (!own) return;

  // Stays valid when DonationOf adds an entry below, since that grows the list inside this status
  // and not the alliance's list of projects.
  AllianceProjectStatusTO& status =
      FindOrAdd(own.alliance->projects, &AllianceProjectStatusTO::projectTemplateId, project.id);
  AllianceProjectDonationTO& donation = DonationOf(status, player.Clide());
  // Added in 64 bits, so that the sum can't overflow before Saturate fits it to the field.
  status.totalDonated = Saturate(int64_t{status.totalDonated} + gift.amount);
  donation.donated = Saturate(int64_t{donation.donated} + gift.amount);
  donation.playerName = name;
  donation.lastDonationTimestamp = player.nowMs;
  // This is when the waiting began, not when it ends. Without a cooldown the earlier value stays.
  if (mustWait) donation.cooldownTimestamp = player.nowMs;
  const commands::AllianceProjectDonationNotifcationTO news{.projectTemplateId = project.id,
                                                            .playerDonated = donation.donated,
                                                            .clide = player.Clide(),
                                                            .totalDonated = status.totalDonated,
                                                            .playerName = name};
  // Goes out before a completion does, so the news of the deciding gift precedes that of the
  // finished project. It carries the new totals, not the size of the gift.
  TellAlliance(player, *own.alliance,
               {.type = commands::NotificationType::ProjectDonation, .projectDonation = news});
  // A project without a required resource costs 0, so its first contribution completes it.
  const int32_t required = project.resourceRequired ? project.resourceRequired->amount : 0;
  // With 1000 required and 900 given, a gift of 150 completes it at 1050, and the surplus stays in
  // the total. Later gifts still count but complete nothing.
  if (!status.completed && status.totalDonated >= required) {
    Complete(player, *own.alliance, project, status);
  }
}

void SkipCooldown(ServedPlayer& player, const commands::ReqPayToSkipProjectDonation& skip) {
  // Booked before the membership is looked up, so it also counts for one who has left his
  // alliance.
  if (skip.spent) ApplySkipProjectCooldown(player.User(), skip.projectTemplateId, *skip.spent);
  const Membership own = FindMembership(player);
  if (!own) return;
  for (AllianceProjectStatusTO& project : own.alliance->projects) {
    if (project.projectTemplateId != skip.projectTemplateId) continue;
    // Adds an entry for him if he has none in this project. A project that the alliance has no
    // status for isn't created.
    DonationOf(project, player.Clide()).cooldownTimestamp = 0;
  }
}

commands::RespGetAllianceProjects ListProjects(ServedPlayer& player,
                                               const commands::ReqGetAllianceProjects& question) {
  commands::RespGetAllianceProjects reply;
  const auto* alliance = FindAlliance(player.society, question.allianceId);
  if (!alliance) return reply;
  for (const AllianceProjectStatusTO& project : alliance->projects) {
    // Without an id all of the alliance's projects are listed. One that has no status yet is
    // missing from the reply, not shown with zeros.
    if (question.projectTemplateId.empty() ||
        question.projectTemplateId == project.projectTemplateId) {
      reply.projects.push_back(project);
    }
  }
  return reply;
}

}  // namespace

void AddProjectOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::GetAllianceProjects, &Req::getAllianceProjects,
                    &Resp::getAllianceProjects, ListProjects);
  // Audit takes handlers that return nothing, while Answer above puts what its handler returns
  // into the named member of the response.
  operations.Audit(ReqRepType::ContributeToAllianceProject, &Req::contributeToAllianceProject,
                   Contribute);
  operations.Audit(ReqRepType::PayToSkipProjectDonation, &Req::payToSkipProjectDonation,
                   SkipCooldown);
}

}  // namespace vorn
