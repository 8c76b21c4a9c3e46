// What he does with others and against them.

#include <fmt/format.h>

#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "config/operations/flags.h"
#include "config/operations/resources.h"
#include "config/operations/rewards.h"
#include "gateway/support/random_player.h"
#include "model/alliance/alliance_registry.h"
#include "model/chat/chats_manager.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/events/points_event_config.h"
#include "model/shop/chest_purchase.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/founding_commands.h"
#include "net/commands/alliance/joining_commands.h"
#include "net/commands/alliance/membership_commands.h"
#include "net/commands/alliance/project_commands.h"
#include "net/commands/chat/chat_commands.h"
#include "net/commands/contests/contest_commands.h"
#include "net/commands/contests/war_commands.h"
#include "net/commands/raids/raid_base_commands.h"
#include "net/commands/raids/raid_battle_commands.h"
#include "net/commands/raids/raid_token_commands.h"
#include "net/commands/shop/chest_commands.h"
#include "net/online_state.h"
#include "records/config/live.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

// What he does depends on where he stands: a member acts within his alliance, and a player without
// an open request looks for one. With a request pending he mostly waits, and one time in three
// withdraws it, unless it is already approved.
void RandomPlayer::MeetOthers() {
  const auto* request = user_.membershipRequest.get();
  const bool applies = request && (request->status == MembershipStatus::Requested ||
                                   request->status == MembershipStatus::Approved);
  if (user_.InAlliance()) {
    RunAlliance();
  } else if (!applies) {
    // A request in any state other than Requested or Approved doesn't hold him back from trying
    // again.
    LookForAlliance();
  } else if (OneIn(3) && request->status == MembershipStatus::Requested) {
    CancelAllianceJoinCommand::Enqueue(online_, request->allianceId);
  }
}

// One time in three he founds an alliance, otherwise he asks to join one. If he can't afford the
// founding, he doesn't try to join instead but leaves it for this turn.
void RandomPlayer::LookForAlliance() {
  const auto done = [](const VornServiceResult&) {};
  if (OneIn(3)) {
    if (!Afford(data_.Globals().allianceCreateCost.get())) return;
    // Name and type are each drawn from three, so names such as Dawn1 come up again and again, and
    // the type has a value from 0 to 2.
    const AllianceCharter charter{.name = fmt::format("Dawn{}", Below(3)),
                                  .motto = "Early",
                                  .type = static_cast<AllianceType>(Below(3)),
                                  .flag = RandomAllianceFlag(data_, Below(100))};
    return Await(CreateAllianceCommand::Request(online_, charter), done);
  }
  // Joining takes two requests in a row, the second sent from the handler of the first. The
  // handler copies done, which would otherwise be gone with this call.
  Await(GetAllianceRecommendationsCommand::Request(online_), [=, this](const auto& result) {
    if (!result.Response() || WasRefused(*result.Response())) return;
    const auto* to = Any(result.Response()->getAllianceRecommendations->alliances);
    // An empty list of recommendations ends the attempt.
    if (!to) return;
    Alliance& alliance = online_.Context().Alliances().PopulateFromTO(*to);
    Await(RequestJoinAllianceCommand::Request(online_, alliance, "Any room?"), done);
  });
}

// Open requests to join are approved first, then comes one act out of nine. It is for members
// only: the alliance and his membership are used without a check, and MeetOthers sees to that.
void RandomPlayer::RunAlliance() {
  Alliance& alliance = *user_.GetAlliance();
  AllianceMember& self = *user_.AllianceMembership();
  ChatsManager& chat = online_.Context().Chat();
  for (const auto& item : chat.GetScopeChannel(ChatScope::AllianceNotification).Chats()) {
    const auto* request = item->Membership();
    // The channel also holds messages that are no requests, and requests already dealt with.
    if (!request || request->status != MembershipStatus::Requested) continue;
    ApproveMembershipCommand::Approve(online_, request->clide);
  }
  // The pick can be himself. Leaving and abdicating look out for that, while kicking and changing
  // roles go by what the member's rights allow.
  AllianceMember* other = *Any(alliance.Members().All());
  switch (Below(9)) {
    case 0:
      LeaveAllianceCommand::Enqueue(online_, other == &self ? "" : other->clide);
      return;
    case 1:
      if (self.CanKickOrChangeRole(*other)) {
        KickAllianceMemberCommand::CreateAndEnqueue(online_, *other, "Nothing personal");
      }
      return;
    case 2:
      // A king who doesn't abdicate this time goes on to the next branch and may change a role
      // instead. When no role can be given, nothing is sent.
      if (isRestless && self.IsKing() && other != &self && OneIn(2)) {
        AbdicateAllianceRoleCommand::CreateAndEnqueue(online_, *other, self);
      } else if (const auto roles = self.GetChangableRolesToMember(*other); !roles.empty()) {
        ChangeAllianceRoleCommand::CreateAndEnqueue(online_, *other, *Any(roles));
      }
      return;
    case 3:
      // The command is given no text, so the new one has to be in the alliance before it is made.
      alliance.info.motd = fmt::format("Day {}", Below(100));
      return UpdateAllianceSettingsCommand::CreateAndEnqueue(online_);
    case 4:
      return Await(GetAllianceMembersCommand::Request(online_, alliance), [](const auto&) {});
    case 5:
      return SendChatCommand::CreateAndEnqueue(online_, "Hello",
                                               chat.GetWhisperChannel(other->clide, other->name));
    case 6: {
      const ChestPurchase gift{.chest = *Any(data_.shopChests)};
      // Only a chest that has a price and is no box gacha is given away. For the rest he pays
      // nothing and sends nothing.
      const bool isForFriends =
          HasCost(gift.chest.cost.get()) && !IsBoxGacha(gift.chest.clientChest());
      if (!isForFriends || !Afford(&gift.cost)) return;
      // Unlike the other requests here, this one doesn't go through Await. Its handler is kept in
      // refund_, and a refusal makes the ledger forget what it expected.
      refund_ = GiftChestCommand::Request(online_, gift, other->clide, "For you")
                    ->Then([this](const auto& response) {
                      if (WasRefused(response)) ledger.Forget();  // the other has left
                    });
      return;
    }
    case 7: {
      const config::AllianceProjectTemplate& project = *Any(data_.allianceProjects);
      // The same amount is checked against his means and then sent, so the two can't differ.
      const config::Resource gift{project.resourceRequired->type, DonationChunkAmount(&project)};
      if (!Afford(&gift)) return;
      return Await(ContributeToAllianceProjectCommand::Request(online_, project, gift.amount,
                                                               online_.NowMs()),
                   [](const auto&) {});
    }
    default:
      return SendChatCommand::CreateAndEnqueue(online_, "Hello all",
                                               chat.GetScopeChannel(ChatScope::Alliance));
  }
}

