// A question may be answered in vain: the client never hears of it, and begins anew. Then the
// player is as he was before he asked, or as he is after the answer, and never between: no price
// without the goods, no strike without a battle.
#include <gtest/gtest.h>

#include <optional>

#include "gateway/game/contests_fixture.h"
#include "gateway/support/random_player.h"
#include "net/client/vorn_network.h"

namespace vorn {
namespace {

struct ServerState {
  gateway::Account account;
  gateway::Society society;
};

class LostReplies : public testing::Test {
 protected:
  LostReplies() {
    client.server.editResponse = [this, serve = client.server.editResponse](auto& response) {
      const CommandQueue& queue = client.Online().Network().Queue();
      const bool isQuestion = client.server.headers.back().service == "gameservice" &&
                              queue.Count() > 0 && queue.Commands().front()->IsRPC();
      const ReqRepType type = isQuestion ? queue.Commands().front()->Req().type : ReqRepType::Poll;
      if (!isQuestion || isComparing || !asked.insert(type).second) return serve(response);
      before = {client.account, client.society};
      serve(response);
      unheard = {client.account, client.society};
      lastAsked = type;
    };
  }

  // What a new login brings.
  struct Standing {
    model::PlayerTO player;
    size_t gifts = 0;  // that wait for him
  };
  Standing LogIn(const ServerState& state) {
    client.account = state.account;
    client.society = state.society;
    client.LogInAgain();
    client.Flush();
    Standing standing{client.User().PopulateToTO(), client.account.openRewards.size()};
    // He takes what waited at once, and each time it is a little later.
    standing.player.profileExtra->lastRecommendationStartTime = 0;
    for (auto& troop : standing.player.troopLevels->levels) troop.unlockedTime = 0;
    return standing;
  }
  static std::string Differences(const Standing& from, const Standing& to) {
    std::string lines = PlayerDifferences(from.player, to.player);
    if (from.gifts != to.gifts) lines += "gifts\n";
    return lines;
  }

  static int64_t CountStrikesWithoutBattle(const ServerState& state) {
    int64_t count = 0;
    for (const gateway::AllianceRecord& alliance : state.society.alliances) {
      if (!alliance.league) continue;
      count += std::ranges::count_if(alliance.league->attacks, [&](const gateway::WarAttack& each) {
        const auto& battle = state.account.activeAttack;
        return each.savedTime == 0 && !(battle && battle->battleId == each.battleId);
      });
    }
    return count;
  }

  void ExpectNothingBetween() {
    const std::string_view question = Name(*std::exchange(lastAsked, std::nullopt));
    isComparing = true;  // whoever logs in may ask something, too
    client.RunFrames();  // what he sends a frame later belongs to this session, too
    client.Flush();
    const ServerState after = {client.account, client.society};
    const Standing now = LogIn(unheard);
    const std::string done = Differences(LogIn(before), now);
    const std::string missing = Differences(now, LogIn(after));
    EXPECT_TRUE(done.empty() || missing.empty()) << question << " has left him between. Done:\n"
                                                 << done << "Not done:\n"
                                                 << missing;
    EXPECT_EQ(CountStrikesWithoutBattle(unheard), CountStrikesWithoutBattle(before)) << question;
    isComparing = false;
  }

  ServedClient client{ContestsTest::WithDialogs()};
  std::set<ReqRepType> asked = {ReqRepType::Poll, ReqRepType::Sync, ReqRepType::PreSync};
  std::optional<ReqRepType> lastAsked;
  bool isComparing = false;
  ServerState before, unheard;
};

TEST_F(LostReplies, LeaveHimAsBeforeTheQuestionOrAsAfterIt) {
  constexpr ReqRepType kPrices[] = {ReqRepType::BuyChest, ReqRepType::CreateAlliance,
                                    ReqRepType::GiftChest, ReqRepType::AttackContestNode};
  const auto hasPaidAll = [&] {
    return std::ranges::all_of(kPrices, [&](ReqRepType price) { return asked.contains(price); });
  };
  uint32_t seed = 1;
  std::optional<RandomPlayer> player(std::in_place, client.Online(), seed);
  for (int deed = 0; deed < 1500 || (deed < 6000 && !hasPaidAll()); ++deed) {
    player->Act();
    client.RunFrames();
    client.Flush();
    if (lastAsked) {
      player.reset();
      ExpectNothingBetween();
      player.emplace(client.Online(), ++seed);
    }
    if (!player->IsBusy() && deed % 10 == 0) client.Pass(10min);
    ASSERT_FALSE(client.Incident());
  }
  for (const ReqRepType price : kPrices) {
    EXPECT_TRUE(asked.contains(price)) << "He never came to " << Name(price);
  }
}

}  // namespace
}  // namespace vorn
