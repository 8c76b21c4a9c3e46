// The milestones of an event, and how far up the user has come: ui/together/events/battle. At the
// top he begins anew, if the event has another round.

#include <algorithm>
#include <numeric>
#include <string>

#include "config/operations/live_records.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "screens/together/events/points_event_panel.h"
#include "screens/together/events/points_event_reward_item.h"
#include "screens/together/events/totaliser_track.h"
#include "session/session.h"
#include "ui/bars/bar_symbol.h"
#include "ui/counters/animated_number.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/event_points_symbols.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// What the rounds before the present one hold; nothing where there is a single one.
int32_t PointsOfFullRounds(const liveconfig::PointsEvent& event) {
  // The milestones run from the highest down, so the front one is the length of a round. With
  // 10000 at the top and level 2, the full rounds hold 20000.
  if (!IsPrestigeableEvent(&event)) return 0;
  return event.totaliserRewards.front().eventPointsRequired * User().EventPoints().PrestigeLevel();
}

int32_t PointsOfThisRound(const liveconfig::PointsEvent& event) {
  // The user's total runs on through the rounds: 23500 points with 20000 in full rounds leave 3500
  // for this one.
  return User().EventPoints().TotaliserEventPoints() - PointsOfFullRounds(event);
}

int32_t PointsToDisplay(int32_t points) {
  return Online().Context().PointsEvents().GetEventPointsDisplay(points);
}

bool IsObtained(const liveconfig::PointsEvent& event, const liveconfig::TotaliserReward& each) {
  // A milestone that requires nothing never counts as obtained.
  return each.eventPointsRequired > 0 && PointsOfThisRound(event) >= each.eventPointsRequired;
}

}  // namespace

// A milestone or the start, with the track from there up to the next.
class PointsEventTotaliserRewardItem : public Component {
 public:
  // `points` are those of this round that are shown.
  void Populate(const liveconfig::PointsEvent& event, size_t index, int32_t points) {
    index_ = index;
    // One past the last milestone stands for the start. It has no entry in `totaliserRewards`, so
    // each use of the index below has to come after a check for it.
    const bool isStart = index == event.totaliserRewards.size();
    SceneObjectUtils::SetActiveIfExists(
        reached_, isStart || IsObtained(event, event.totaliserRewards[index]));
    startObj_->SetActive(isStart);
    rewardObj_->SetActive(!isStart);
    ShowProgress(event, points);  // the marker's place depends on the row's height
    if (isStart) return;
    const liveconfig::TotaliserReward& milestone = event.totaliserRewards[index];
    rewardHolder_->SetupReward(milestone, PointsOfFullRounds(event));
    rewardHolder_->SetObtained(IsObtained(event, milestone));
  }

  // Also called by itself for every step of the glide, so it touches only the bar and the marker
  // and leaves the prize alone.
  void ShowProgress(const liveconfig::PointsEvent& event, int32_t points) {
    const TotaliserStretch above = GetStretchAbove(event.totaliserRewards, index_, points);
    progressBar_->SetValue(above.progress, 1);
    currentTotalObj_->SetActive(above.holdsTotal);
    if (!above.holdsTotal) return;
    // The track works with the points of this round, while the marker tells the whole sum: 3500
    // here after 20000 in full rounds is shown from 23500.
    currentTotal_->SetAmount(PointsToDisplay(points + PointsOfFullRounds(event)));
    MoveMarker(above.progress);
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("progressBar", progressBar_);
    settings.Require("currentTotalObj", currentTotalObj_);
    settings.Require("currentTotal", currentTotal_);
    settings.Require("rewardObj", rewardObj_);
    settings.Require("startObj", startObj_);
    settings.Require("rewardHolder", rewardHolder_);
    settings.Add("reached", reached_);
  }

 private:
  // Its middle stays above that of the row, so that the start doesn't cut it.
  void MoveMarker(float progress) {
    const Rect bar = progressBar_->Object().Get<Widget>()->LocalRect();
    Vector3 place = currentTotalObj_->LocalPosition();
    // Zero is the middle of the row. For a bar at 0 that reaches from -40 to 40, a progress of
    // 0.75 puts the marker at 20; 0.25 would give -20 and is held at 0.
    place.y = std::max(
        progressBar_->Object().LocalPosition().y + bar.Min().y + progress * bar.Size().y, 0.0f);
    currentTotalObj_->SetLocalPosition(place);
  }

  Handle<BarSymbol> progressBar_;
  Handle<SceneObject> currentTotalObj_;
  Handle<EventPointsAmountSymbol> currentTotal_;
  Handle<SceneObject> rewardObj_, startObj_, reached_;
  Handle<PointsEventRewardItem> rewardHolder_;
  size_t index_ = 0;
};

