/*
 * Holds the state of one player and moves it between a PlayerTO and the live objects: the
 * resources, the components, the alliance membership and the home world. Filling runs in a fixed
 * order, first the plain fields, then the components, the alliance and the village, and last the
 * components' finishing step. Writing back starts from the record that was loaded and puts the
 * live values over it. Membership changes pass through SetAllianceMembership, which keeps the
 * alliance's member list and this profile in step.
 */
#include "model/profile/player_profile.h"

#include <utility>

#include "config/operations/flags.h"
#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_perks.h"
#include "records/config/meta.h"

namespace vorn {

UserProfile* PlayerComponent::User() const {
  return profile_.User();
}

ModelContext& PlayerComponent::Context() const {
  return profile_.Context();
}

PlayerProfile::PlayerProfile(ModelContext& context, UserProfile* user)
    : context_(context), user_(user), number_(++context.profilesMade) {
  resources.softCapped = {config::ResourceType::Stones, config::ResourceType::AllianceRaidToken};
  info_ = Add<PlayerInfo>();
  perks_ = Add<PlayerPerks>();
  troops_ = Add<PlayerTroops>();
  faction_ = Add<PlayerFaction>();
  squads_ = Add<PlayerSquads>();
  combiners_ = Add<PlayerCombiners>();
  powerCores_ = Add<PlayerPowerCores>();
  // With a user, the derived constructor still has components to add and attaches all of them
  // itself. Attaching here as well would do it twice, and the first time too early.
  if (!user_) AttachComponents();
}

PlayerProfile::~PlayerProfile() {
  // Ended here because the resources and components that a world may use are destroyed only after
  // this body.
  if (world_) world_->End();
}

void PlayerProfile::AttachComponents() {
  for (const auto& component : components_) component->Attach();
}

bool PlayerProfile::IsSessionUser() const {
  return user_ && context_.user == user_;
}

void PlayerProfile::PopulateFromTO(const model::PlayerTO& given, bool snapshot) {
  // Components rely on these two.
  if (!given.profile || !given.profileExtra) {
    // The given record is const, so the empty parts go into a copy, which is made only when one of
    // them is absent.
    model::PlayerTO complete = given;
    complete.profile.Ensure();
    complete.profileExtra.Ensure();
    Populate(complete, snapshot);
  } else {
    Populate(given, snapshot);
  }
  Context().events.profileFilled.Raise();
}

void PlayerProfile::Populate(const model::PlayerTO& to, bool snapshot) {
  const model::ProfileTO& profile = *to.profile;
  record_ = profile;
  SetName(profile.name);
  clide = profile.clide;
  // Restore rather than Set, because a user's caps come from the home world, which is loaded
  // further down. Until then the cap is 0, and Set would cut a capped stock of 500 to 0.
  resources.Restore(profile.resources);
  SetNameId(profile.nameId);
  registrationTime = profile.registrationTimestamp;
  lastLoginTime = profile.lastLoginTimestamp;
  profileExtra = *to.profileExtra;
  snsPreference = to.snsPreference ? *to.snsPreference : model::SnsPreferenceTO();
  claimedTutorialGiftIds = to.claimedTutorialGiftIds;

  for (const auto& component : components_) component->PopulateFromTO(to);
  PopulateAlliance(to, snapshot);
  if (to.villageLayout && !snapshot) LoadVillage(*to.villageLayout);
  // Comes after the alliance and the village, so that components can use both in this step.
  for (const auto& component : components_) component->FinishedPopulatingFromTO();

  if (to.collections) collectionPoints = to.collections->points;
  masked = to.masked;
}

void PlayerProfile::PopulateAlliance(const model::PlayerTO& to, bool snapshot) {
  if (!to.alliance) {
    membershipRequest = to.membershipRequest;
    return;
  }
  const std::string& id = to.alliance->id;
  const std::string& name = to.alliance->name;
  std::unique_ptr<Alliance> former;  // it holds the membership that is about to end
  // The old alliance has to outlive JoinAlliance, which removes the previous member through its
  // alliance pointer. It is released when this function returns.
  if (snapshot) {
    former = std::exchange(ownAlliance_, std::make_unique<Alliance>(context_, id, name));
  }
  Alliance& alliance = snapshot ? *ownAlliance_ : context_.Alliances().GetOrCreate(id, name);
  JoinAlliance(alliance, GetRole(context_.Data(), to.profile->allianceRole));
  alliance.PopulateFromTO(*to.alliance);
}

void PlayerProfile::LoadVillage(const config::VillageLayout& layout) {
  if (context_.ports.makeHomeWorld) SetWorld(context_.ports.makeHomeWorld(layout, *this));
}

model::PlayerTO PlayerProfile::PopulateToTO() const {
  model::PlayerTO to;
  model::ProfileTO& profile = to.profile.Ensure();
  profile = record_;
  profile.name = name_;
  profile.nameId = nameId_;
  profile.clide = clide;
  profile.resources = resources.List();
  profile.registrationTimestamp = registrationTime;
  profile.lastLoginTimestamp = lastLoginTime;
  // The loaded record still has the role from that time. Without the clearing, a player who has
  // left would be written with the old role.
  profile.allianceRole.clear();
  if (allianceMembership_) {
    to.alliance = allianceMembership_->alliance->PopulateToTO();
    if (allianceMembership_->Role()) profile.allianceRole = allianceMembership_->Role()->id;
  }
  to.membershipRequest = membershipRequest;
  if (world_) to.villageLayout = world_->WriteLayout();
  to.profileExtra = profileExtra;
  if (!snsPreference.disabledNotifications.empty()) to.snsPreference = snsPreference;
  to.claimedTutorialGiftIds = claimedTutorialGiftIds;
  if (collectionPoints != 0) to.collections.Ensure().points = collectionPoints;
  to.masked = masked;
  // Components write last, so they find the fields above already filled.
  for (const auto& component : components_) component->PopulateToTO(to);
  return to;
}

void PlayerProfile::SetName(std::string name) {
  if (name == name_) return;
  name_ = std::move(name);
  nameChanged.Raise();
}

// Raises the event even for the same id. While a profile is filled, SetName comes first and its
// listeners may still see the old id; this event follows when both are in place.
void PlayerProfile::SetNameId(int32_t nameId) {
  nameId_ = nameId;
  nameChanged.Raise();
}

std::string PlayerProfile::UniqueName() const {
  return name_ + "#" + std::to_string(nameId_);
}

bool PlayerProfile::IsFemale() const {
  return vorn::IsFemale(context_.Data(), info_->Flag(), clide);
}

void PlayerProfile::SetAllianceMembership(AllianceMember* member) {
  AllianceMember* previous = allianceMembership_;
  if (member == previous) return;
  // Unsubscribed before the removal below, so that a change reported by the old member can't call
  // this method again halfway through.
  memberChanged_.Reset();
  // When the member's own event led here, it has already been removed and must not be removed
  // again.
  if (previous && !previous->WasRemoved()) previous->alliance->Members().Remove(*previous);
  allianceMembership_ = member;
  if (member) {
    memberChanged_ = member->changed.Subscribe([this](AllianceMember& changed) {
      if (changed.WasRemoved()) SetAllianceMembership(nullptr);
    });
  }
  // Called once the new membership is in place, so overrides and listeners read the new state and
  // get the old one as the argument.
  OnAllianceMembershipChanged(previous);
}

void PlayerProfile::JoinAlliance(Alliance& alliance, const config::AllianceRole* role) {
  // The member is looked up by clide, which therefore has to be set before. Joining the same
  // alliance again finds the same member, refreshes its name and role, and raises no membership
  // event here.
  AllianceMember& member = alliance.Members().FindOrCreate(clide);
  member.name = name_;
  member.SetRole(role);
  SetAllianceMembership(&member);
}

Alliance* PlayerProfile::GetAlliance() const {
  return allianceMembership_ ? allianceMembership_->alliance : nullptr;
}

void PlayerProfile::OnAllianceMembershipChanged(AllianceMember*) {
  allianceMembershipChanged.Raise();
}

void PlayerProfile::SetWorld(std::unique_ptr<HomeWorld> world) {
  if (world_) world_->End();
  world_ = std::move(world);
}

int32_t PlayerProfile::CastleLevel() const {
  return world_ ? world_->CastleLevel() : 2;
}

}  // namespace vorn
