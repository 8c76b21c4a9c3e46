// The user's collection of troops, combiners and power cores: what it is worth in points, and the
// rank that they give.
#pragma once

#include <cstdint>

#include "foundation/collections/event.h"
#include "model/collections/collection_points.h"
#include "model/profile/player_component.h"

namespace vorn {

class PlayerCollections : public PlayerComponent {
 public:
  explicit PlayerCollections(PlayerProfile& profile);

  void FinishedPopulatingFromTO() override;
  // What the server says of the user's place in the world.
  void SetOverview(const model::CollectionsOverviewTO& to);

  // Once the user has a faction, the collection begins: ranks earned from here on are news.
  void CreateCollectionPoints();

  const CollectionPoints& Figures() const { return points_; }
  int64_t Points() const { return points_.TotalPoints().current; }

  // Both 0 until the server has told. The second is that of the alliance.
  int64_t WorldRank() const { return worldRank_; }
  int64_t AllianceRank() const { return allianceRank_; }
  Event<> updated;

  // ---- Ranks; null in a game without any ----
  const config::CollectionRank* GetCurrentRank() const { return GetRank(Points()); }
  const config::CollectionRank* GetRank(int64_t points) const;
  const config::CollectionRank* GetRankFromLevel(int32_t level) const;  // nobody asks for it yet
  // That with the next higher level that there is; at the top the rank itself.
  const config::CollectionRank& GetNextRank(const config::CollectionRank& rank) const;

  // Whether the user has earned a higher rank. Says so once, until CompleteRankUp: the user has
  // seen it.
  bool IsRankingUpRequired();
  void CompleteRankUp();

  int32_t GetShuttleDefaultStarLevel() const;  // the stars that the screen of a team shows first

 private:
  int32_t GetCurrentLevel() const;

  CollectionPoints points_;
  int64_t worldRank_ = 0;
  int64_t allianceRank_ = 0;
  int32_t seenLevel_ = 0;  // of the rank; 0 before the first one is known
  bool isRankupQueued_ = false;
};

}  // namespace vorn
