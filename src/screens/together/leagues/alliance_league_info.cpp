/*
 * Fills one league entry with a name, an icon, stars and marks. Setup for an alliance passes its
 * level and progress on to the Setup that looks up the league, and that one hands the number of
 * stars to ShowStars. With automaticallyMyAlliance_ set, the entry does this by itself for the
 * user's alliance on enabling and on each frame; otherwise its owner calls Setup, and SetMarks if
 * it stands in a list.
 */
#include "screens/together/leagues/alliance_league_info.h"

#include <algorithm>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/leagues.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void AllianceLeagueInfo::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("automaticallyMyAlliance", automaticallyMyAlliance_);
  settings.Add("leagueName", leagueName_);
  settings.Add("leagueIcon", leagueIcon_);
  settings.Add("levelProgressFills", levelProgressFills_);
  settings.Add("levelProgressContainers", levelProgressContainers_);
  settings.Add("levelProgressCumulativeFill", levelProgressCumulativeFill_);
  settings.Add("levelProgressContainerWithFill", levelProgressContainerWithFill_);
  settings.Add("current", current_);
  settings.Add("selected", selected_);
}

void AllianceLeagueInfo::OnFrame() {
  // Polling picks up a new level, new progress or a change of alliance without listening for them.
  // Without the flag the frame leaves alone what the owner has set.
  if (automaticallyMyAlliance_) Setup(Session::HasProfile() ? User().GetAlliance() : nullptr);
}

void AllianceLeagueInfo::Setup(const Alliance* alliance) {
  // Level -1 stands for no league: the lookup is expected to find none, which leaves the texts
  // empty and the star count at 0.
  if (!alliance) return Setup(-1, {});
  Setup(alliance->info.leagueLevel, alliance->info.leagueLevelProgress);
}

void AllianceLeagueInfo::Setup(int32_t leagueLevel, std::optional<int32_t> progress) {
  const config::LeagueLevelConfig* league = FindLeagueLevel(Data(), leagueLevel);
  PopulateUtil::Activate(leagueName_, league ? Lang::Tran(league->name) : "");
  PopulateUtil::Activate(leagueIcon_, league && league->icon() ? league->icon()->id : "");
  ShowStars(league ? league->maxProgress : 0, progress);
}

void AllianceLeagueInfo::ShowStars(int32_t count, std::optional<int32_t> progress) {
  // With 5 stars and a progress of 3, the cumulative way fills stars 0, 1 and 2, the other way
  // only star 2. Objects beyond the league's count are never filled, even if the progress is
  // higher.
  const auto isWon = [&](int32_t star) {
    if (star >= count || !progress) return false;
    return levelProgressCumulativeFill_ ? star < *progress : star + 1 == *progress;
  };
  // The two lists are walked apart, so a template may give them different lengths or leave one
  // out.
  for (int32_t i = 0; i < std::ssize(levelProgressFills_); ++i) {
    SceneObjectUtils::SetActiveIfExists(levelProgressFills_[i], isWon(i));
  }
  for (int32_t i = 0; i < std::ssize(levelProgressContainers_); ++i) {
    // In the same example the containers of stars 3 and 4 are open. A progress of 0 opens all
    // five, while no progress at all opens none, so the two must not be confused. When only the
    // last star won is filled, stars 0 and 1 show neither fill nor container.
    const bool isOpen = i < count && progress && i >= *progress;
    SceneObjectUtils::SetActiveIfExists(levelProgressContainers_[i],
                                        isOpen || (levelProgressContainerWithFill_ && isWon(i)));
  }
}

void AllianceLeagueInfo::SetMarks(bool isCurrent, bool isSelected) {
  SceneObjectUtils::SetActiveIfExists(current_, isCurrent);
  SceneObjectUtils::SetActiveIfExists(selected_, isSelected);
}

REGISTER_COMPONENT(AllianceLeagueInfo);

}  // namespace vorn
