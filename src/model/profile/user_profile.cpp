/*
 * Builds the user's profile, fills it from a server's sync or from files on the device, and reacts
 * when resources, the membership or the home base change. PopulateFromSync and Load both fill it
 * through PopulateFromTO, which also loads the village if the record has one. Load then takes the
 * presence of a world as the sign that there is a game to continue, and otherwise may begin a new
 * one. A sync is written to one file and the state of play to another, and Load prefers the
 * latter.
 */
#include "model/profile/user_profile.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "config/access/config.h"
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/logging/logger.h"
#include "foundation/time/server_time.h"
#include "model/alliance/alliance.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/chat/chats_manager.h"
#include "model/collections/player_collections.h"
#include "model/contests/user_contests.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_news.h"
#include "model/events/user_event_points.h"
#include "model/events/user_event_points_rewards.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_scheduled_items.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_rooster_data.h"
#include "model/progress/user_campaign.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_boosts.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "records/net/base_ops.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;

constexpr std::string_view kServersCopy = "MyProfile.bytes";
constexpr std::string_view kOfflineFile = "OfflineProfile.bytes";

std::vector<model::BattleResultTO> ListLatest(const std::vector<model::BattleResultTO>& attacks) {
  constexpr ptrdiff_t kAttacksKept = 20;
  // Takes the end of the list, so the newest attacks have to come last: of 25 the first five are
  // left out. A shorter list is copied whole.
  std::vector<model::BattleResultTO> latest(
      attacks.end() - std::min(std::ssize(attacks), kAttacksKept), attacks.end());
  for (auto& attack : latest) attack.debugInfo.clear();  // longer than all the rest
  return latest;
}

// Some servers list each change of an application, not only how it stands.
bool HasLaterChange(const std::vector<model::AllianceMembershipRequestTO>& changes,
                    const model::AllianceMembershipRequestTO& request) {
  return std::ranges::any_of(changes, [&](const auto& other) {
    // The list that is searched contains the request itself, so only a strictly later time may
    // count.
    return other.clide == request.clide && other.allianceId == request.allianceId &&
           other.timestamp > request.timestamp;
  });
}

}  // namespace

// Passing itself as the user makes the base constructor leave the attaching to this one. New
// components belong before AttachComponents, or they would never be attached.
UserProfile::UserProfile(ModelContext& context) : PlayerProfile(context, this) {
  records_ = Add<UserRecords>();
  contests_ = Add<UserContests>();
  quests_ = Add<UserQuests>();
  stats_ = Add<PlayerStats>();
  campaign_ = Add<UserCampaign>();
  timelines_ = Add<UserTimelines>();
  inventory_ = Add<UserInventory>();
  roosterData_ = Add<UserRoosterData>();
  boosts_ = Add<UserBoosts>();
  scheduledItems_ = Add<UserScheduledItems>();
  eventPoints_ = Add<UserEventPoints>();
  eventNews_ = Add<UserEventNews>();
  eventPointsRewards_ = Add<UserEventPointsRewards>();
  recommendedBundles_ = Add<UserRecommendedBundles>();
  collections_ = Add<PlayerCollections>();
  AttachComponents();

  resourcesChanged_ =
      resources.changed.Subscribe([this](ResourceType type, int32_t total, int32_t change) {
        HandleResourceChanged(type, total, change);
      });
  // Without a home base there is room for nothing.
  resources.capOf = [this](ResourceType type) {
    // Asked anew each time, because the world can be replaced. A cap of 0 only stops gains:
    // amounts that came in through Restore before the world was loaded stay.
    return World() ? World()->GetResourceCap(type) : 0;
  };
}

UserProfile::~UserProfile() {
  if (World()) World()->End();  // while he is still the user
  // Keeps the context from pointing to a destroyed profile. If another profile is the user by now,
  // that one stays.
  if (Context().user == this) Context().user = nullptr;
}

// ---- Where the profile comes from ----

void UserProfile::PopulateFromTO(const model::PlayerTO& to, bool snapshot) {
  PlayerProfile::PopulateFromTO(to, snapshot);
  isFilled_ = true;
  // Comes after isFilled_ is set, so listeners already find a filled profile. Copies of other
  // bases stay silent.
  if (IsSessionUser()) Context().events.userFilled.Raise(to);
}

