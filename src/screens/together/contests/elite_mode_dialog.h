// The elite mode, ui/together/contests/elite: what it asks of the user today, what it pays, and who
// does best.
#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/object_template.h"
#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class LeaderboardTabs;
class ProgressBar;
class QVTabbedUI;

// What a day pays, by the platinum among its rewards. Empty for none, and for no day.
// With a share, so much of it.
std::string GetPayText(const config::ContestStage* day, float share = 1);

class EliteModeDialog : public BaseDialog {
 public:
  void Declare(Settings& settings) override;

 private:
  void ShowTab(int32_t index);

  Handle<LeaderboardTabs> rankings_;
};

// A day's card: its pay, and the honour that it costs in the end.
class EliteDayCard : public Component {
 public:
  void Show(const config::ContestStage* day);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> honor_, resourceWin_;
};

// It follows the stages, and leads the user on from each.
class EliteModeStatusTab : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { Populate(); }
  void OnFrame() override;
  void Populate();
  void CtaButtonClicked();

  Handle<SceneObject> stageContainer_;          // holds the panel of the stage
  Handle<const ObjectTemplate> declarePrefab_;  // the panel for who is not in
  Handle<Label> bestStreak_;
  Handle<EliteDayCard> today_, tomorrow_;
  Handle<ButtonSymbol> ctaButton_;
  Handle<SceneObject> closed_;  // in its place while he may neither fight nor enter
  Handle<Label> closedFor_;
};

// The user's honour, and how much he needs to come in or, once he is, by the day's end.
class EliteHonourPanel : public Component {
 public:
  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;

 private:
  Handle<Label> honorNow_, honorNeeded_;
  Handle<ProgressBar> progressBar_;
};

// The panel of a day.
class EliteModeInProgressPanel : public EliteHonourPanel {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<Countdown> timeLeft_;
};

}  // namespace vorn
