#include "monkey/monkey.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <ostream>
#include <utility>
#include <vector>

#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "model/army/squads/player_squads.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

constexpr unsigned kMostSecondsForStep = 900;  // of real time; then it hangs, and is killed
constexpr int kStepsWithoutGateway = 8;
constexpr int kMostStepsOnScreen = 40;    // by then it looks for the way out
constexpr int kMostStepsFromHome = 1000;  // a battle may last

// A server that doesn't answer is waited for longer than it takes to give it up.
const std::string kForServer = " for 300";

const QVBaseDialog* TopDialog() {
  const QVBaseDialog* top = RootUI::Find() ? RootUI::Find()->GetCurrentDialog() : nullptr;
  return top && !top->IsClosed() ? top : nullptr;
}

bool IsEditing() {
  const auto* editor = PrimaryWorld() ? PrimaryWorld()->FindComponent<WorldEditor>() : nullptr;
  return editor && editor->Mode().Active();
}

bool IsLoggedIn() {
  return Session::HasProfile() && Online().OnlineAndReady() && Scenes().AtHomeLand();
}

// The player is at home, with nothing in hand.
bool IsFree() {
  return IsLoggedIn() && !RootUI::Instance().HasDialog() && !Scenes().TravellingOrTransitioning() &&
         !IsEditing();
}

// Without a squad the game lets nobody go to battle.
bool HasSquad() {
  const TroopShuttle* squad = User().Squads().GetActiveShuttle();
  return squad && !squad->Troops().empty();
}

std::string PointAt(Vector2 pixel) {
  const Vector2 size = Service<Screen>().Size();
  return fmt::format("point {:.4f} {:.4f}", pixel.x / size.x, 1 - pixel.y / size.y);
}

// For the reader of the script.
std::string Describe(const SceneObject& control) {
  std::string text = control.Path() + " " + CaptionOf(control);
  std::ranges::replace(text, '\n', ' ');
  return text;
}

}  // namespace

const Monkey::Habit Monkey::kHabits[] = {
    {60, &Monkey::TapControl}, {10, &Monkey::TapWorld}, {4, &Monkey::TapAnywhere},
    {3, &Monkey::HoldControl}, {6, &Monkey::Drag},      {2, &Monkey::TurnWheel},
    {4, &Monkey::Type},        {6, &Monkey::PressKey},  {6, &Monkey::Rest},
    {3, &Monkey::Skip},        {1, &Monkey::Pause},     {1, &Monkey::Restart},
    {3, &Monkey::GetGifts},    {4, &Monkey::Travel},    {2, &Monkey::BreakGateway},
};

Monkey::Monkey(Driver& driver, uint32_t seed, std::ostream& script)
    : driver_(driver), script_(script), chance_(seed) {}

bool Monkey::Play(int steps) {
  if (!Begin()) return false;
  while (line_ < steps) {
    if (!LookRound() || !ActOnce()) return false;
  }
  if (!Do("restart", "what he was in the midst of isn't sent yet")) return false;
  if (stepsWithoutGateway_ > 0 && !Do("gateway start")) return false;
  if (!Do("gateway mend") || !Do("wait ready for 300")) return false;
  return driver_.End("the monkey");
}

bool Monkey::Do(const std::string& line, std::string_view remark) {
  if (driver_.HasQuit() && line != "restart") return true;  // the rest of what he had in mind
  ::alarm(kMostSecondsForStep);
  script_ << line << (remark.empty() ? "" : "  # ") << remark << std::endl;
  return driver_.PlayLine(line, fmt::format("line {}", ++line_));
}

