// The row of every ranking, ui/together/rankings/row: a place, who has it, and with how many
// points. A tap leads to that player. It fills whichever of its widgets the template has.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class Alliance;
class AllianceMember;
class ButtonSymbol;
class EmblemSymbol;
class FactionSpecificComponent;
class Label;
class PlaceSymbol;
class ResourceAmountSymbol;
class Sprite;
class UIScalingSprite;

struct PlayerRowOptions {
  bool ofMembers = false;             // of the user's alliance: who has left it is faded
  bool countsAttacks = false;         // beside the points, as in a raid
  std::optional<int32_t> lastWinner;  // the last place that earns a prize
};

class LeaderboardItem : public Component {
 public:
  // The board that it is on, which says what the points are. Before the fill.
  void SetLeaderboardType(config::LeaderboardType type) { type_ = type; }

  // ---- Each of these fills the whole row; `positionIndex` counts from 0 ----

  void Populate(const model::PlayerLeaderBoardItemTO& item, int32_t positionIndex,
                const PlayerRowOptions& options = {});
  void Populate(const model::PTProgressItemTO& item, int32_t positionIndex);

  // The user may also throw out a member whose role his own commands.
  void Populate(AllianceMember& member, int32_t positionIndex);
  // Who can't accept a gift is faded and answers no tap.
  void PopulateForGifting(AllianceMember& member, int32_t positionIndex, bool canAcceptGift,
                          std::function<void()> onChosen);

  // Without a score of the board's own it shows what the alliance has achieved.
  void Populate(const Alliance& alliance, int32_t positionIndex, std::optional<int32_t> score = {});

  // ---- Until the next fill ----
  void SetOnClickCallback(std::function<void()> onClick);  // instead of all else; may be empty
  void SetSelected(bool selected);
  void CountUpFrom(int32_t score);  // to the one that it has been filled with

  int32_t Place() const { return shownPlace_; }  // from 1

  void Declare(Settings& settings) override;

 private:
  struct Entry {
    std::string name = {};
    std::string about = {};  // an alliance, a role
    const config::MavelAsset* aboutIcon = nullptr;
    bool isOwn = false;
    const config::FactionConfig* faction = nullptr;
    int64_t collectionPoints = 0;
  };
  void Show(const Entry& entry, int32_t place);
  void ShowScores(int32_t score, std::optional<int32_t> second = {});  // streaks, attacks
  void ShowEliteWarsWon(const Alliance& alliance);
  void ShowCollectionRank(int64_t points);
  void ShowMember(const AllianceMember& member);
  void ShowAbout(std::string about, const config::MavelAsset* icon);
  void ShowFaded(std::string why);
  void ViewPlayer();

  Handle<ButtonSymbol> button_;
  Handle<PlaceSymbol> place_;
  Handle<EmblemSymbol> emblem_;
  Handle<Label> nameLabel_, roleLabel_;
  Handle<Sprite> roleIcon_;
  Handle<SceneObject> verifiedIcon_;  // of an alliance
  Handle<UIScalingSprite> collectionsTierSprite_;
  Handle<FactionSpecificComponent> factionComponent_;

  Handle<ResourceAmountSymbol> scoreResource_;
  Handle<Label> scoreAmountLabel_;   // its own
  Handle<Label> scoreLabel_;         // for points that are no resource, and for a second number
  Handle<SceneObject> attacksIcon_;  // beside the number of somebody's raids
  Handle<Label> loyaltyLabel_;       // of a member, in the last week
  Handle<SceneObject> doubleLeaderboard_;  // the elite wars beside all wars
  Handle<Label> doubleScoreLabelTwo_;
  Handle<Sprite> doubleScoreSpriteTwo_;

  Handle<SceneObject> myObj_, othersObj_, alternatingObj_, selectedObj_;
  Handle<SceneObject> interactableMarker_;  // on a row that answers a tap
  Color selfHighlight_ = kWhite, defaultHighlight_ = kWhite;
  Color pointsEventValidScore_ = kWhite,
        pointsEventInvalidScore_ = kWhite;  // with a prize, without

  config::LeaderboardType type_{};
  int32_t shownPlace_ = 0;
  std::function<void()> onClick_;
  Subscription onMember_;
};

namespace LeaderboardUtil {
bool IsOfAlliances(config::LeaderboardType type);
// What a board's points are; NA for mere numbers.
config::ResourceType GetResourceType(config::LeaderboardType type);
// The key of its tab's text.
std::string GetTabLang(config::LeaderboardType type);
}  // namespace LeaderboardUtil

}  // namespace vorn
