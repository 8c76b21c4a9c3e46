/*
 * Drives the queue that gathers granted rewards into dialogs and opens these one after another.
 * The queue hands its callbacks to BusyUi, which keeps them until a test calls HaveTime; a
 * callback may then open a dialog, which ShowRewards writes down as text in shown. The next dialog
 * needs closeDialog and another HaveTime, so the tests alternate the two. Event pop-ups and a
 * tournament result are written to the same list, which lets one comparison check the order of
 * everything the player sees.
 */
#include "model/rewards/reward_queue.h"

#include <gtest/gtest.h>

#include <map>
#include <utility>

#include "config/entities/query_env.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/context/player_ui.h"
#include "model/events/user_event_news.h"
#include "model/events/user_event_points.h"
#include "model/notifications/reward_notification.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_records.h"
#include "records/config/ui.h"

namespace vorn {
namespace {

using config::ResourceType;
using config::RewardSourceType;

// A player who is busy until the test says otherwise.
class BusyUi : public PlayerUi {
 public:
  bool canShowNow = false;
  std::vector<std::string> shown;  // the rewards of each dialog, with their counts
  std::function<void()> closeDialog;

  bool CanShowRewardsNow() override { return canShowNow; }
  void ShowRewards(std::shared_ptr<RewardDialogCollection> collection,
                   std::function<void()> closed) override {
    // Two equal chests of a gift read "gift, 2 copper-crystal", and two different rewards in one
    // dialog read "1 silver-crystal, 1 Gold".
    std::string text = collection->IsGift() ? "gift" : "";
    for (const auto& count : collection->Counts()) {
      if (!text.empty()) text += ", ";
      text += std::to_string(count.rewards.size()) + " " + count.Template()->sourceId;
    }
    shown.push_back(text);
    // Kept and not called, so the dialog counts as open until the test closes it.
    closeDialog = std::move(closed);
  }
  void QueueNonBattle(std::function<void()> callback, std::string_view,
                      Priority priority) override {
    // The multimap runs the smallest priority value first and keeps the order of arrival among
    // equal ones.
    waiting_.emplace(priority, std::move(callback));
  }

  void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
    // Kept apart from waiting_, so HaveTime does not run these; a test has to call them itself.
    atHome.push_back(std::move(callback));
  }
  std::vector<std::function<void()>> atHome;

  // Runs what waits until a dialog opens.
  void HaveTime() {
    // Callbacks that add nothing to shown are passed over, and the loop stops at the first that
    // does or when none is left.
    for (const size_t before = shown.size(); shown.size() == before && !waiting_.empty();) {
      // The entry leaves the map before it is called, because a callback may queue another, which
      // could then be the one at the front.
      const auto callback = std::move(waiting_.begin()->second);
      waiting_.erase(waiting_.begin());
      callback();
    }
  }

 private:
  std::multimap<Priority, std::function<void()>> waiting_;
};

struct RewardQueueTest : testing::Test, DemoPlayer {
  RewardQueueTest() {
    // The context owns the ui from here on; the raw pointer is just the test's way to it and must
    // not be deleted.
    context.ports.ui = std::unique_ptr<PlayerUi>(ui);
    // With the feature off, gold from a quest is stashed. ChoosesWhatBecomesOfAReward turns it on
    // to see the same gold claimed.
    context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::DataDriveCurrencyStash,
                                                    false);
  }

  // The source id stands for the reward in what is shown.
  template <class Reward>
  static GrantedReward Granted(std::string name, Reward reward, RewardSourceType source) {
    reward.sourceId = std::move(name);
    reward.sourceType = source;
    auto granted = std::make_shared<commands::RewardTO>();
    granted->rewardTemplate = std::move(reward);
    return granted;
  }
  static GrantedReward Chest(std::string chestId, RewardSourceType source) {
    config::ChestReward chest;
    chest.chestId_id = chestId;
    return Granted(chestId, chest, source);
  }
  static GrantedReward Currency(ResourceType type, int32_t amount, RewardSourceType source) {
    config::CurrencyReward currency;
    currency.resource = config::Resource{type, amount};
    return Granted(std::string(Name(type)), currency, source);
  }

  BusyUi* ui = new BusyUi;
  RewardQueue& queue = user.Records().rewardQueue;
};

