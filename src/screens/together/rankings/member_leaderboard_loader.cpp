/*
 * Ranks members by honour: either an alliance's, loaded in SendNextRequest, or a list handed to
 * ShowChoice. A null alliance_ marks the second case, in which Fill can also add a tap callback
 * and mark a role.
 */
#include "screens/together/rankings/member_leaderboard_loader.h"

#include <algorithm>
#include <utility>

#include "config/entities/same_record.h"
#include "engine/templates/component_class.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "session/session.h"

namespace vorn {

namespace {

constexpr auto kBoard = config::LeaderboardType::PlayerHonour;

std::vector<AllianceMember*> ByHonour(std::vector<AllianceMember*> members) {
  std::ranges::sort(members, {}, [](const AllianceMember* member) {
    // Negated to put the highest honour first; equal ones go by clide: 50 b, 80 c, 50 a becomes 80
    // c, 50 a, 50 b.
    return std::pair<int32_t, const std::string&>(-member->honor, member->clide);
  });
  return members;
}

}  // namespace

void MemberLeaderboardLoader::ShowMembersOf(Alliance& alliance) {
  // Set before ShowBoard, which has no rows yet and so requests at once, reading this pointer.
  alliance_ = &alliance;
  onItemClicked_ = {};
  selectedRole_ = nullptr;
  ShowBoard(kBoard);
}

void MemberLeaderboardLoader::ShowChoice(std::vector<AllianceMember*> members,
                                         OnItemClicked onItemClicked,
                                         const config::AllianceRole* selectedRole) {
  alliance_ = nullptr;
  onItemClicked_ = std::move(onItemClicked);
  selectedRole_ = selectedRole;
  LeaderboardLoader::ShowBoard(kBoard, ByHonour(std::move(members)));
}

void MemberLeaderboardLoader::SendNextRequest(LeaderboardPage /*page*/) {
  // A choice has all its rows from the start, so a request, from scrolling or an empty list, just
  // ends it.
  if (!alliance_) return FinishPage(/*isLast=*/true);
  // No news tells how a member's honour and his collection grow, nor what a new one brings along.
  constexpr int32_t kSecondsOfUse = 10;
  const auto receive = [this](bool online) {
    if (!online) return Fail();
    // As the last page, it keeps scrolling from appending the same members again.
    ReceivePage(ByHonour(alliance_->Members().All()), /*isLast=*/true);
  };
  Await(alliance_->Members().Load(receive, kSecondsOfUse));
}

void MemberLeaderboardLoader::Fill(LeaderboardItem& cell, AllianceMember* const& member,
                                   int32_t positionIndex) {
  cell.Populate(*member, positionIndex);
  // After Populate, since a callback lasts only until the next fill.
  if (onItemClicked_) cell.SetOnClickCallback([this, member] { onItemClicked_(*member); });
  cell.SetSelected(selectedRole_ && SameRecord(member->Role(), selectedRole_));
}

REGISTER_COMPONENT(MemberLeaderboardLoader);

}  // namespace vorn
