/*
 * Works out who belongs to which alliance from one shared society record, and changes that record
 * when an application ends or somebody joins. Lookups walk through the lists and return pointers
 * into them, which hold only until those lists grow or shrink. What players see is derived on
 * demand: Describe adds up the members in a copy, and ShowMembership writes the result into a
 * player's record. Joining goes through AddMember, which first ends the player's applications.
 */
#include "gateway/game/society/alliances.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/perks_collection.h"

namespace vorn {

int32_t CountHonour(const model::PlayerTO& player) {
  const auto* honour = Find(player.profile->resources, [](const config::Resource& each) {
    return each.type == config::ResourceType::Honour;
  });
  return honour ? honour->amount : 0;
}

gateway::AllianceRecord* FindAlliance(gateway::Society& society, std::string_view allianceId) {
  return Find(society.alliances, [=](const auto& each) { return each.info->id == allianceId; });
}

// The first match wins, so a player must be in one alliance at most. Both pointers are set or
// neither, so testing one of them is enough.
Membership FindMembership(gateway::Society& society, std::string_view clide) {
  for (gateway::AllianceRecord& alliance : society.alliances) {
    auto* member = Find(alliance.members, [=](const auto& each) { return each.clide == clide; });
    if (member) return {&alliance, member};
  }
  return {};
}

Membership FindMembership(const ServedPlayer& player) {
  return FindMembership(player.society, player.Clide());
}

bool AreInOneAlliance(gateway::Society& society, std::string_view one, std::string_view other) {
  const Membership membership = FindMembership(society, one);
  // Without the first test two players who are both in no alliance would count as together, since
  // null equals null.
  return membership && membership.alliance == FindMembership(society, other).alliance;
}

model::AllianceMembershipRequestTO* FindApplication(gateway::AllianceRecord& alliance,
                                                    std::string_view clide) {
  return Find(alliance.applications, [=](const auto& each) { return each.clide == clide; });
}

int64_t MayFightSince(const gateway::Society& society, const gateway::AllianceRecord& alliance,
                      std::string_view clide) {
  const auto* left = Find(society.leftWars, [=](const auto& each) { return each.clide == clide; });
  // The wait doesn't hold in the alliance he left: with an entry for A until 5000 he gets 0 in A
  // and 5000 in B.
  return left && left->allianceId != alliance.info->id ? left->mayFightSince : 0;
}

model::AllianceTO Describe(const gateway::AllianceRecord& alliance) {
  model::AllianceTO info = *alliance.info;
  info.membersCount = static_cast<int32_t>(alliance.members.size());
  // The stored honour is a base that the members' comes on top of: 100 with members of 20 and 30
  // shows as 150. It is summed in a copy, for a total written back would count them again next
  // time.
  int64_t honour = info.honor;
  for (const model::AllianceMemberTO& member : alliance.members) honour += member.honor;
  info.honor = Saturate(honour);
  return info;
}

std::vector<model::AllianceMembershipRequestTO> ListApplications(gateway::Society& society,
                                                                 std::string_view clide) {
  std::vector<model::AllianceMembershipRequestTO> applications;
  for (gateway::AllianceRecord& alliance : society.alliances) {
    if (const auto* application = FindApplication(alliance, clide)) {
      applications.push_back(*application);
    }
  }
  // He takes up one that was approved before he looks at the rest.
  std::ranges::stable_sort(applications, {}, [](const auto& each) {
    // False sorts before true, so an approved one comes last however old it is: approved at 10 and
    // requested at 20 end up as 20, 10. ShowMembership takes the last.
    return std::pair(each.status == MembershipStatus::Approved, each.timestamp);
  });
  return applications;
}

void ShowMembership(gateway::Society& society, model::PlayerTO& player) {
  // Cleared first, because the record may still hold an alliance, a role or an application that
  // has since ended.
  player.alliance = nullptr;
  player.membershipRequest = nullptr;
  player.profile->allianceRole.clear();
  player.profile->nextAllowedAllianceWarStartTime = 0;
  const std::string& clide = player.profile->clide;
  if (const Membership membership = FindMembership(society, clide)) {
    player.alliance = Describe(*membership.alliance);
    player.profile->allianceRole = membership.member->role;
    player.profile->nextAllowedAllianceWarStartTime =
        MayFightSince(society, *membership.alliance, clide);
    return;
  }
  const auto applications = ListApplications(society, clide);
  if (!applications.empty()) player.membershipRequest = applications.back();
}

model::PlayerTO Introduce(gateway::Society& society, const model::PlayerTO& player) {
  const model::ProfileTO& profile = *player.profile;
  model::PlayerTO introduced{.profile = model::ProfileTO{.clide = profile.clide,
                                                         .name = profile.name,
                                                         .faction = profile.faction,
                                                         .nameId = profile.nameId,
                                                         .flag = profile.flag,
                                                         .level = profile.level},
                             .collections = player.collections};
  ShowMembership(society, introduced);
  introduced.membershipRequest = nullptr;
  return introduced;
}

model::PlayerTO ShowToVisitor(model::PlayerTO player) {
  player.profile->trackingIds.clear();
  player.profileExtra = nullptr;
  player.inventory = nullptr;
  player.snsPreference = nullptr;
  return player;
}

void EndApplication(ServedPlayer& player, gateway::AllianceRecord& alliance,
                    const std::string& clide, MembershipStatus how) {
  const auto* application = FindApplication(alliance, clide);
  if (!application) return;
  // Copied before the erasure, since `application` points into the list that shrinks next.
  model::AllianceMembershipRequestTO ended = *application;
  std::erase_if(alliance.applications, [&](const auto& by) { return by.clide == clide; });
  ended.status = how;
  ended.timestamp = player.nowMs;
  ended.comment.clear();
  Tell(player, {.notification =
                    commands::NotificationTO{.type = commands::NotificationType::AllianceMembership,
                                             .membership = std::move(ended)},
                .clides = {clide},
                .allianceId = alliance.info->id});
}

// He must not be a member anywhere yet, since nothing here takes him out. The order counts: his
// application to this alliance is erased without a notice, so the loop finds and cancels only
// those to others.
void AddMember(ServedPlayer& player, gateway::AllianceRecord& alliance, std::string_view role) {
  // This one takes him in, and hears of that.
  std::erase_if(alliance.applications, [&](const auto& by) { return by.clide == player.Clide(); });
  for (gateway::AllianceRecord& other : player.society.alliances) {
    EndApplication(player, other, player.Clide(), MembershipStatus::Cancelled);
  }
  // Brings the account up to date with the live player, so that UpdateMember copies his present
  // honour.
  const model::PlayerTO& stored = player.Store();
  model::AllianceMemberTO& member = alliance.members.emplace_back();
  member.clide = player.Clide();
  member.role = role;
  // Stamped like news, so that it can be compared with news: what was told earlier is the past to
  // him, what comes later is new. If the last stamp is 1000 and the clock says 900, he joins at
  // 1001.
  member.joinDate = StampNews(player);
  UpdateMember(member, stored);
}

void UpdateMember(model::AllianceMemberTO& member, const model::PlayerTO& player) {
  member.name = player.profile->name;
  member.flag = player.profile->flag;
  member.honor = CountHonour(player);
  member.collectionPoints = player.collections ? Saturate(player.collections->points) : 0;
}

bool HasRight(const GameData& data, const Membership& member, bool config::AllianceRole::*right) {
  // No member and no role found both end as null, which means no right.
  const config::AllianceRole* role = member ? GetRole(data, member.member->role) : nullptr;
  return role && role->*right;
}

bool IsFull(const GameData& data, const gateway::AllianceRecord& alliance) {
  const PerksCollection perks(data, alliance.info->perkIds);
  // Full as soon as the cap is reached: at a cap of 30 the thirtieth member is the last.
  return alliance.members.size() >=
         perks.GetAddedValue(config::PerkModifierType::AllianceMemberCapAdd,
                             data.Globals().allianceMaxMembers);
}

bool IsRoleFull(const GameData& data, const gateway::AllianceRecord& alliance,
                const config::AllianceRole& role) {
  const PerksCollection perks(data, alliance.info->perkIds);
  const uint32_t limit = perks.GetAddedValue(role.perkModifierType, role.maxLimit);
  const auto hasRole = [&](const auto& member) { return member.role == role.id; };
  // A limit of 0 means there is none. With a limit of 2 the role is full at its second holder.
  return limit != 0 &&
         std::cmp_greater_equal(std::ranges::count_if(alliance.members, hasRole), limit);
}

}  // namespace vorn
