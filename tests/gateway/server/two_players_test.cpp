// What one player does reaches the other, and once, although the gateway is killed after a batch
// and before its reply.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "foundation/time/driven_device_clock.h"
#include "gateway/support/raw_line.h"
#include "records/config/action.h"
#include "records/support/text_records.h"

namespace vorn {
namespace {

using commands::BatchReq;
using commands::BatchResp;
using commands::NotificationTO;
using commands::NotificationType;
using Change = model::AllianceMembershipRequestTO::AllianceMembershipStatus;

// It is killed after every so many batches.
class MortalGateway {
 public:
  explicit MortalGateway(int batchesInALife) : life_(batchesInALife) { line_.emplace(gateway_); }

  userservice::RespAllInOneLogin LogIn(const std::string& pelno = {}) {
    return line_->LogIn(pelno);
  }

  BatchResp Send(const BatchReq& batch) {
    if (++batches_ % life_ == 0) {
      SendInVain(batch);
      line_.reset();
      gateway_.Stop();
      gateway_.Start();
      line_.emplace(gateway_);
    }
    return line_->Ask(batch);
  }
  // It is applied, but nobody hears the answer.
  void SendInVain(const BatchReq& batch) {
    gateway_->faults.Add("gameservice", LineFault::LoseReply);
    EXPECT_FALSE(line_->Exchange(RawLine::Frame("gameservice", veskel::ToBytes(batch),
                                                "batch-" + std::to_string(batch.id))));
    line_.emplace(gateway_);
  }

 private:
  const int life_;
  int batches_ = 0;
  TestGateway gateway_;
  std::optional<RawLine> line_;
};

// Without a client, but he hears news as one would.
class Listener {
 public:
  explicit Listener(MortalGateway& gateway) : gateway_(gateway), login_(gateway.LogIn()) {
    Sync();
    Ask("type: ReqRepType_SelectFaction selectFaction { faction: 'lumarch' }");
  }

  const std::string& Clide() const { return login_.clide; }

  commands::VornServiceResp Ask(const std::string& request) {
    BatchResp reply = Send(request);
    EXPECT_EQ(reply.status, commands::RespStatus::OK) << reply.errorMessage;
    for (const NotificationTO& news : reply.onlineNotifications) Hear(news);
    if (!reply.onlineNotifications.empty()) toldTime_ = reply.lastNotificationTime;
    return reply.responses.at(0);
  }

  commands::RespSync Sync() {
    const commands::RespSync sync =
        *Send("type: ReqRepType_Sync reqSync {}").responses.at(0).respSync;
    for (const NotificationTO& news : sync.missedNotifications) {
      if (news.type != NotificationType::Reward) Hear(news);  // which waits until he takes it
    }
    toldTime_ = sync.player->profile->lastPollTime;
    return sync;
  }
  // He has to begin anew, and may lose the first answer then too.
  void LoseAnswer(bool twice) {
    gateway_.SendInVain(MakeBatch("type: ReqRepType_Poll poll {}"));
    login_ = gateway_.LogIn(login_.pelno);
    lastId_ = 0;
    if (twice) gateway_.SendInVain(MakeBatch("type: ReqRepType_Sync reqSync {}"));
    Sync();
  }

  // Of that type, since this was last asked.
  std::vector<NotificationTO> Poll(NotificationType type) {
    Ask("type: ReqRepType_Poll poll {}");
    std::vector<NotificationTO> found;
    std::erase_if(news_, [&](const NotificationTO& news) {
      if (news.type != type) return false;
      found.push_back(news);
      return true;
    });
    return found;
  }
  Change PollChange() {
    const auto changes = Poll(NotificationType::AllianceMembership);
    EXPECT_EQ(changes.size(), 1u);
    return changes.empty() ? Change::Unknown : changes[0].membership->status;
  }

 private:
  BatchResp Send(const std::string& request) { return gateway_.Send(MakeBatch(request)); }

  BatchReq MakeBatch(const std::string& request) {
    auto batch = FromText<BatchReq>("requests {" + request + "}");
    batch.id = ++lastId_;
    batch.authenticationTicket = login_.authenticationTicket;
    batch.lastNotificationsTime = toldTime_;
    batch.requests[0].timestamp = DateTimeToUnixMs(DeviceClock::Now());
    return batch;
  }

  void Hear(const NotificationTO& news) {
    EXPECT_TRUE(heard_.insert(news.id).second) << "told twice: " << veskel::ToJson(news);
    news_.push_back(news);
  }

