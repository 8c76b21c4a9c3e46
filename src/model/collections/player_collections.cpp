/*
 * Turns collection points into a rank and remembers the rank level that the user has seen, so that
 * a rise is reported once. CreateCollectionPoints sets that level the first time without any news.
 * IsRankingUpRequired then compares it with the current level and queues the news, and
 * CompleteRankUp catches up and allows the next report.
 */
#include "model/collections/player_collections.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"

namespace vorn {

PlayerCollections::PlayerCollections(PlayerProfile& profile)
    : PlayerComponent(profile), points_(*profile.User()) {}

void PlayerCollections::FinishedPopulatingFromTO() {
  CreateCollectionPoints();
}

void PlayerCollections::SetOverview(const model::CollectionsOverviewTO& to) {
  worldRank_ = to.worldRank;
  allianceRank_ = to.allianceRank;
  updated.Raise();
}

void PlayerCollections::CreateCollectionPoints() {
  const bool isRanked = Profile().Faction().HasFaction() &&
                        Context().IsFeatureEnabled(ClientFeatureType::Collections);
  // While the level is still 0 this runs again on each call; once set, it is not overwritten here,
  // or an unseen rise would be lost.
  if (seenLevel_ == 0 && isRanked) seenLevel_ = GetCurrentLevel();
}

const config::CollectionRank* PlayerCollections::GetRank(int64_t points) const {
  const auto& ranks = Context().Data().collectionRanks;
  if (ranks.empty()) return nullptr;
  const config::CollectionRank* best = &ranks.front();
  // Picks the highest minPoints reached, whatever the order of the list: with 0, 100 and 500, a
  // score of 250 gives the rank at 100. If no positive threshold is reached, the first listed rank
  // stands.
  int32_t threshold = 0;
  for (const config::CollectionRank& rank : ranks) {
    if (points < rank.minPoints || rank.minPoints <= threshold) continue;
    best = &rank;
    threshold = rank.minPoints;
  }
  return best;
}

const config::CollectionRank& PlayerCollections::GetNextRank(
    const config::CollectionRank& rank) const {
  const config::CollectionRank* next = nullptr;
  for (const config::CollectionRank& other : Context().Data().collectionRanks) {
    if (other.level > rank.level && (!next || other.level < next->level)) next = &other;
  }
  return next ? *next : rank;
}

const config::CollectionRank* PlayerCollections::GetRankFromLevel(int32_t level) const {
  return Find(Context().Data().collectionRanks,
              [level](const config::CollectionRank& rank) { return rank.level == level; });
}

int32_t PlayerCollections::GetCurrentLevel() const {
  const config::CollectionRank* rank = GetCurrentRank();
  return rank ? rank->level : 0;
}

bool PlayerCollections::IsRankingUpRequired() {
  CreateCollectionPoints();
  // A rise from 3 to 5 returns true once, then false until CompleteRankUp sets the seen level to
  // 5; the two levels make one piece of news.
  if (isRankupQueued_ || seenLevel_ == 0 || seenLevel_ >= GetCurrentLevel()) return false;
  isRankupQueued_ = true;
  return true;
}

void PlayerCollections::CompleteRankUp() {
  isRankupQueued_ = false;
  seenLevel_ = GetCurrentLevel();
}

int32_t PlayerCollections::GetShuttleDefaultStarLevel() const {
  return CollectionRules(*User()).Template().shuttleDefaultStarLevel;
}

}  // namespace vorn