void UserProfile::PopulateFromSync(const commands::RespSync& sync) {
  if (!sync.player) {
    Logger::WarnCh(LogChannels::Comms, "The sync has no player.");
    return;
  }
  // Has to come first, since the filter below compares with the clide and the membershipRequest
  // that this fills in.
  PopulateFromTO(*sync.player, /*snapshot=*/false);
  earlierMembershipRequests = sync.recentMembershipNotifications;
  // Leaves the user's own open applications to alliances other than that of the current request;
  // without a current one, none stay. If an alliance is listed as Requested at time 10 and with
  // another status at 20, the first entry goes because of the later change and the second because
  // of its status. Later changes are looked up in the sync's list, because erase_if moves the
  // elements of this one while it runs.
  std::erase_if(earlierMembershipRequests, [&](const auto& request) {
    return request.clide != clide || request.status != MembershipStatus::Requested ||
           !membershipRequest || request.allianceId == membershipRequest->allianceId ||
           HasLaterChange(sync.recentMembershipNotifications, request);
  });
  // Without an expiry in the sync, the time that the records already have stays.
  if (sync.shieldExpiry > 0) records_->shieldExpiryTime = UnixMsToDateTime(sync.shieldExpiry);
  contests_->PopulateFromTOs(sync.contest);
  records_->recentAttacks.insert(records_->recentAttacks.end(), sync.attackLog.begin(),
                                 sync.attackLog.end());
  skillFactor = sync.skillFactor == 0 ? 1 : sync.skillFactor;
  eventPoints_->PopulateFromTOs(sync.pointsEventParticipations);
  eventPointsRewards_->PopulateFromTOs(sync.eventRewardRecord);
  // Without a world the record would have no village layout, and Load couldn't restore the base
  // from it.
  if (World() && Context().device.userStore) {
    Context().device.userStore->Save(PopulateToTO(), kServersCopy);
  }
}

// Together, so that no kill leaves a battle with the player from before or after it.
void UserProfile::Save() {
  // Load doesn't look at the server's copy once it has read this file. Saving without a world
  // would therefore hide a copy that still has a village.
  if (!World() || !Context().device.userStore) return;
  const commands::RespSync kept{.player = PopulateToTO(),
                                .attackLog = ListLatest(records_->recentAttacks),
                                .activeAttack = offlineAttack,
                                .serverTime = DateTimeToUnixMs(Context().Now())};
  Context().device.userStore->Save(kept, kOfflineFile);
}

void UserProfile::Load(bool canCreateNew, const config::PrototypeConfig* prototype) {
  veskel::Box<model::PlayerTO> kept;
  // With a prototype the files are ignored, and the game begins from the prototype instead.
  if (auto& store = Context().device.userStore; store && !prototype) {
    const veskel::VeskelRoot* root = &Context().Data().Root();
    if (auto own = store->Load<commands::RespSync>(kOfflineFile, root)) {
      kept = std::move(own->player);
      offlineAttack = std::move(own->activeAttack);
      records_->recentAttacks = std::move(own->attackLog);
      // The device's clock was set back: every timer would stand still until it had caught up.
      if (own->serverTime > DateTimeToUnixMs(Context().Now())) {
        // Done before the profile is filled below, so whatever reads the server time during the
        // filling gets the corrected one.
        ServerTime::Instance().SetCurrentTime(own->serverTime);
      }
    } else if (auto copy = store->Load<model::PlayerTO>(kServersCopy, root)) {
      kept = std::move(*copy);
    }
  }
  if (kept) {
    Logger::InfoCh(LogChannels::Persistence, "Populating from offline");
    PopulateFromTO(*kept, /*snapshot=*/false);
  }
  // The kept record had a village, or a world was set before; either way there is nothing to
  // create.
  if (World()) return;
  if (!canCreateNew) {
    Logger::WarnCh(LogChannels::Persistence, "Profile load: world is null.");
    return;
  }
  Logger::InfoCh(LogChannels::Persistence, "creating new install");
  // A kept record without a village is already filled in at this point, and an empty one would
  // overwrite it. With nothing kept, the empty record still takes every component through its
  // filling steps.
  if (!kept) PopulateFromTO({}, /*snapshot=*/false);  // the first level, offers and the like
  BeginGame(prototype);
}

