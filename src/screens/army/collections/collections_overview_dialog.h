// The user's collection, ui/army/collections/dialog: its rank and its place in the world, how full
// its teams are, and all its figures.
#pragma once

#include <deque>
#include <vector>

#include "model/collections/collection_stat.h"
#include "model/collections/collection_team.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BarSymbol;
class GenericSelectorGrid;
class Label;
class LabelSymbol;
class UIScalingSprite;

// Figures under a heading.
class CollectionsDetailsGroup : public Component {
 public:
  void SetDetails(std::string title, const std::vector<CollectionStat>& stats);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> heading_;
  Handle<ObjectTemplate> rowTemplate_;
  std::vector<Handle<LabelSymbol>> rows_;
};

// A team's card, with up to three of its troops. Those that the user lacks are grey.
class CollectionsTeamGridItem : public Component {
 public:
  void Populate(const CollectionTeam& team);

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<UIScalingSprite>> troops_;
  Handle<Label> nameLabel_, collectionCount_;
  Handle<BarSymbol> collectionBar_;
};

class CollectionsOverviewDialog : public BaseDialog {
 public:
  static CollectionsOverviewDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void ShowRank();
  void ShowTeams();
  void ShowDetails();
  void OpenRanksDialog();
  void OpenLeaderboard();

  Handle<UIScalingSprite> rankImage_, nextRankImage_;
  Handle<Label> rank_, points_, nextRank_, remainingPts_, worldRank_, allianceRank_;
  Handle<BarSymbol> rankProgress_;
  Handle<SceneObject> globalRankParent_, allianceRankParent_, nextRankParent_, topRank_;
  Handle<GenericSelectorGrid> teamGrid_;
  Handle<CollectionsDetailsGroup> totals_, combiners_, stars_, teams_, altTeams_, powerCores_;

  std::deque<CollectionTeam> shownTeams_;  // as they were when it was opened
};

}  // namespace vorn
