// The two alliances of a war with their points, ui/together/wars/score: of the war that runs, or of
// one of the past. A tap on one of the latter tells more of it.
#pragma once

#include <string_view>
#include <vector>

#include "config/entities/factions.h"
#include "engine/scene/component.h"
#include "foundation/math/color.h"
#include "model/contests/war_progress.h"

namespace vorn {

class Alliance;
class EmblemSymbol;
class FactionSpecificComponent;
class Label;
class Sprite;
class WarContestStage;

constexpr std::string_view NamesOf(Factions) {
  return "neutral lumarch vorthane";
}

// One of them, ui/together/wars/side.
class AllianceScoreSummary : public Component {
 public:
  void Setup(const Alliance& alliance, const WarProgress::Side& progress);
  void Setup(const WarProgress::Side& progress);  // as the war has described it
  void ShowPastResult(Factions faction, bool hasWon);

  Factions Faction() const { return faction_; }

  void Declare(Settings& settings) override;

 private:
  Handle<Label> name_, score_;
  Handle<EmblemSymbol> icon_;
  Handle<FactionSpecificComponent> factionComponent_;
  Factions faction_ = Factions::Neutral;  // whose place it is
  Color colorWon_ = kWhite, colorLost_ = kWhite;
};

class AllianceRaidScoreSummary : public Component {
 public:
  void Setup(WarContestStage& war);  // follows it from now on
  void Populate(Alliance& alliance, const model::ContestTO& pastWar);

  void Declare(Settings& settings) override;

 private:
  void Repopulate();
  void ShowLeagueIcon(const Alliance& alliance);
  void ViewWarHistory();

  Handle<AllianceScoreSummary> myAllianceSummary_, rivalAllianceSummary_;
  bool useFaction_ = false;  // each on the side that is its faction's
  Handle<Sprite> leagueSprite_;
  Handle<SceneObject> historyMarker_;  // on one that answers a tap

  WarContestStage* war_ = nullptr;  // it stays as long as the profile
  std::vector<Subscription> onWar_;
  Alliance* alliance_ = nullptr;  // of the past war
  model::ContestTO pastWar_;
};

}  // namespace vorn
