// The alliances as the gateway keeps them, and who is in which.
#pragma once

#include <string_view>

#include "model/alliance/alliance_members.h"
#include "records/forward.h"
#include "records/gateway/game.h"

namespace vorn {

class GameData;
class ServedPlayer;

struct Membership {
  gateway::AllianceRecord* alliance = nullptr;
  model::AllianceMemberTO* member = nullptr;
  explicit operator bool() const { return member != nullptr; }
};

// What isn't there is null.
gateway::AllianceRecord* FindAlliance(gateway::Society& society, std::string_view allianceId);
Membership FindMembership(gateway::Society& society, std::string_view clide);
Membership FindMembership(const ServedPlayer& player);  // his own
bool AreInOneAlliance(gateway::Society& society, std::string_view one, std::string_view other);
model::AllianceMembershipRequestTO* FindApplication(gateway::AllianceRecord& alliance,
                                                    std::string_view clide);
// Since when he may fight in that alliance's wars, after he has left another in the middle of one.
// 0: he has not.
int64_t MayFightSince(const gateway::Society& society, const gateway::AllianceRecord& alliance,
                      std::string_view clide);

// As players see it: with the number of its members and all their honour.
model::AllianceTO Describe(const gateway::AllianceRecord& alliance);
// His own, the latest last. None of a member is open.
std::vector<model::AllianceMembershipRequestTO> ListApplications(gateway::Society& society,
                                                                 std::string_view clide);
// Puts the alliance, the role or the latest application into a player's record.
void ShowMembership(gateway::Society& society, model::PlayerTO& player);
// What lists show of a player: who he is, his alliance, and the points of his collection.
model::PlayerTO Introduce(gateway::Society& society, const model::PlayerTO& player);
// Without his inventory, his settings and his other accounts. What his stores hold can be seen.
model::PlayerTO ShowToVisitor(model::PlayerTO player);
// The alliance's officers hear of it, and so does he.
void EndApplication(ServedPlayer& player, gateway::AllianceRecord& alliance,
                    const std::string& clide, MembershipStatus how);
// His applications end, here and elsewhere.
void AddMember(ServedPlayer& player, gateway::AllianceRecord& alliance, std::string_view role);
int32_t CountHonour(const model::PlayerTO& player);
// What the list of members says of him.
void UpdateMember(model::AllianceMemberTO& member, const model::PlayerTO& player);

// Whether there is such a member, and his role lets him do that.
bool HasRight(const GameData& data, const Membership& member, bool config::AllianceRole::*right);
bool IsFull(const GameData& data, const gateway::AllianceRecord& alliance);
bool IsRoleFull(const GameData& data, const gateway::AllianceRecord& alliance,
                const config::AllianceRole& role);

}  // namespace vorn
