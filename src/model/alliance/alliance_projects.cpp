/*
 * Keeps a status for each project level that the server reported or that somebody asked for, and
 * works out from them where the alliance stands on each upgrade path. Statuses are made in
 * FindOrCreate alone, which looks for a known one first and passes its updates on. Only a status
 * that arrives live and complete leads to GrantCompletion, which changes the alliance's perks and
 * fame. Asking for the next level can itself add a status, so several of the lookups change
 * states_.
 */
#include "model/alliance/alliance_projects.h"

#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn {

using config::AllianceProjectTemplate;

namespace {

const AllianceProjectTemplate* GetLowestProjectLevel(const GameData& data,
                                                     std::string_view pathId) {
  const AllianceProjectTemplate* lowest = nullptr;
  for (const AllianceProjectTemplate& project : data.allianceProjects) {
    if (project.upgradePath_id != pathId) continue;
    // The config may list levels in any order. Null comes back when no project is on the path.
    if (!lowest || project.level < lowest->level) lowest = &project;
  }
  return lowest;
}

}  // namespace

void AllianceProjects::PopulateFromTO(const std::vector<model::AllianceProjectStatusTO>& statuses) {
  // Passed as AtSync, so that projects found complete while loading don't grant their perks and
  // fame here.
  for (const auto& status : statuses) UpdateFromTO(status, NotificationPeriod::AtSync);
  // Set after the loop: on the first load the single updates stay silent, and listeners hear one
  // event when all statuses are in.
  loaded_ = true;
  projectsUpdated.Raise();
}

void AllianceProjects::UpdateFromTO(const model::AllianceProjectStatusTO& to,
                                    NotificationPeriod period) {
  AllianceProjectStatus* status = FindOrCreateStateByTemplateId(to.projectTemplateId);
  if (!status) {
    Logger::WarnCh(LogChannels::Alliance, "Ignoring unknown project", to.projectTemplateId);
    return;
  }
  // Has to come before the check below, since Complete() reads what this fills in.
  status->PopulateFromTO(to);
  if (period == NotificationPeriod::Live && status->Complete()) {
    GrantCompletion(status->Template());
  } else {
    Logger::Warn(LogChannels::Alliance, "No complete live upgrade");
  }
}

void AllianceProjects::GrantCompletion(const AllianceProjectTemplate& project) {
  // The perks of a level replace those of the level below. They are removed first, so that a perk
  // found on both levels is there at the end.
  if (const auto* below = GetPreviousLevel(alliance_.Context().Data(), project)) {
    for (const config::PerkTemplate* perk : below->perks()) alliance_.Perks().Remove(perk);
  }
  for (const config::PerkTemplate* perk : project.perks()) alliance_.Perks().Add(perk);
  alliance_.IncreaseFame(static_cast<int32_t>(project.famePoints));
}

AllianceProjectStatus* AllianceProjects::FindStateByTemplateId(std::string_view templateId) {
  return Find(states_, [templateId](const AllianceProjectStatus& status) {
    return status.Template().id == templateId;
  });
}

AllianceProjectStatus* AllianceProjects::FindOrCreateStateByTemplateId(
    std::string_view templateId) {
  return FindOrCreate(alliance_.Context().Data().GetAllianceProjectById(templateId));
}

// Accepts null and hands it back, so that callers can pass on the result of a config lookup, such
// as the level above the top one, without a check.
AllianceProjectStatus* AllianceProjects::FindOrCreate(const AllianceProjectTemplate* project) {
  if (!project) return nullptr;
  if (AllianceProjectStatus* known = FindStateByTemplateId(project->id)) return known;
  // The deque leaves its elements in place as it grows, which keeps the pointers given out here
  // valid.
  AllianceProjectStatus& status = states_.emplace_back(alliance_.Context(), *project);
  statusUpdated_.push_back(status.updated.Subscribe([this] {
    if (loaded_) projectsUpdated.Raise();
  }));
  return &status;
}

// Goes by level, not by the order in which the statuses came. A status that was made only because
// somebody asked for that level counts too.
AllianceProjectStatus* AllianceProjects::GetCurrentStatusByUpgradePath(std::string_view pathId) {
  AllianceProjectStatus* highest = nullptr;
  for (AllianceProjectStatus& status : states_) {
    if (status.Template().upgradePath_id != pathId) continue;
    if (!highest || status.Template().level > highest->Template().level) highest = &status;
  }
  return highest;
}