void RandomPlayer::Compete() {
  switch (Below(5)) {
    case 0:
      return EnterContest(config::ContestType::PersonalTournament);
    case 1:
      return EnterContest(config::ContestType::EliteMode);
    case 2:
      return EnterContest(config::ContestType::KingdomLeague);
    case 3:
      return GoToWar();
    default:
      // The tokens are harvested before the raid, not after it.
      HarvestRaidTokensCommand::TryCreateAndEnqueue(online_);
      return GoOnRaid();
  }
}

// A contest in its post stage is skipped for Premium if he can afford skipping. The kingdom league
// is the exception: it is started in whatever stage it is.
void RandomPlayer::EnterContest(config::ContestType type) {
  ContestStageBase& stage = user_.Contests().Get(type);
  if (stage.StageTemplate().type == config::ContestStageType::ContestStagePost &&
      type != config::ContestType::KingdomLeague) {
    if (AffordSkipping()) PayToSkipContestCommand::TryAndEnqueue(online_, type);
  } else {
    // The stage chooses the contest and hands it to this callback, which sends the request. The
    // function that comes as second argument is not called.
    stage.StartContest([this](const config::ContestTemplate& contest, std::function<void()>) {
      Await(StartContestCommand::Request(online_, contest), [](const auto&) {});
    });
  }
}

void RandomPlayer::GoToWar() {
  // An earned promotion goes first and takes up the whole turn, so he attacks no node until a
  // later call.
  if (user_.GetAlliance() && user_.GetAlliance()->info.leaguePromotionEarned) {
    return ClaimAlliancePromotionCommand::Enqueue(online_);
  }
  const WarProgress::Node* node =
      user_.Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
  if (!node) return;
  // The command is needed again when the reply comes, long after this call may have returned, so
  // the handler shares its ownership.
  const auto command = std::make_shared<AttackWarNodeCommand>(online_, node->nodeId);
  if (!Afford(command->Cost())) return;
  Await(command->Execute(), [this, command](const VornServiceResult& result) {
    auto setup = command->MakeWorldSetup(result);
    // Without a setup there is no battle, and battle_ stays as it was.
    if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
  });
}

// A raid goes in steps, each begun from the handler of the one before: lock the base, attack it,
// and make the battle from the reply. No event, no base, too little to pay with or no lock ends it
// early.
void RandomPlayer::GoOnRaid() {
  const auto* event = online_.Context().PointsEvents().GetCurrentRunningPointsEvent();
  if (!event || event->allianceRaidBases.empty()) return;
  // The base is copied, and below so is the event's id, because the handlers run later, when the
  // event may have changed or gone.
  const liveconfig::AllianceRaidBase base = *Any(event->allianceRaidBases);
  if (!user_.resources.CanAfford({base.cost.get(), 1})) return;
  auto lock = AllianceRaidBaseLockCommand::Enqueue(online_, event->id, base.id);
  if (!lock) return;
  Await(*lock, [this, base, eventId = event->id](const VornServiceResult&) {
    // One time in four he gives the base free again without a fight.
    if (OneIn(4)) return AllianceRaidBaseUnlockCommand::Enqueue(online_, eventId, base.id);
    const auto command = std::make_shared<AttackRaidBaseCommand>(online_, eventId, base);
    Await(command->Execute(), [this, command](const VornServiceResult& result) {
      auto setup = command->MakeWorldSetup(result);
      if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
    });
  });
}

}  // namespace vorn