TEST_F(RewardQueueTest, ChoosesWhatBecomesOfAReward) {
  const auto mode = [this](const GrantedReward& reward) {
    return GetRewardClaimMode(context, reward->rewardTemplate.get());
  };
  using enum RewardClaimMode;
  EXPECT_EQ(mode(Chest("copper-crystal", RewardSourceType::Quest)), Stash);
  EXPECT_EQ(mode(Granted("", config::BattleBoosterReward(), RewardSourceType::Quest)), Claim);
  EXPECT_EQ(mode(Currency(ResourceType::Gold, 5, RewardSourceType::Quest)), Stash);  // has a cap
  EXPECT_EQ(mode(Currency(ResourceType::Premium, 5, RewardSourceType::Quest)), Claim);
  EXPECT_EQ(mode(Currency(ResourceType::Stones, 5, RewardSourceType::Quest)), Claim);
  // Type and source decide together: the 5 stones that are claimed from a quest are stashed when
  // they were bought.
  EXPECT_EQ(mode(Currency(ResourceType::Stones, 5, RewardSourceType::IAP)), Stash);

  context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::DataDriveCurrencyStash, true);
  EXPECT_EQ(mode(Currency(ResourceType::Gold, 5, RewardSourceType::Quest)), Claim);
  config::CurrencyReward stashed;
  stashed.resource = config::Resource{ResourceType::Premium, 5};
  // The mark on the reward outweighs its type, as Premium from a quest is claimed without it.
  stashed.stashed = true;
  EXPECT_EQ(mode(Granted("", stashed, RewardSourceType::Quest)), Stash);
}

TEST_F(RewardQueueTest, ShowsOneDialogAfterAnother) {
  constexpr auto kSource = RewardSourceType::Chest;
  queue.Enqueue(Currency(ResourceType::Premium, 5, kSource));
  queue.Enqueue(Chest("copper-crystal", kSource));
  queue.Enqueue(Currency(ResourceType::Premium, 5, kSource));
  queue.Enqueue(Currency(ResourceType::Premium, 6, kSource));
  EXPECT_TRUE(ui->shown.empty());

  ui->HaveTime();  // what is stashed comes first
  // The open dialog takes in nothing more. These two share a new one, which still goes ahead of
  // the Premium that has waited longer.
  queue.Enqueue(Chest("silver-crystal", kSource));
  queue.Enqueue(Currency(ResourceType::Gold, 7, kSource));
  ui->HaveTime();
  // Three rounds open the dialogs that are left and the fourth closes the last. The two grants of
  // 5 Premium are alike and count as "2 Premium", while the 6 get a dialog of their own.
  for (int i = 0; i < 4; ++i) {
    ui->closeDialog();
    ui->HaveTime();
  }
  EXPECT_EQ(ui->shown, (std::vector<std::string>{"1 copper-crystal", "1 silver-crystal, 1 Gold",
                                                 "2 Premium", "1 Premium"}));
  EXPECT_TRUE(queue.Waiting().empty());
}

TEST_F(RewardQueueTest, ShowsAPurchaseOnTheSpotAndOnlyOnce) {
  queue.Enqueue(Chest("copper-crystal", RewardSourceType::IAP));  // while the player is travelling
  ui->canShowNow = true;
  queue.Enqueue(Chest("copper-crystal", RewardSourceType::CampaignReward));
  EXPECT_TRUE(ui->shown.empty());
  // A purchase opens its dialog within Enqueue once the ui allows it, which the campaign's chest
  // before it did not do. The purchase made while travelling is still waiting and comes along,
  // hence a count of 2.
  queue.Enqueue(Chest("copper-crystal", RewardSourceType::IAP));
  EXPECT_EQ(ui->shown, std::vector<std::string>{"2 copper-crystal"});

  // What the earlier calls have queued must not bring the purchases up again. After closing, just
  // the chest of the campaign is left.
  ui->HaveTime();
  ui->closeDialog();
  ui->HaveTime();
  EXPECT_EQ(ui->shown, (std::vector<std::string>{"2 copper-crystal", "1 copper-crystal"}));
}

TEST_F(RewardQueueTest, TellsOfAnEventBeforeItShowsAPrizeOfIt) {
  SetLive(context, EndlessEvent());
  user.Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  user.EventPoints().PopulateFromTOs({});
  user.EventPoints().Update();
  // The pop-up writes its id into the list of dialogs, so that its place among them can be
  // compared.
  const Subscription invited =
      user.EventNews().popUpDue.Subscribe([this](auto& event) { ui->shown.push_back(event.id); });

  queue.Enqueue(Currency(ResourceType::Premium, 5, RewardSourceType::PointsEvent));
  ui->HaveTime();
  // The prize is held back even though the ui had time, until the callbacks for the home base have
  // run.
  EXPECT_TRUE(ui->shown.empty());
  while (!ui->atHome.empty()) {
    // The list is emptied before the loop, since a callback may add to atHome and that would
    // invalidate the iteration.
    for (const auto& callback : std::exchange(ui->atHome, {})) callback();
    ui->HaveTime();
  }
  EXPECT_EQ(ui->shown, (std::vector<std::string>{"endless", "1 Premium"}));
}

