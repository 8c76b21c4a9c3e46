// The shared upgrades of an alliance. Each project is a level on an upgrade path; members donate to
// it, and once it is complete all of them have its perks.
// No screen shows them yet, or lets a member give.
#pragma once

#include <deque>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/alliance/alliance_project_status.h"
#include "model/notifications/notification_period.h"
#include "records/forward.h"

namespace vorn {

class Alliance;

// A status stays where it is as long as the alliance. Where a pointer is given, null is none.
class AllianceProjects {
 public:
  explicit AllianceProjects(Alliance& alliance) : alliance_(alliance) {}

  bool Loaded() const { return loaded_; }
  void PopulateFromTO(const std::vector<model::AllianceProjectStatusTO>& statuses);  // all of them
  // A project that is completed live gives the alliance its perks and its fame.
  void UpdateFromTO(const model::AllianceProjectStatusTO& to, NotificationPeriod period);
  Event<> projectsUpdated;  // silent until they are loaded

  AllianceProjectStatus* FindStateByTemplateId(std::string_view templateId);
  // Null for a project that the config doesn't have.
  AllianceProjectStatus* FindOrCreateStateByTemplateId(std::string_view templateId);

  // The highest level that the alliance has begun.
  AllianceProjectStatus* GetCurrentStatusByUpgradePath(std::string_view pathId);
  // The level to work on: the current one, the one above it when that is complete, or the first.
  AllianceProjectStatus* FindOrCreateCurrentStatusByUpgradePath(std::string_view pathId);

  struct ProjectStatusPair {
    AllianceProjectStatus* current = nullptr;  // the level that was reached
    AllianceProjectStatus* next = nullptr;     // the one above it
  };
  // One for each upgrade path, in the order of the config.
  std::vector<ProjectStatusPair> GetProjectStatusPairs();

  bool IsComplete(const config::AllianceProjectTemplate& project);
  // The first unfinished level of that project's path.
  AllianceProjectStatus* GetInProgressProjectStatus(const config::AllianceProjectTemplate& project);
  // Whether the user may give to that level now.
  bool IsReadyForDonation(const config::AllianceProjectTemplate& project);

 private:
  AllianceProjectStatus* FindOrCreate(const config::AllianceProjectTemplate* project);
  ProjectStatusPair GetProjectStatusPair(std::string_view pathId);
  void GrantCompletion(const config::AllianceProjectTemplate& project);

  Alliance& alliance_;
  bool loaded_ = false;
  std::deque<AllianceProjectStatus> states_;  // in the order in which they came
  std::vector<Subscription> statusUpdated_;
};

// The config's projects by their upgrade path, all in the order of the config.
std::vector<std::vector<const config::AllianceProjectTemplate*>> GetProjectsByUpgradePath(
    const config::GameConfig& data);

}  // namespace vorn
