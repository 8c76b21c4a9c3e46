// What the commands about alliances do to the player who gives them.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "model/alliance/alliance_info.h"
#include "records/forward.h"

namespace vorn {

class Alliance;
class AllianceMember;
class GameData;
class UserProfile;

// ---- Founding ----

struct AllianceCharter {
  std::string name;
  std::string motd;  // the message of the day
  std::string motto;
  AllianceType type = AllianceType::Open;
  config::AllianceFlag flag;
};

std::span<const config::Resource> GetFoundingCosts(const GameData& data);  // empty: it is free
// It is paid for when it is asked for, and founded when the server has given it an id.
void PayForAlliance(UserProfile& user);
void RefundAlliance(UserProfile& user);  // the server has refused it
Alliance& FoundAlliance(UserProfile& user, const AllianceCharter& charter,
                        const commands::RespCreateAlliance& reply);

// ---- Joining ----

void ApplyMembershipRequested(UserProfile& user, const std::string& allianceId,
                              const std::string& allianceName);
// One of his applications as it stands now. Those to other alliances stay as they are.
void KeepMembershipRequest(UserProfile& user, model::AllianceMembershipRequestTO request);
void ApplyMembershipWithdrawn(UserProfile& user, const std::string& allianceId);
// For the end of a login: an approval holds until it is taken up, whenever its news was heard.
void ClaimApprovedMembership(UserProfile& user);
// Makes the user a plain member who takes part in what the alliance has under way. A reply without
// an alliance changes nothing.
void ApplyClaimedMembership(UserProfile& user, const commands::RespClaimMembership& reply);

// ---- Leaving ----

// Also after a kick. In the middle of a war he can't fight for another alliance at once.
void ApplyLeave(UserProfile& user);

// ---- Running it ----

void ApplyAbdication(AllianceMember& newKing, AllianceMember& oldKing);
void ApplyClaimAlliancePromotion(UserProfile& user);

// ---- Projects ----

// Only the price: the project counts the donation with AllianceProjectStatus::AddMyDonation.
void PayProjectContribution(UserProfile& user, const config::AllianceProjectTemplate& project,
                            int32_t amount);
void ApplySkipProjectCooldown(UserProfile& user, std::string_view projectId,
                              const config::Resource& paid);

}  // namespace vorn