  MortalGateway& gateway_;
  userservice::RespAllInOneLogin login_;
  int32_t lastId_ = 0;
  int64_t toldTime_ = 0;
  std::set<std::string> heard_;
  std::vector<NotificationTO> news_;
};

TEST(TwoPlayers, MeetInAnAllianceAndPart) {
  DrivenDeviceClock clock;
  MortalGateway gateway(1);
  Listener ada(gateway);
  Listener bruno(gateway);

  const std::string id = ada.Ask("type: ReqRepType_CreateAlliance createAlliance { name: 'Dawn' }")
                             .createAlliance->allianceId;
  const std::string named = "{ allianceId: '" + id + "' }";
  const std::string aboutBruno = "clide: '" + bruno.Clide() + "'";
  ada.Ask(
      "type: ReqRepType_UpdateAllianceSettings"
      "  updateAllianceSettings { type: AllianceType_ByRequest moto: 'Early' }");

  bruno.Ask("type: ReqRepType_RequestMembership requestMembership " + named);
  EXPECT_EQ(ada.PollChange(), Change::Requested);
  EXPECT_EQ(bruno.PollChange(), Change::Requested);
  EXPECT_FALSE(bruno.Ask("type: ReqRepType_ClaimMembership claimMembership " + named)
                   .claimMembership->alliance);
  ada.Ask("type: ReqRepType_ApproveMembership approveMembership { approved: true " + aboutBruno +
          "}");
  EXPECT_EQ(ada.PollChange(), Change::Approved);
  EXPECT_EQ(bruno.PollChange(), Change::Approved);
  for (int twice = 0; twice < 2; ++twice) {
    const auto joined = bruno.Ask("type: ReqRepType_ClaimMembership claimMembership " + named);
    EXPECT_EQ(joined.claimMembership->alliance->membersCount, 2);
  }
  EXPECT_EQ(ada.PollChange(), Change::Joined);
  EXPECT_EQ(bruno.PollChange(), Change::Joined);

  bruno.Ask("type: ReqRepType_SendChat sendChat { message: 'hello' scope: Scope_Alliance }");
  for (Listener* speaker : {&ada, &bruno}) {  // who has no rank that would let him in there
    speaker->Ask("type: ReqRepType_SendChat sendChat { message: 'trust me' scope: Scope_Lords }");
  }
  ada.Ask(
      "type: ReqRepType_SendChat sendChat { message: 'psst' scope: Scope_Whisper targetClide: '" +
      bruno.Clide() + "' }");
  EXPECT_EQ(ada.Poll(NotificationType::Chat).size(), 3u) << "with what she said herself";
  const auto heard = bruno.Poll(NotificationType::Chat);
  ASSERT_EQ(heard.size(), 2u);
  EXPECT_EQ(heard[1].chat->message, "psst");
  const std::string lords = "type: ReqRepType_GetChat getChat { scope: Scope_Lords count: 9 }";
  EXPECT_EQ(ada.Ask(lords).getChat->chatNotifications.size(), 1u);
  EXPECT_TRUE(bruno.Ask(lords).getChat->chatNotifications.empty());

  ada.Ask(
      "type: ReqRepType_GiftChest giftChest { timeLimitedChestId: 'copper-cluster' recipientClide: "
      "'" +
      bruno.Clide() + "' costs { type: ResourceType_Premium amount: 120 } }");
  EXPECT_EQ(bruno.Poll(NotificationType::Reward).size(), 3u) << "a crystal each";
  EXPECT_EQ(bruno.Poll(NotificationType::AllianceGift).size(), 1u);

  ada.Ask("type: ReqRepType_KickMember kickMember {" + aboutBruno + "}");
  EXPECT_EQ(bruno.PollChange(), Change::Kicked);
  bruno.Ask("type: ReqRepType_LeaveAlliance leaveAlliance " + named);  // as his client does then
  EXPECT_EQ(ada.PollChange(), Change::Kicked);
  ada.Ask("type: ReqRepType_SendChat sendChat { message: 'alone' scope: Scope_Alliance }");
  EXPECT_TRUE(bruno.Poll(NotificationType::Chat).empty());

  const commands::RespSync brunos = bruno.Sync();
  EXPECT_FALSE(brunos.player->alliance);
  ASSERT_EQ(brunos.missedNotifications.size(), 3u) << "only the gift, which he hasn't taken yet";
  EXPECT_EQ(brunos.missedNotifications[0].type, NotificationType::Reward);
  const commands::RespSync adas = ada.Sync();
  EXPECT_EQ(adas.player->alliance->membersCount, 1);
  EXPECT_EQ(adas.player->alliance->moto, "Early");
  EXPECT_EQ(adas.player->profile->allianceRole, "commander");
}

// Both can log in, and the gateway can start again, whatever one of them sends.
TEST(TwoPlayers, GetOnlyWhatOneMaySend) {
  DrivenDeviceClock clock;
  MortalGateway gateway(1);
  Listener ada(gateway);
  Listener bruno(gateway);
  const std::string id = ada.Ask("type: ReqRepType_CreateAlliance createAlliance { name: 'Dawn' }")
                             .createAlliance->allianceId;
  const std::string endless = "'" + std::string(1 << 20, 'x') + "'";
  const std::string toBruno = "clide: '" + bruno.Clide() + "'";
  bruno.Ask("type: ReqRepType_RequestMembership requestMembership { allianceId: '" + id +
            "' comment: " + endless + "}");
  bruno.Ask("type: ReqRepType_ClaimMembership claimMembership { allianceId: '" + id + "' }");

  std::string actions = "actions {}";
  for (int depth = 0; depth < 33; ++depth) {
    actions = "actions { [com.tavrin.vorn.config.promptAction] { onClosed {" + actions + "} } }";
  }
  actions += "actions { [com.tavrin.vorn.config.showReplayAction] { replayId: 'b7' } }";
  const std::string requests[] = {
      "SendChat sendChat { message: 'look' scope: Scope_Alliance " + actions + "}",
      "SendChat sendChat { scope: Scope_Alliance message: " + endless + "contestId: " + endless +
          "targetClide: " + endless + "}",
      "UpdateAllianceSettings updateAllianceSettings { moto: " + endless + "motd: " + endless + "}",
      "SetAllianceFlag setAllianceFlag { flag { emblem_id: " + endless + "} }",
      "SetPersonalFlag setPersonalFlag { flag { avatar_id: " + endless + "} }",
      "GiftChest giftChest { timeLimitedChestId: 'copper-cluster' recipientClide: '" +
          bruno.Clide() + "' message: " + endless + "}",
      "KickMember kickMember { comment: " + endless + toBruno + "}"};
  for (const std::string& request : requests) {
    ada.Ask("type: ReqRepType_" + request);
    EXPECT_LT(veskel::ToBytes(bruno.Sync()).size(), 1u << 18) << request.substr(0, 50);
  }
  EXPECT_LT(veskel::ToBytes(ada.Sync()).size(), 1u << 18);
  const auto lines = ada.Poll(NotificationType::Chat);
  ASSERT_FALSE(lines.empty());
  ASSERT_EQ(lines[0].chat->actions.size(), 1u) << "a battle is what players share";
  EXPECT_TRUE(veskel::As<config::ShowReplayAction>(lines[0].chat->actions[0].get()));
}

TEST(TwoPlayers, HearEachLineOnceWhateverIsLost) {
  DrivenDeviceClock clock;
  MortalGateway gateway(20);
  Listener ada(gateway);
  Listener bruno(gateway);
  std::mt19937 random(1);
  std::string said, heard;
  for (int step = 0; step < 80; ++step) {
    clock.Advance(std::chrono::seconds(1));
    if (random() % 2) {
      const std::string line = std::to_string(step) + " ";
      ada.Ask("type: ReqRepType_SendChat sendChat { message: '" + line +
              "' scope: Scope_Whisper targetClide: '" + bruno.Clide() + "' }");
      said += line;
    }
    switch (random() % 3) {
      case 0:
        bruno.LoseAnswer(/*twice=*/random() % 2);
        break;
      case 1:
        for (const auto& news : bruno.Poll(NotificationType::Chat)) heard += news.chat->message;
        break;
      default:
        break;
    }
  }
  for (const auto& news : bruno.Poll(NotificationType::Chat)) heard += news.chat->message;
  EXPECT_EQ(heard, said);
}

TEST(TwoPlayers, HearOfAnApplicationAndOfItsEnd) {
  DrivenDeviceClock clock;
  MortalGateway gateway(30);
  Listener ada(gateway);
  Listener bruno(gateway);
  const auto found = [](Listener& player, const std::string& name) {
    const auto reply =
        player.Ask("type: ReqRepType_CreateAlliance createAlliance { name: '" + name + "' }");
    player.Ask(
        "type: ReqRepType_UpdateAllianceSettings"
        "  updateAllianceSettings { type: AllianceType_ByRequest }");
    return reply.createAlliance->allianceId;
  };
  const auto apply = [](Listener& player, const std::string& allianceId) {
    player.Ask("type: ReqRepType_RequestMembership requestMembership { allianceId: '" + allianceId +
               "' }");
  };
  const std::string dawn = found(ada, "Dawn");
  apply(bruno, dawn);
  const commands::RespSync back = ada.Sync();  // it is no history to her
  for (const auto& past : back.historicNotifications) EXPECT_FALSE(past.membership);
  EXPECT_EQ(ada.PollChange(), Change::Requested);

  const std::string dusk = found(bruno, "Dusk");
  EXPECT_EQ(ada.PollChange(), Change::Cancelled);

  ada.Ask("type: ReqRepType_LeaveAlliance leaveAlliance { allianceId: '" + dawn + "' }");
  apply(ada, dusk);
  ada.Poll(NotificationType::AllianceMembership);
  bruno.Ask("type: ReqRepType_LeaveAlliance leaveAlliance { allianceId: '" + dusk + "' }");
  EXPECT_EQ(ada.PollChange(), Change::Declined) << "there is nobody left to answer";
}

// What news and answers tell him is what he finds at his next login.
TEST(TwoPlayers, KnowWhereTheyAreWhateverTheyDo) {
  DrivenDeviceClock clock;
  MortalGateway gateway(30);
  Listener players[] = {Listener(gateway), Listener(gateway), Listener(gateway)};
  std::string alliances[3];  // as each has heard; empty: none
  std::vector<std::string> founded = {"none"};
  std::mt19937 random(1);
  for (int step = 0; step < 120; ++step) {
    const size_t index = random() % 3;
    Listener& player = players[index];
    std::string& own = alliances[index];
    const std::string about = " clide: '" + players[random() % 3].Clide() + "' ";
    const std::string any = "{ allianceId: '" + founded[random() % founded.size()] + "' }";
    const std::string its = "{ allianceId: '" + own + "' }";
    clock.Advance(std::chrono::seconds(random() % 20));
    switch (random() % 9) {
      case 0: {
        const auto reply =
            player.Ask("type: ReqRepType_CreateAlliance createAlliance { name: 'Dawn' }");
        if (reply.createAlliance->allianceId.empty()) break;
        founded.push_back(own = reply.createAlliance->allianceId);
        if (random() % 2) {
          player.Ask(
              "type: ReqRepType_UpdateAllianceSettings"
              "  updateAllianceSettings { type: AllianceType_ByRequest }");
        }
        break;
      }
      case 1:
        player.Ask("type: ReqRepType_LeaveAlliance leaveAlliance " + its);
        own.clear();
        break;
      case 2:
        player.Ask("type: ReqRepType_KickMember kickMember {" + about + "}");
        break;
      case 3:
        player.Ask("type: ReqRepType_ChangeRole changeRole { newRole: 'officer'" + about + "}");
        break;
      case 4:
        player.Ask("type: ReqRepType_CancelMembership cancelMembership " + any);
        break;
      case 5:
        player.Ask("type: ReqRepType_ApproveMembership approveMembership { approved: true" + about +
                   "}");
        break;
      default:
        player.Ask("type: ReqRepType_RequestMembership requestMembership " + any);
    }
    for (size_t each = 0; each < 3; ++each) {
      for (const NotificationTO& news : players[each].Poll(NotificationType::AllianceMembership)) {
        const auto& change = *news.membership;
        if (change.clide != players[each].Clide()) continue;
        if (change.status == Change::Kicked) alliances[each].clear();
        if (change.status != Change::Approved) continue;
        const auto reply =
            players[each].Ask("type: ReqRepType_ClaimMembership claimMembership { allianceId: '" +
                              change.allianceId + "' }");
        if (reply.claimMembership->alliance) alliances[each] = change.allianceId;
      }
    }
  }
  for (size_t each = 0; each < 3; ++each) {
    const auto player = players[each].Sync().player;
    EXPECT_EQ(player->alliance ? player->alliance->id : "", alliances[each]);
  }
  EXPECT_GT(founded.size(), 3u);
}

}  // namespace
}  // namespace vorn