TEST_F(RewardQueueTest, ShowsThePrizesOfAnEventBeforeItInvitesToTheNext) {
  // An event lasts 100 ms from its start, so "first" runs from 100 to 200 and "second" from 200 to
  // 300, with the clock at 250 inside the second.
  const auto during = [](const std::string& id, int start) {
    return "pointsEvents { id: '" + id +
           "' liveStatus: LiveStatus_Live eventStartTime: " + std::to_string(start) +
           " eventEndTime: " + std::to_string(start + 100) + " }";
  };
  now = UnixMsToDateTime(250);
  SetLive(context, during("first", 100) + during("second", 200));
  user.Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  user.EventPoints().PopulateFromTOs({{.eventId = "first", .points = 5}});
  user.EventPoints().Update();
  const auto earnPrize = [this](ResourceType type, int64_t time, RewardSourceType source) {
    const GrantedReward prize = Currency(type, 5, source);
    // The time must be set before the reward is queued, as it tells to which of the two events a
    // prize belongs.
    prize->timestamp = time;
    queue.Enqueue(prize);
  };
  const Subscription told =
      user.EventNews().popUpDue.Subscribe([this](auto& event) { ui->shown.push_back(event.id); });

  earnPrize(ResourceType::Premium, 150, RewardSourceType::PointsEvent);
  // Prizes of a leaderboard come after the end of their event, so at 250 this one belongs to
  // "first", while the gold of the same moment belongs to "second".
  earnPrize(ResourceType::Stones, 250, RewardSourceType::PointsEventLeaderboard);
  earnPrize(ResourceType::Gold, 250, RewardSourceType::PointsEvent);
  ui->HaveTime();
  while (!ui->atHome.empty()) {
    // One after the other, as the home base shows them.
    const auto next = ui->atHome.front();
    ui->atHome.erase(ui->atHome.begin());
    next();
    // Closes and opens dialogs until a round adds nothing to shown, so all that one callback has
    // set free is seen before the next callback runs.
    for (size_t before = 0; before != ui->shown.size();) {
      before = ui->shown.size();
      // The member is cleared before the call, so no dialog is closed twice and one that opens
      // during the call keeps its own closing function.
      if (ui->closeDialog) std::exchange(ui->closeDialog, nullptr)();
      ui->HaveTime();
    }
  }
  EXPECT_EQ(ui->shown,
            (std::vector<std::string>{"first", "1 Stones", "1 Premium", "second", "1 Gold"}));
}

TEST_F(RewardQueueTest, TellsHowATournamentHasEndedBeforeItShowsAPrizeOfIt) {
  queue.Enqueue(Currency(ResourceType::Premium, 5, RewardSourceType::Quest));
  // The result waits in the same line as the dialogs, behind the Premium that was queued before
  // it.
  ui->QueueNonBattle([this] { ui->shown.push_back("result"); }, "", PlayerUi::Priority::Standard);
  commands::NotificationTO news;
  news.reward = *Chest("copper-crystal", RewardSourceType::PersonalTournamentReward);
  // Replaces the chest id that Chest() has put there, so the dialog reads "1 prize".
  news.reward->rewardTemplate->sourceId = "prize";
  std::make_shared<RewardNotification>(context, news)->Dispatch(NotificationPeriod::Live);
  ui->HaveTime();
  ui->closeDialog();
  // HaveTime stops after "result", which counts as something shown, so the prize takes a second
  // call.
  ui->HaveTime();
  ui->HaveTime();
  EXPECT_EQ(ui->shown, (std::vector<std::string>{"1 Premium", "result", "1 prize"}));
}

TEST_F(RewardQueueTest, AnnouncesNothingThatTheConfigLacks) {
  const auto hearOf = [this](const std::string& id, auto reward) {
    commands::NotificationTO news;
    news.reward = *Granted(id, reward, RewardSourceType::Admin);
    news.reward->id = id;
    // Linking resolves the ids against the config; "of-tomorrow" is not found there, and the queue
    // has to cope with a reward that points to nothing.
    veskel::Link(news, context.Data().Root());
    std::make_shared<RewardNotification>(context, news)->Dispatch(NotificationPeriod::Live);
    return queue.Waiting().size();
  };
  config::TroopUnlockReward troop;
  troop.troopUpgradePath_id = "of-tomorrow";
  config::PowerCoreReward core;
  core.powerCoreTemplate_id = "of-tomorrow";
  EXPECT_EQ(hearOf("new troop", troop), 0u);
  EXPECT_EQ(hearOf("new core", core), 0u);
  troop.troopUpgradePath_id = "lum-rampart";
  // The sizes are those of the whole queue, so 1 also means that neither of the unknown rewards
  // has slipped in.
  EXPECT_EQ(hearOf("troop", troop), 1u);
}