AllianceProjectStatus* AllianceProjects::FindOrCreateCurrentStatusByUpgradePath(
    std::string_view pathId) {
  const GameData& data = alliance_.Context().Data();
  AllianceProjectStatus* current = GetCurrentStatusByUpgradePath(pathId);
  if (!current) return FindOrCreate(GetLowestProjectLevel(data, pathId));
  // With level 1 complete this makes a status for level 2 and returns it; the next call finds
  // level 2 as the current one and returns the same. When the top level is complete there is no
  // next one, and it stays the answer.
  const auto* next = current->Complete() ? GetNextLevel(data, current->Template()) : nullptr;
  return next ? FindOrCreate(next) : current;
}

std::vector<AllianceProjects::ProjectStatusPair> AllianceProjects::GetProjectStatusPairs() {
  std::vector<ProjectStatusPair> pairs;
  for (const auto& levels : GetProjectsByUpgradePath(alliance_.Context().Data())) {
    // Taking the first level is allowed because GetProjectsByUpgradePath makes no empty groups.
    pairs.push_back(GetProjectStatusPair(levels.front()->upgradePath_id));
  }
  return pairs;
}

// On a path with levels 1 to 3: nothing begun gives none and 1; level 1 complete gives 1 and 2;
// level 2 unfinished also gives 1 and 2; level 3 complete gives 3 and none. So the status that a
// first call adds for the next level doesn't change the answer of a second call.
AllianceProjects::ProjectStatusPair AllianceProjects::GetProjectStatusPair(
    std::string_view pathId) {
  const GameData& data = alliance_.Context().Data();
  AllianceProjectStatus* highest = GetCurrentStatusByUpgradePath(pathId);
  if (!highest) return {nullptr, FindOrCreate(GetLowestProjectLevel(data, pathId))};
  if (highest->Complete()) return {highest, FindOrCreate(GetNextLevel(data, highest->Template()))};

  AllianceProjectStatus* below = FindOrCreate(GetPreviousLevel(data, highest->Template()));
  // `below` is null when the highest status is on the first level. A status that was only just
  // made for it is incomplete and is logged as well; the pair is returned all the same.
  if (below && !below->Complete()) {
    Logger::WarnCh(LogChannels::Alliance, "Project", below->Template().id,
                   "should have been complete as", highest->Template().id, "is the current state!");
  }
  return {below, highest};
}

bool AllianceProjects::IsComplete(const AllianceProjectTemplate& project) {
  const AllianceProjectStatus* status = FindStateByTemplateId(project.id);
  // A project without a status counts as not complete.
  return status && status->Complete();
}

// Looks only at statuses that exist and makes none, so a path that isn't begun gives null, as does
// one whose known levels are all complete.
AllianceProjectStatus* AllianceProjects::GetInProgressProjectStatus(
    const AllianceProjectTemplate& project) {
  return Find(states_, [&project](const AllianceProjectStatus& status) {
    return status.Template().upgradePath_id == project.upgradePath_id && !status.Complete();
  });
}

bool AllianceProjects::IsReadyForDonation(const AllianceProjectTemplate& project) {
  const ModelContext& context = alliance_.Context();
  const AllianceProjectStatus* status = GetInProgressProjectStatus(project);
  if (!status || !context.user || !status->EvaluatePredicate()) return false;
  const auto* mine = status->FindDonation(context.user->clide);
  // The full cooldown must have passed: with 60 seconds, the user has to wait at exactly 60 and
  // may give at 61. A timestamp of 0, as EndMyCooldown sets it, lies in 1970 and so has long run
  // out.
  return !mine || context.Now() - UnixMsToDateTime(mine->cooldownTimestamp) >
                      std::chrono::seconds(project.cooldownSeconds);
}

// Projects listed as A1, B1, A2 give the groups A1, A2 and B1. The pointers lead into `data` and
// are good only as long as it is.
std::vector<std::vector<const AllianceProjectTemplate*>> GetProjectsByUpgradePath(
    const config::GameConfig& data) {
  std::vector<std::vector<const AllianceProjectTemplate*>> paths;
  for (const AllianceProjectTemplate& project : data.allianceProjects) {
    // Every group gets its first project as soon as it is made, which levels.front() relies on.
    auto* path = Find(paths, [&project](const auto& levels) {
      return levels.front()->upgradePath_id == project.upgradePath_id;
    });
    (path ? *path : paths.emplace_back()).push_back(&project);
  }
  return paths;
}

}  // namespace vorn
