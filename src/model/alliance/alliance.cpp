#include "model/alliance/alliance.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance_projects.h"
#include "model/context/model_context.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"

namespace vorn {

Alliance::Alliance(ModelContext& context, std::string id, std::string name)
    : context_(context),
      id_(std::move(id)),
      name_(AsQuoted(name)),
      projects_(std::make_unique<AllianceProjects>(*this)) {}

std::unique_ptr<Alliance> Alliance::MakeSnapshot(ModelContext& context,
                                                 const model::AllianceTO& to) {
  auto snapshot = std::make_unique<Alliance>(context, to.id, to.name);
  snapshot->PopulateFromTO(to);
  return snapshot;
}

Alliance::~Alliance() = default;

void Alliance::PopulateFromTO(const model::AllianceTO& to) {
  const auto modifiedTime = static_cast<int64_t>(to.modifyTime);
  if (modifiedTime < modifiedTime_) return;
  modifiedTime_ = modifiedTime;
  id_ = to.id;
  name_ = AsQuoted(to.name);
  nameId_ = to.nameId;
  level_ = to.level;
  info.PopulateFromTO(to);
  perks_.Add(context_.Data(), to.perkIds);
}

model::AllianceTO Alliance::PopulateToTO() const {
  model::AllianceTO to;
  to.id = id_;
  to.name = name_;
  info.PopulateToTO(to);
  return to;
}

std::string Alliance::UniqueName() const {
  return nameId_ > 0 ? name_ + "#" + std::to_string(nameId_) : name_;
}

void Alliance::IncreaseFame(int32_t famePoints) {
  level_ += famePoints;
  info.level += famePoints;
}

int32_t Alliance::GetMemberCount() const {
  // Without the list the news has told of some, who may have joined since the alliance was counted.
  const auto known = static_cast<int32_t>(members_.All().size());
  return members_.Loaded() ? known : std::max(info.memberCount, known);
}

AllianceMember* Alliance::FindPlayerMembership() const {
  return context_.user ? members_.Find(context_.user->clide) : nullptr;
}

Alliance* GetUserAlliance(const ModelContext& context) {
  return context.user ? context.user->GetAlliance() : nullptr;
}

bool CanParticipateInWar(const ModelContext& context) {
  return context.user &&
         context.user->Info().nextAllowedAllianceWarStartTime <= DateTimeToUnixMs(context.Now());
}

bool AreAlliancesUnlocked(ModelContext& context) {
  return Requirements::Eval(context.Data().UIConfig().allianceButtonRequirement(), context);
}

}  // namespace vorn
