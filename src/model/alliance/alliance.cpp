#include "model/alliance/alliance.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"

namespace vorn {

AllianceMember::AllianceMember(Alliance& ofAlliance, std::string playerId)
    : alliance(&ofAlliance),
      clide(std::move(playerId)),
      role_(GetDefaultRole(ofAlliance.Context().Data())) {}

void AllianceMember::SetRole(const config::AllianceRole* role) {
  if (role == role_) return;
  role_ = role;
  changed.Raise(*this);
}

Alliance::Alliance(const ModelContext& context, std::string id, std::string name)
    : context_(context) {
  to_.id = std::move(id);
  to_.name = std::move(name);
  to_.type = model::AllianceTO::AllianceType::Closed;
  to_.level = 1;
}

Alliance::~Alliance() = default;

void Alliance::PopulateFromTO(const model::AllianceTO& to) {
  const auto modifiedTime = static_cast<int64_t>(to.modifyTime);
  if (modifiedTime < modifiedTime_) return;
  modifiedTime_ = modifiedTime;

  // Records come from many places; some lack what others have told.
  const model::AllianceTO before = std::exchange(to_, to);
  to_.level = std::max(to_.level, before.level);
  to_.warsWon = std::max(to_.warsWon, before.warsWon);
  to_.eliteWarsWon = std::max(to_.eliteWarsWon, before.eliteWarsWon);
  if (to_.motdTimestamp <= 0) to_.motdTimestamp = before.motdTimestamp;
  if (to_.verification == model::VerificationType::NotVerified) {
    to_.verification = before.verification;
  }
  perks_.Add(context_.Data(), to.perkIds);
}

model::AllianceTO Alliance::PopulateToTO() const {
  model::AllianceTO to = to_;
  to.perkIds = perks_.GetIds();
  return to;
}

AllianceMember* Alliance::FindMember(std::string_view clide) const {
  const auto member = std::find_if(members_.begin(), members_.end(),
                                   [&](AllianceMember* known) { return known->clide == clide; });
  return member == members_.end() ? nullptr : *member;
}

AllianceMember& Alliance::FindOrCreateMember(std::string_view clide) {
  if (AllianceMember* known = FindMember(clide)) return *known;
  everyMember_.push_back(std::make_unique<AllianceMember>(*this, std::string(clide)));
  return *members_.emplace_back(everyMember_.back().get());
}

void Alliance::RemoveMember(AllianceMember& member) {
  if (std::erase(members_, &member) == 0) {
    Logger::Warn("Tried to remove alliance member instance who does not exist in members list.");
    return;
  }
  member.wasRemoved_ = true;
  member.changed.Raise(member);
}

int32_t Alliance::GetMemberCount() const {
  return membersLoaded_ ? static_cast<int32_t>(members_.size()) : to_.membersCount;
}

const model::AllianceProjectStatusTO* Alliance::GetProject(std::string_view upgradePathId) const {
  const model::AllianceProjectStatusTO* highest = nullptr;
  int32_t highestLevel = 0;
  for (const model::AllianceProjectStatusTO& status : projects_) {
    const auto* project = context_.Data().GetAllianceProjectById(status.projectTemplateId);
    if (!project || project->upgradePath_id != upgradePathId) continue;
    if (!highest || project->level > highestLevel) {
      highest = &status;
      highestLevel = project->level;
    }
  }
  return highest;
}

void Alliance::SetProject(const model::AllianceProjectStatusTO& status) {
  if (!context_.Data().GetAllianceProjectById(status.projectTemplateId)) {
    Logger::WarnCh(LogChannels::Alliance, "Ignoring unknown project", status.projectTemplateId);
    return;
  }
  const auto known = std::find_if(projects_.begin(), projects_.end(), [&](const auto& project) {
    return project.projectTemplateId == status.projectTemplateId;
  });
  if (known == projects_.end()) {
    projects_.push_back(status);
  } else {
    *known = status;
  }
}

Alliance& AllianceRegistry::GetOrCreate(const std::string& id, const std::string& name) {
  std::unique_ptr<Alliance>& alliance = alliances_[id];
  if (!alliance) alliance = std::make_unique<Alliance>(context_, id, name);
  return *alliance;
}

const config::AllianceRole* GetRole(const GameData& data, std::string_view roleId) {
  const config::AllianceRole* role = data.GetAllianceRoleConfigById(roleId);
  return role ? role : GetDefaultRole(data);
}

const config::AllianceRole* GetDefaultRole(const GameData& data) {
  return data.Globals().allianceDefaultRole();
}

}  // namespace vorn