bool Monkey::Begin() {
  // After three attempts at a download.
  if (!Do("expect \"Failed to download\"") || !Do("expect \"Failed downloading\"")) return false;
  // A picture that was damaged on its way.
  if (!Do("expect \"Error loading cached image\"") || !Do("expect \"can't set sprite\"")) return false;
  if (Below(4) == 0 && !Do("given language de")) return false;
  constexpr std::string_view kSizes[] = {"1280 720", "960 720", "1600 720"};
  if (!Do(fmt::format("given size {}", OneOf(kSizes)))) return false;

  using Lines = std::vector<std::string_view>;
  static const Lines kBeginnings[] = {
      {"wait home for 60"},
      {"given no-consent", "wait ready for 60"},
      {"given tutorial", "wait ready for 60"},
      {"wait home for 60", "open faction-select", "tap \"Vorthane\"", "tap joinButton"},
      {"wait home for 60",
       "give gold 9000 alloy 9000 premium 3000 playerxp 3000 building mortar-1 building armoury-1 "
       "core whetstone core fireworks",
       "skip tutorial"},
      {"wait home for 60",
       "give building combiner-lab-1 troop lum-courier troop lum-kestrel troop lum-prism "
       "troop lum-rampart combinerspark1 900 kelmite 300 premium 900",
       "skip tutorial"}};
  for (const std::string_view line : OneOf(kBeginnings)) {
    if (!Do(std::string(line))) return false;
  }
  return true;
}

bool Monkey::ActOnce() {
  int sum = 0;
  for (const Habit& habit : kHabits) sum += habit.frequency;
  int chosen = Below(sum);
  const Habit* habit = kHabits;
  while ((chosen -= habit->frequency) >= 0) ++habit;
  return (this->*habit->act)();
}

// ---- What must not be ----

bool Monkey::LookRound() {
  if (driver_.HasQuit()) return Do("restart", "the player had quit");
  if (stepsWithoutGateway_ > 0 && ++stepsWithoutGateway_ > kStepsWithoutGateway) {
    stepsWithoutGateway_ = 0;
    if (!Do("gateway start")) return false;
  }
  if (!TakesTouches()) return Do("wait ready" + kForServer) && LookRound();

  if (const Session* session = Session::Find(); session != session_ && IsLoggedIn()) {
    // What got lost just now may show in a while, and lead to one more login.
    if (stepsWithoutGateway_ == 0 && std::exchange(wasBroken_, false)) {
      return Do("gateway mend") && Do("wait 60") && LookRound();
    }
    session_ = session;
    if (stepsWithoutGateway_ == 0) return Do("gateway mend") && Do("compare");
  }

  const QVBaseDialog* const screen = TopDialog();
  stepsOnScreen_ = screen && screen == screen_ ? stepsOnScreen_ + 1 : 0;
  screen_ = screen;
  stepsFromHome_ = IsFree() ? 0 : stepsFromHome_ + 1;
  if (stepsFromHome_ > kMostStepsFromHome) return Do("wait home", "nothing has led there");
  return stepsOnScreen_ <= kMostStepsOnScreen || LeaveScreen();
}

bool Monkey::LeaveScreen() {
  const std::string name(screen_->ClassName());
  const auto isOpen = [this] { return !driver_.HasQuit() && screen_ && TopDialog() == screen_; };
  if (!Do("key Escape", "is there a way out?") || !Do("wait 1")) return false;
  for (size_t i = 0; isOpen() && i < ControlsInReach().size(); ++i) {
    const Target::Sighting control = ControlsInReach()[i];
    if (!Do("tap " + PointAt(control.pixel), Describe(*control.widget)) || !Do("wait 1")) {
      return false;
    }
  }
  return !isOpen() || Do("wait no dialog " + name + kForServer, "there is no way out");
}

// ---- Hands ----

bool Monkey::TapControl() {
  const auto controls = ControlsInReach();
  if (controls.empty()) return TapWorld();
  const Target::Sighting& chosen = OneOf(controls);
  return Do("tap " + PointAt(chosen.pixel), Describe(*chosen.widget));
}

bool Monkey::TapWorld() {
  const auto things = ThingsInReach();
  if (things.empty()) return TapAnywhere();
  return Do("tap " + PointAt(OneOf(things).pixel), "in the world");
}

bool Monkey::TapAnywhere() {
  return Do("tap " + Point());
}

