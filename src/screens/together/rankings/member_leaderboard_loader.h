// The members of an alliance by their honour. They come all at once.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "screens/together/rankings/leaderboard_loader.h"

namespace vorn {

class MemberLeaderboardLoader : public LeaderboardLoader<AllianceMember*> {
 public:
  using OnItemClicked = std::function<void(AllianceMember&)>;

  // Asked of the server, unless they are known.
  void ShowMembersOf(Alliance& alliance);
  // For a choice of one: a tap only tells of it, and who has `selectedRole` is marked.
  void ShowChoice(std::vector<AllianceMember*> members, OnItemClicked onItemClicked,
                  const config::AllianceRole* selectedRole = nullptr);

 private:
  void SendNextRequest(LeaderboardPage page) override;
  void Fill(LeaderboardItem& cell, AllianceMember* const& member, int32_t positionIndex) override;
  std::string TrackingTag() const override { return "leaderboard_member_tab"; }

  Alliance* alliance_ = nullptr;
  OnItemClicked onItemClicked_;
  const config::AllianceRole* selectedRole_ = nullptr;
};

}  // namespace vorn
