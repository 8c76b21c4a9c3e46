#include "model/alliance/alliance_effects.h"

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance_projects.h"
#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "records/net/social_ops.h"

namespace vorn {

// ---- Founding ----

std::span<const config::Resource> GetFoundingCosts(const GameData& data) {
  const auto& cost = data.Globals().allianceCreateCost;
  return {cost.get(), cost ? 1u : 0u};
}

void PayForAlliance(UserProfile& user) {
  for (const config::Resource& cost : GetFoundingCosts(user.Context().Data())) {
    user.resources.Spend(cost);
  }
}

void RefundAlliance(UserProfile& user) {
  // Set, for it was his: a mine that he has emptied meanwhile mustn't have taken its room.
  for (const config::Resource& cost : GetFoundingCosts(user.Context().Data())) {
    user.resources.Set(cost.type, Saturate(int64_t{user.resources.Get(cost.type)} + cost.amount));
  }
}

Alliance& FoundAlliance(UserProfile& user, const AllianceCharter& charter,
                        const commands::RespCreateAlliance& reply) {
  ModelContext& context = user.Context();
  user.Quests().PreStateChange();
  Alliance& alliance = context.Alliances().GetOrCreate(
      reply.alliance ? reply.alliance->id : reply.allianceId, charter.name);
  if (reply.alliance) alliance.PopulateFromTO(*reply.alliance);
  if (user.GetAlliance() != &alliance) user.JoinAlliance(alliance, GetCreatorRole(context.Data()));
  user.membershipRequest = nullptr;  // wherever else he had applied
  user.earlierMembershipRequests.clear();

  alliance.info.motd = charter.motd;
  alliance.info.motdDate = context.Now();
  alliance.info.motto = charter.motto;
  alliance.info.type = charter.type;
  alliance.info.SetFlag(charter.flag);
  return alliance;
}

// ---- Joining ----

void ApplyMembershipRequested(UserProfile& user, const std::string& allianceId,
                              const std::string& allianceName) {
  model::AllianceMembershipRequestTO request;
  request.allianceId = allianceId;
  request.allianceName = allianceName;
  request.status = MembershipStatus::Requested;
  request.clide = user.clide;
  KeepMembershipRequest(user, std::move(request));
}

void KeepMembershipRequest(UserProfile& user, model::AllianceMembershipRequestTO request) {
  auto& latest = user.membershipRequest;
  auto& earlier = user.earlierMembershipRequests;
  if (latest && latest->status == MembershipStatus::Requested) earlier.push_back(*latest);
  std::erase_if(earlier, [&](const auto& each) { return each.allianceId == request.allianceId; });
  if (request.status != MembershipStatus::Requested && !earlier.empty()) {
    request = std::move(earlier.back());
    earlier.pop_back();
  }
  latest = std::move(request);
}

void ApplyMembershipWithdrawn(UserProfile& user, const std::string& allianceId) {
  KeepMembershipRequest(
      user, {.clide = user.clide, .status = MembershipStatus::Cancelled, .allianceId = allianceId});
}

void ClaimApprovedMembership(UserProfile& user) {
  const auto& request = user.membershipRequest;
  if (request && request->status == MembershipStatus::Approved) {
    const std::string allianceId = request->allianceId;  // the request goes with the claim
    user.Context().Actions().ClaimMembership(user, allianceId);
  }
}

void ApplyClaimedMembership(UserProfile& user, const commands::RespClaimMembership& reply) {
  if (!reply.alliance) return;
  ModelContext& context = user.Context();
  user.Quests().PreStateChange();
  user.JoinAlliance(context.Alliances().PopulateFromTO(*reply.alliance),
                    GetDefaultRole(context.Data()));
  user.Contests().PopulateFromTOs(reply.contests);
  if (reply.eventParticipation) user.EventPoints().PopulateFromTOs({*reply.eventParticipation});
  user.Info().nextAllowedAllianceWarStartTime = reply.nextAllowedAllianceWarStartTime;
}

// ---- Leaving ----

void ApplyLeave(UserProfile& user) {
  const WarContestStage& war = user.Contests().War();
  if (war.IsFought() && war.HasExpireTime() && war.FindPlayerProgress()) {
    user.Info().nextAllowedAllianceWarStartTime =
        GetEndOfWarBan(DateTimeToUnixMs(war.StartTime()), DateTimeToUnixMs(war.ExpireTime()));
  }
  user.SetAllianceMembership(nullptr);
}

// ---- Running it ----

void ApplyAbdication(AllianceMember& newKing, AllianceMember& oldKing) {
  const GameData& data = newKing.alliance->Context().Data();
  newKing.SetRole(GetCreatorRole(data));
  oldKing.SetRole(GetDefaultRole(data));
}

void ApplyClaimAlliancePromotion(UserProfile& user) {
  if (Alliance* alliance = user.GetAlliance()) alliance->info.leaguePromotionEarned = false;
}

// ---- Projects ----

void PayProjectContribution(UserProfile& user, const config::AllianceProjectTemplate& project,
                            int32_t amount) {
  if (amount > 0 && project.resourceRequired) {
    user.resources.Spend(project.resourceRequired->type, amount);
  }
}

void ApplySkipProjectCooldown(UserProfile& user, std::string_view projectId,
                              const config::Resource& paid) {
  user.resources.Spend(paid);
  const Alliance* alliance = user.GetAlliance();
  if (!alliance) return;
  if (auto* status = alliance->Projects().FindStateByTemplateId(projectId)) status->EndMyCooldown();
}

}  // namespace vorn