bool Monkey::HoldControl() {
  const auto controls = ControlsInReach();
  const std::string place = controls.empty() ? Point() : PointAt(OneOf(controls).pixel);
  return Do(fmt::format("hold {} {}", place, 0.5f * static_cast<float>(1 + Below(6))));
}

bool Monkey::Drag() {
  const auto things = Below(2) == 0 ? ControlsInReach() : ThingsInReach();
  const std::string from = things.empty() ? Point() : PointAt(OneOf(things).pixel);
  return Do(fmt::format("drag {} to {}", from, Point()));
}

bool Monkey::TurnWheel() {
  return Do(fmt::format("wheel {} {}", Point(), Below(9) - 4));
}

bool Monkey::Type() {
  constexpr std::string_view kTexts[] = {"Kestrel",
                                         "OSTVALE",
                                         "a",
                                         " ",
                                         "99999999999999999999",
                                         "-1",
                                         "Zoë 🤖 Ø",
                                         "[Name] <b> %s {0}",
                                         "0",
                                         "ab@example.org",
                                         "A name that is by far too long for any field there is"};
  return Do(fmt::format("type \"{}\"", OneOf(kTexts)));
}

bool Monkey::PressKey() {
  constexpr std::string_view kKeys[] = {"Escape", "Escape", "Escape",    "Return",
                                        "Tab",    "Left",   "Backspace", "Delete"};
  return Do(fmt::format("key {}", OneOf(kKeys)));
}

// ---- Time ----

bool Monkey::Rest() {
  return Do(fmt::format("wait {}", 0.25f * static_cast<float>(1 << Below(6))));
}

bool Monkey::Skip() {
  return Do(fmt::format("skip {}", 0.01f * static_cast<float>(1 << Below(14))));
}

bool Monkey::Pause() {
  constexpr float kMinutes[] = {0.05f, 0.1f, 1, 30, 2000};
  return Do(fmt::format("pause {}", OneOf(kMinutes)));
}

bool Monkey::Restart() {
  return Do("restart");
}

// ---- The world around the game ----

bool Monkey::GetGifts() {
  if (!IsFree() || stepsWithoutGateway_ > 0) return true;
  constexpr std::string_view kGifts[] = {"gold 2000 alloy 1000", "premium 500",
                                         "playerxp 300",         "boost sunfall 2",
                                         "core whetstone",       "chest silver-crystal"};
  return Do(fmt::format("give {}", OneOf(kGifts)));
}

bool Monkey::Travel() {
  if (!IsFree() || stepsWithoutGateway_ > 0) return true;
  if (std::exchange(wasBroken_, false)) return Do("gateway mend") && Do("wait 60");  // it may show
  constexpr std::string_view kBattles[] = {
      "battle border",
      "battle border troop lum-vanguard-5 troop lum-beacon-5 troop lum-mender-4 "
      "combiner lum-zenith-3-1"};
  if (Below(3) == 0 || !HasSquad()) return Do("visit opponent-halcyon");
  return Do(std::string(OneOf(kBattles)));
}

bool Monkey::BreakGateway() {
  if (stepsWithoutGateway_ > 0) return true;
  wasBroken_ = true;
  constexpr std::string_view kFaults[] = {"call \"\" cut",
                                          "call \"\" lose-reply",
                                          "call \"\" stall",
                                          "download \"\" damaged",
                                          "download \"\" cut",
                                          "download \"\" not-found",
                                          "download \"\" server-error"};
  if (Below(3) > 0) return Do(fmt::format("gateway {} {}", OneOf(kFaults), 1 + Below(4)));
  stepsWithoutGateway_ = 1;
  return Do("gateway stop");
}

// ---- Chance ----

int Monkey::Below(int limit) {
  return static_cast<int>(chance_() % static_cast<uint32_t>(limit));
}

std::string Monkey::Point() {
  return fmt::format("point {:.3f} {:.3f}", 0.001f * static_cast<float>(Below(1000)),
                     0.001f * static_cast<float>(Below(1000)));
}

}  // namespace vorn
