// The result of an event's battle, ui/battle/results/event. Its first page has the points that were
// earned, and gives way by itself to the second, which has the way to the next prize.

#include "engine/templates/settings.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/events/points_event_config.h"
#include "screens/battle/results/battle_result_info.h"
#include "screens/battle/results/post_battle_event_totaliser.h"
#include "screens/battle/results/post_battle_screen.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"

namespace vorn {

// Both pages lie in one scroll view, and buttons, timer and swipes all end in HandlePage. That
// method alone keeps the current page, the two buttons and the timer in step, so a new way to turn
// pages has to go through it too.
class PostEventBattleScreen : public PostBattleScreen {
 public:
  void Declare(Settings& settings) override {
    PostBattleScreen::Declare(settings);
    settings.Require("pages", pages_);
    settings.Require("pointsPage", pointsPage_);
    settings.Require("totaliserPage", totaliserPage_);
    settings.Require("eventPointsLabel", eventPointsLabel_);
    settings.Require("eventPointsNote", eventPointsNote_);
    settings.Require("totaliser", totaliser_);
    settings.Require("previousButton", previousButton_);
    settings.Require("nextButton", nextButton_);
    settings.Require("stopDragHolder", stopDragHolder_);
    settings.Add("secondsUntilNextPage", secondsUntilNextPage_);
    settings.Action("PreviousScreen", this, &PostEventBattleScreen::ShowPoints);
    settings.Action("NextScreen", this, &PostEventBattleScreen::ShowTotaliser);
  }

 private:
  void OnCreated() override {
    PostBattleScreen::OnCreated();
    stopDragHolder_->SetActive(
        !Online().Context().IsFeatureEnabled(ClientFeatureType::EventPostBattleSwipe));
    // A finger on the pages stops the timer, lest the page turn while it is being dragged. When
    // the points page comes to rest again, HandlePage starts the timer anew.
    Listen(pages_->dragStarted, [this] { turning_.Stop(); });
    Listen(pages_->centered, [this](SceneObject& page) { HandlePage(&page == totaliserPage_); });
  }

  // Also when a question that has covered it is gone.
  void OnEnabled() override {
    PostBattleScreen::OnEnabled();
    // Until SetUpFor has run, hasTotaliser_ is false and no timer starts here.
    if (hasTotaliser_ && !onTotaliser_) turning_ = Start(TurnPageLater());
  }

  void SetUpFor(BattleDirector& director) override {
    PostBattleScreen::SetUpFor(director);
    // What counts is when the battle finished by the server's clock, not when this is shown. A
    // battle that finished a minute before the event closed is in time, even if its result is
    // looked at afterwards.
    const bool isInTime = Online().Context().PointsEvents().GetRunningPointsEventAt(
        BattleOf(director).ServerTimeFinished());
    const int32_t points = GetEventPointsWon(director);
    eventPointsLabel_->SetText(AddCommasToNumber(points));
    if (!isInTime) eventPointsNote_->SetText(Lang::Tran("post-battle-event-too-late"));
    // A battle that came too late never reaches SetUpWon, so its points don't get into the
    // totaliser. The flag must be set before ShowPoints, since HandlePage reads it for the next
    // button and the timer.
    hasTotaliser_ = isInTime && totaliser_->SetUpWon(points);
    totaliserPage_->SetActive(hasTotaliser_);
    ShowPoints();
  }

  FrameRoutine TurnPageLater() {
    co_await Seconds(secondsUntilNextPage_);
    // Through HandlePage this stops turning_, which is this very routine, so nothing that matters
    // should be put after it.
    ShowTotaliser();
  }

  void ShowPoints() {
    pages_->CenterOn(*pointsPage_);
    HandlePage(/*ofTotaliser=*/false);
  }

  void ShowTotaliser() {
    pages_->CenterOn(*totaliserPage_);
    HandlePage(/*ofTotaliser=*/true);
  }

  void HandlePage(bool ofTotaliser) {
    onTotaliser_ = ofTotaliser;
    previousButton_->SetActive(ofTotaliser);
    // Without a second page neither button is shown on the first one.
    nextButton_->SetActive(hasTotaliser_ && !ofTotaliser);
    // Stopping first means that there is one timer at most. Who goes back to the points after a
    // while gets the whole wait again, 2 seconds by default, and not the rest of an old one.
    turning_.Stop();
    if (ofTotaliser) {
      // The exchange gives the old value: false on the first visit, which counts up, and true on
      // later ones, which leave the total as it stands.
      if (!std::exchange(hasCounted_, true)) totaliser_->CountUp();
    } else if (hasTotaliser_) {
      turning_ = Start(TurnPageLater());
    }
  }

  Handle<ScrollView> pages_;
  Handle<SceneObject> pointsPage_, totaliserPage_;
  Handle<Label> eventPointsLabel_, eventPointsNote_;
  Handle<PostBattleEventTotaliser> totaliser_;
  Handle<SceneObject> previousButton_, nextButton_;
  Handle<SceneObject> stopDragHolder_;  // where pages aren't swiped
  float secondsUntilNextPage_ = 2;

  bool hasTotaliser_ = false, onTotaliser_ = false, hasCounted_ = false;
  RoutineHandle turning_;
};

REGISTER_COMPONENT(PostEventBattleScreen);

}  // namespace vorn