void UserProfile::BeginGame(const config::PrototypeConfig* prototype) {
  const GameData& data = Context().Data();
  if (Context().features.Features_OverrideTutorialGroup < 1) Faction().AssignRandom();
  if (prototype) {
    Troops().PopulateFromPrototype(*prototype);
    Squads().PopulateFromPrototype(*prototype);
  } else {
    Troops().EnsureDefaultTroops();
  }
  const config::CampaignLevel* village = prototype
                                             ? prototype->campaignLevel()
                                             : data.GetCampaignLevelById(GetDefaultVillageId(
                                                   data, Context().features, /*mockedComms=*/true));
  // Without a level, or for a level that has no layout, the village is loaded from an empty
  // layout.
  LoadVillage(village && village->layout ? *village->layout : config::VillageLayout());

  const config::Globals& globals = data.Globals();
  // Has to follow the village, because the caps come from the world. Without one, Set would cut
  // each seed of a capped type to 0.
  for (const config::Resource& seed : GetSeededResources(data)) {
    resources.Set(seed.type, seed.amount);
  }
  profileExtra.freeBattleStoneTopups = globals.initialFreeBattleStoneTopups;
  profileExtra.tutorialGroup = static_cast<int32_t>(globals.abTestTrackerTutorialGroup);
}

bool UserProfile::IsNewInstall(const ModelContext& context) {
  const auto& store = context.device.userStore;
  // Without a store nothing can have been kept, so that counts as new too.
  return !store || !(store->HasFile(kOfflineFile) || store->HasFile(kServersCopy));
}

void UserProfile::Delete(ModelContext& context) {
  if (!context.device.userStore) return;
  // Both have to go: if only the offline file were deleted, Load would bring the player back from
  // the server's copy.
  for (const auto file : {kOfflineFile, kServersCopy}) context.device.userStore->Delete(file);
}

// ---- What changes with the rest ----

void UserProfile::SetWorld(std::unique_ptr<HomeWorld> world) {
  // The subscription belongs to the old world, which the base class is about to destroy.
  buildingFinished_.Reset();
  PlayerProfile::SetWorld(std::move(world));
  if (!World()) return;
  buildingFinished_ = World()->buildingFinished.Subscribe([this](const HomeBuilding& building) {
    if (building.building->type == config::BuildingType::Shuttle) Squads().MigrateShuttles();
  });
}

void UserProfile::HandleResourceChanged(ResourceType type, int32_t total, int32_t change) {
  // Despite its name, this is told of spending too, with a negative change.
  if (World()) World()->OnResourceGained(type, change);

  // What regenerates does so from the moment in which the stock was full no longer.
  const int64_t before = int64_t{total} - change;
  const int64_t now = DateTimeToUnixMs(Context().Now());
  switch (type) {
    case ResourceType::Stones:
      // The hard cap is needed here, as the ordinary one is kNoCap for stones and every stock
      // would count as full. With a cap of 10, spending 2 from 10 gives before = 8 + 2 = 10 and
      // starts the clock. Spending 2 more finds 8 and leaves the clock alone, so the time already
      // waited still counts.
      if (change < 0 && before >= resources.GetCap(type, /*hardCap=*/true)) {
        profileExtra.stonesHarvestTime = now;
      }
      break;
    case ResourceType::AllianceRaidToken:
      // The same rule, with a cap that comes from the points events instead of the store.
      if (change < 0 && before >= Context().PointsEvents().GetAllianceRaidTokenCap()) {
        profileExtra.allianceRaidTokenHarvestTime = now;
      }
      break;
    case ResourceType::Onyx:
      if (AllianceMember* member = AllianceMembership()) {
        member->stats.IncrementTimeStat("loyalty-earned", change, Context().Now());
      }
      break;
    default:
      break;
  }
}

void UserProfile::OnAllianceMembershipChanged(AllianceMember* previous) {
  constexpr std::string_view kJoined = "alliancejoined";
  // The switch is set only if the game data defines it.
  if (Context().Data().GetPlayerSwitcheById(kJoined)) {
    Info().SetSwitch(kJoined, true, /*sendToServer=*/true);
  }
  const Alliance* alliance = GetAlliance();
  // A different member object within the same alliance is no change of alliance, and the chats
  // stay.
  if (previous && previous->alliance != alliance) {
    Logger::InfoCh(LogChannels::Alliance, "User have changed alliance, new alliance:",
                   alliance ? alliance->Name() : std::string());
    // Only for the session user, or a copy made to scout a base would clear the chats of the
    // player at this device.
    if (IsSessionUser()) Context().Chat().ClearAllianceChats();
  }
  // Raises the event last, so listeners find the switch set and the old chats gone.
  PlayerProfile::OnAllianceMembershipChanged(previous);
}