REGISTER_COMPONENT(PointsEventTotaliserRewardItem);

// Shows the top milestone by itself and the others in a table, with the start as the last row. New
// points make the bars glide to their place, while a new round fills everything afresh. What is
// obtained follows the user's real points, the bars follow `points_`, which may still be on its
// way.
class PointsEventTotaliserPanel : public PointsEventPanel {
 public:
  void SetEvent(const liveconfig::PointsEvent& event) override {
    PointsEventPanel::SetEvent(event);
    // Everything below reads the front milestone, so an event without any gets neither rows nor
    // subscriptions.
    if (event.totaliserRewards.empty()) return;
    Populate();
    UserEventPoints& points = User().EventPoints();
    onChanged_ = points.changed.Subscribe([this](int32_t) { Refresh(); });
    onPrestiged_ = points.prestiged.Subscribe([this] { Populate(); });
  }

  void Declare(Settings& settings) override {
    PointsEventPanel::Declare(settings);
    settings.Require("table", table_);
    settings.Require("grandPrize", grandPrize_);
    settings.Require("prestigeObj", prestigeObj_);
    settings.Require("prestigeLevel", prestigeLevel_);
  }

 private:
  void Populate() {
    // Set first, because the cells read `points_.Shown()` as they are filled.
    points_.Set(PointsOfThisRound(GetEvent()));
    std::vector<size_t> rows(GetEvent().totaliserRewards.size());  // the top one stands above them
    // With 4 milestones the rows are 1, 2, 3 and 4: index 0 is the grand prize, left to ShowTop,
    // and 4 is the start.
    std::iota(rows.begin(), rows.end(), 1);
    table_->Populate(rows, [this](PointsEventTotaliserRewardItem& cell, size_t index) {
      cell.Populate(GetEvent(), index, points_.Shown());
    });
    ScrollToNext();
    ShowTop();
  }

  void Refresh() {
    constexpr float kGlideSeconds = 1;
    table_->Refresh();
    // Before the count, so that the grand prize is marked at once and doesn't wait for the bars.
    ShowTop();
    points_.CountTo(PointsOfThisRound(GetEvent()), kGlideSeconds);
  }

  void ShowProgress() {
    // Goes through the cells that the table has now, not through all milestones; a cell filled
    // later takes the shown points in its own Populate.
    for (auto* row : table_->Object().GetAllInChildren<PointsEventTotaliserRewardItem>()) {
      row->ShowProgress(GetEvent(), points_.Shown());
    }
  }

  // The lowest one that he hasn't reached.
  void ScrollToNext() {
    const auto& milestones = GetEvent().totaliserRewards;
    const auto reached = std::ranges::find_if(
        milestones, [this](const auto& each) { return IsObtained(GetEvent(), each); });
    // Finds the highest one reached; the one to show is an index before it, and the table's rows
    // begin at index 1, hence 2. If index 2 is reached, index 1 is next and stands in row 0. With
    // none of 5 reached, the end gives row 3, the lowest milestone. A negative result means that
    // only the grand prize is left, or nothing, and neither is in the table.
    const auto next = static_cast<int32_t>(reached - milestones.begin()) - 2;
    if (next >= 0) table_->ScrollToIndex(next, /*strength=*/0);
  }

  void ShowTop() {
    const liveconfig::PointsEvent& event = GetEvent();
    grandPrize_->SetupReward(event.totaliserRewards.front(), PointsOfFullRounds(event));
    grandPrize_->SetObtained(IsObtained(event, event.totaliserRewards.front()));

    // A single round needs no number.
    const int32_t rounds = event.maxEventRunThroughs;
    // A negative number of rounds has no total, so it is shown too, but as the bare round.
    prestigeObj_->SetActive(rounds != 0 && rounds != 1);
    // Levels count the rounds completed, so level 2 is round 3, told as 3/5 if there are five.
    const std::string round = std::to_string(User().EventPoints().PrestigeLevel() + 1);
    prestigeLevel_->SetText(rounds < 0 ? round
                                       : Lang::Tran("prestige-level",
                                                    {{"prestige-level", round},
                                                     {"prestige-total", std::to_string(rounds)}},
                                                    "[prestige-level]/[prestige-total]"));
  }

  Handle<QVPooledUITable> table_;
  Handle<PointsEventRewardItem> grandPrize_;
  Handle<SceneObject> prestigeObj_;
  Handle<Label> prestigeLevel_;

  // Its callback redraws the bars, so they follow the number without a call from Refresh.
  AnimatedNumber points_{*this, [this] { ShowProgress(); }};  // of this round
  Subscription onChanged_, onPrestiged_;
};

REGISTER_COMPONENT(PointsEventTotaliserPanel);

}  // namespace vorn
