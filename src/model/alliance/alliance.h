// An alliance, which the player's texts call a kingdom. The registry has one object for each and
// keeps it current; a snapshot is a copy of somebody's own, for showing it once.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "model/alliance/alliance_contest_history.h"
#include "model/alliance/alliance_info.h"
#include "model/alliance/alliance_members.h"
#include "model/profile/perks_collection.h"

namespace vorn {

class AllianceProjects;
class ModelContext;

class Alliance {
 public:
  Alliance(ModelContext& context, std::string id, std::string name);
  static std::unique_ptr<Alliance> MakeSnapshot(ModelContext& context, const model::AllianceTO& to);
  ~Alliance();
  Alliance(const Alliance&) = delete;
  Alliance& operator=(const Alliance&) = delete;

  // For what comes later, such as a reply: it reads as empty once the alliance is gone.
  std::weak_ptr<Alliance> Handle() const { return handle_; }
  ModelContext& Context() const { return context_; }

  // An older record than the last one changes nothing. Perks are only ever added.
  void PopulateFromTO(const model::AllianceTO& to);
  // As others may see it: without its perks.
  model::AllianceTO PopulateToTO() const;

  const std::string& Id() const { return id_; }
  const std::string& Name() const { return name_; }
  int32_t NameId() const { return nameId_; }  // tells namesakes apart; 0 or less: none
  std::string UniqueName() const;             // "Amber Hall#3"

  // As the last record had it, whereas that of `info` never falls.
  int32_t Level() const { return level_; }
  void IncreaseFame(int32_t famePoints);

  AllianceInfo info;
  AllianceContestHistory warHistory;
  PerksCollection& Perks() { return perks_; }
  const PerksCollection& Perks() const { return perks_; }
  AllianceMembers& Members() { return members_; }
  const AllianceMembers& Members() const { return members_; }
  AllianceProjects& Projects() const { return *projects_; }

  // Before the list was loaded, as many as the server said.
  int32_t GetMemberCount() const;
  AllianceMember* FindPlayerMembership() const;  // the user's; null when there is none

 private:
  ModelContext& context_;
  std::string id_;
  std::string name_;
  int32_t nameId_ = 0;
  int32_t level_ = 0;
  int64_t modifiedTime_ = -1;  // of the record that was read last

  PerksCollection perks_;
  AllianceMembers members_{*this};
  std::unique_ptr<AllianceProjects> projects_;
  const std::shared_ptr<Alliance> handle_{this, [](Alliance*) {}};  // owns nothing
};

// That of the player at this device; null before the login and outside an alliance.
Alliance* GetUserAlliance(const ModelContext& context);

// Whether the user has waited long enough since fighting in the war of another alliance.
bool CanParticipateInWar(const ModelContext& context);

// Whether the user has come far enough to join one.
bool AreAlliancesUnlocked(ModelContext& context);

}  // namespace vorn