void UserProfile::SendSwitches() {
  // Switches that change within one frame share a single update: the first call schedules it and
  // later ones return here while it waits.
  if (!IsSessionUser() || sendSwitches_.IsWaiting()) return;
  sendSwitches_ =
      Context().delayed.NextFrame([this] { Context().Actions().UpdateSwitches(*this); });
}

void UserProfile::OnPrePollNotification() {
  contests_->OnPrePollNotification();
}

bool UserProfile::CanChangeAllianceFlag() const {
  return InAlliance() && AllianceMembership()->Role() &&
         AllianceMembership()->Role()->canChangeFlag;
}

// ---- What the player has answered ----

void UserProfile::ConfirmRateGame() {
  profileExtra.rateGameClientVersion = Context().device.appVersion;
  profileExtra.rateGameConfirmedTime = DateTimeToUnixMs(Context().Now());
  ActionsFor(*this).UpdateRateGame(*this);
}

void UserProfile::DismissRateGame() {
  // The confirmed time stays, so a dismissal doesn't undo an earlier rating.
  profileExtra.rateGameDismissedTime = DateTimeToUnixMs(Context().Now());
  ActionsFor(*this).UpdateRateGame(*this);
}

void UserProfile::ClearRateGame() {
  // The version has to go along with the time, since either one is enough for HasAlreadyRatedGame.
  profileExtra.rateGameClientVersion.clear();
  profileExtra.rateGameConfirmedTime = 0;
  profileExtra.rateGameDismissedTime = 0;
  ActionsFor(*this).UpdateRateGame(*this);
}

bool UserProfile::HasAlreadyRatedGame() const {
  // The time alone is enough, so a rating still counts after the app has been updated.
  return profileExtra.rateGameClientVersion == Context().device.appVersion ||
         profileExtra.rateGameConfirmedTime > 0;
}

void UserProfile::ConfirmPushNotification() {
  profileExtra.pushNotificationConfirmedTime = DateTimeToUnixMs(Context().Now());
  ActionsFor(*this).UpdatePushNotificationTimes(*this);
}

void UserProfile::DismissPushNotification() {
  profileExtra.pushNotificationDismissedTime = DateTimeToUnixMs(Context().Now());
  ActionsFor(*this).UpdatePushNotificationTimes(*this);
}

void UserProfile::ClearPushNotification() {
  profileExtra.pushNotificationConfirmedTime = 0;
  profileExtra.pushNotificationDismissedTime = 0;
  ActionsFor(*this).UpdatePushNotificationTimes(*this);
}

bool UserProfile::LastTimeWeAskedUserConfirmedPushRegistration() const {
  // Neither answer erases the other, so the later one decides: confirmed at 100 and dismissed at
  // 200 gives false, and confirming again at 300 gives true.
  return profileExtra.pushNotificationConfirmedTime > 0 &&
         profileExtra.pushNotificationConfirmedTime > profileExtra.pushNotificationDismissedTime;
}

// ---- News for him ----

void UserProfile::QueueNonBattle(std::function<void()> callback, std::string_view id,
                                 PlayerUi::Priority priority) {
  // The interface may call back much later, so the callback is tied to the life of this profile.
  // For a profile other than the session user's it is dropped, not kept for later.
  if (IsSessionUser()) Context().Ui().QueueNonBattle(WhileAlive(std::move(callback)), id, priority);
}

void UserProfile::QueueHomeBase(std::function<void()> callback, std::string_view id,
                                PlayerUi::Priority priority) {
  if (IsSessionUser()) Context().Ui().QueueHomeBase(WhileAlive(std::move(callback)), id, priority);
}

std::function<void()> UserProfile::WhileAlive(std::function<void()> callback) const {
  // The weak reference doesn't prolong the life of alive_, so it expires with the profile and the
  // callback is then skipped. That lets callbacks capture the profile's own pointer.
  return [alive = std::weak_ptr(alive_), callback = std::move(callback)] {
    if (!alive.expired()) callback();
  };
}

}  // namespace vorn