TEST_F(RewardQueueTest, RevealsAQuestInADialogOfItsOwn) {
  constexpr auto kSource = RewardSourceType::PromoCode;
  queue.Enqueue(Granted("code", config::SwitchReward(), kSource));
  queue.Enqueue(Granted("code", config::TroopUnlockReward(), kSource));
  // Source and id are the same, which puts a troop and a currency into one dialog in the next
  // test, but a switch stays apart from the troop.
  EXPECT_EQ(queue.Waiting().size(), 2u);
}

TEST_F(RewardQueueTest, ShowsTogetherWhatOneBattleOfACampaignOrOneCodeBrings) {
  const auto bringing = [](const std::string& source, GrantedReward reward) {
    // Overwrites the id given by Granted or Currency, because rewards are put together by this id
    // as well as by their source type.
    reward->rewardTemplate->sourceId = source;
    return reward;
  };
  for (const auto type : {RewardSourceType::CampaignReward, RewardSourceType::PromoCode}) {
    ui->shown.clear();
    queue.Enqueue(bringing("first", Granted("", config::TroopUnlockReward(), type)));
    queue.Enqueue(bringing("first", Currency(ResourceType::Premium, 5, type)));
    queue.Enqueue(bringing("second", Currency(ResourceType::Premium, 5, type)));
    for (int i = 0; i < 2; ++i) {
      ui->HaveTime();
      ui->closeDialog();
    }
    // Must open nothing more, and so the next type starts with an empty queue.
    ui->HaveTime();
    EXPECT_EQ(ui->shown, (std::vector<std::string>{"1 first, 1 first", "1 second"})) << Name(type);
  }
}

TEST_F(RewardQueueTest, KeepsGiftsOfOneSenderTogether) {
  const auto gift = [](std::string sender, std::string message) {
    GrantedReward reward = Chest("copper-crystal", RewardSourceType::Gift);
    // Ensure creates the tag, which the next line then relies on.
    reward->rewardTemplate->giftTag.Ensure().senderClide = std::move(sender);
    reward->rewardTemplate->giftTag->senderMessage = std::move(message);
    return reward;
  };
  queue.Enqueue(gift("ada", "Well done"));
  queue.Enqueue(gift("ada", "Well done"));
  queue.Enqueue(gift("ada", "Again"));
  queue.Enqueue(gift("bo", "Well done"));
  // Sender and message both have to match: the first two gifts share a dialog, while another
  // message from "ada" and the same words from "bo" get one each.
  ASSERT_EQ(queue.Waiting().size(), 3u);
  ui->HaveTime();
  EXPECT_EQ(ui->shown, std::vector<std::string>{"gift, 2 copper-crystal"});
}

TEST_F(RewardQueueTest, ShowsWhatHasTakenEffectWithoutAClaim) {
  queue.EnqueueNoClaim({config::PlayerXPReward()});
  // Experience alone is not worth a dialog, and next to a league level it is left out of the one
  // that opens.
  EXPECT_TRUE(queue.Waiting().empty());

  queue.EnqueueNoClaim({config::PlayerXPReward(), config::LeagueLevelReward()});
  ASSERT_EQ(queue.Waiting().size(), 1u);
  const auto& counts = queue.Waiting().front()->Counts();
  ASSERT_EQ(counts.size(), 1u);
  EXPECT_EQ(counts.front().claimMode, RewardClaimMode::NoClaim);
  EXPECT_TRUE(veskel::As<config::LeagueLevelReward>(counts.front().Template()));
}

TEST(RewardDialogCollection, HasAnotherDialogForGifts) {
  config::GameConfig game;
  game.mavelAssets.emplace_back().id = "usual";
  game.mavelAssets.emplace_back().id = "gift";
  game.uiConfig.Ensure().rewardDialog_id = "usual";
  game.uiConfig.Ensure().crystalGiftDialog_id = "gift";
  const GameData withDialogs(std::move(game));
  const GameData without{config::GameConfig()};

  const auto dialog = [](RewardSourceType source, const QueryEnv& env) {
    config::ChestReward chest;
    chest.sourceType = source;
    const auto granted = std::make_shared<commands::RewardTO>();
    granted->rewardTemplate = chest;
    RewardDialogCollection collection;
    collection.AddReward(granted, RewardClaimMode::Stash);
    // Without an asset the pointer is null, which the lambda turns into "none".
    const config::MavelAsset* asset = collection.GetDialogAsset(env);
    return asset ? asset->id : "none";
  };
  EXPECT_EQ(dialog(RewardSourceType::IAP, {.data = withDialogs}), "usual");
  EXPECT_EQ(dialog(RewardSourceType::Gift, {.data = withDialogs}), "gift");
  // The baked data is the fallback when the live data has no such dialog; with neither, there is
  // none.
  EXPECT_EQ(dialog(RewardSourceType::Gift, {.data = without, .baked = &withDialogs}), "gift");
  EXPECT_EQ(dialog(RewardSourceType::Gift, {.data = without}), "none");
}

}  // namespace
}  // namespace vorn
