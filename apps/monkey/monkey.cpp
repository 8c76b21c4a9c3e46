/*
 * Plays the game at random through a Driver until a step fails. Play() follows a journey part of
 * the way, then alternates LookRound(), which restores order and checks what must hold, with
 * ActOnce(), which picks a habit by weight. PlayInterrupted() plays a whole journey and puts
 * mishaps between its steps. Their steps go through Do(), which writes each line to the script
 * before playing it. The flags wasBroken_ and stepsWithoutGateway_ carry over what was broken, so
 * that it is mended before anything is judged.
 */
#include "monkey/monkey.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <ostream>
#include <utility>
#include <vector>

#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "engine/widgets/flaws.h"
#include "model/army/squads/player_squads.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/profile/user_profile.h"
#include "monkey/interruption.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Do() sets the alarm anew for each line, so this limits a single step and not the whole game.
constexpr unsigned kMostSecondsForStep = 900;  // of real time; then it hangs, and is killed
constexpr int kStepsWithoutGateway = 8;
constexpr int kMostStepsOnScreen = 40;    // by then it looks for the way out
// Below the next limit, so the retreat has 200 steps to work before LookRound() insists on home.
constexpr int kStepsToRetreat = 1000;     // a battle may last, and few random taps end it
constexpr int kMostStepsFromHome = 1200;

// A server that doesn't answer is waited for longer than it takes to give it up.
const std::string kForServer = " for 300";

bool IsEditing() {
  const auto* editor = PrimaryWorld() ? PrimaryWorld()->FindComponent<WorldEditor>() : nullptr;
  return editor && editor->Mode().Active();
}

// The player is at home, with nothing in hand.
bool IsFree() {
  // The profile is asked for first; without one, none of the later questions is put.
  return Session::HasProfile() && Scenes().AtHomeLand() && !RootUI::Instance().HasDialog() &&
         !Scenes().TravellingOrTransitioning() && !IsEditing();
}

bool IsLoggedIn() {
  // Unlike IsFree(), this allows an open dialog but demands a ready connection.
  return Session::HasProfile() && Online().OnlineAndReady() && Scenes().AtHomeLand();
}

// Without a squad the game lets nobody go to battle.
bool HasSquad() {
  const TroopShuttle* squad = User().Squads().GetActiveShuttle();
  return squad && !squad->Troops().empty();
}

// A developer's console has a folder of crashes.
std::vector<Target::Sighting> ControlsToTap() {
  std::vector<Target::Sighting> controls = ControlsInReach();
  std::erase_if(controls,
                [](const auto& control) { return CaptionOf(*control.widget) == "crash /"; });
  return controls;
}

std::string PointAt(Vector2 pixel) {
  const Vector2 size = Service<Screen>().Size();
  // The script wants fractions of the screen with y turned over: on 1280x720 the pixel 320, 180
  // becomes "point 0.2500 0.7500".
  return fmt::format("point {:.4f} {:.4f}", pixel.x / size.x, 1 - pixel.y / size.y);
}

// For the reader of the script.
std::string Describe(const SceneObject& control) {
  std::string text = control.Path() + " " + CaptionOf(control);
  // The text ends up in a comment of the script, and a line break would turn its rest into a step.
  std::ranges::replace(text, '\n', ' ');
  return text;
}

}  // namespace

// The weights add up to 118, so TapControl() comes up in 60 rolls of 118. Any change to a weight
// or to the order changes the game that a seed plays.
const Monkey::Habit Monkey::kHabits[] = {
    {60, &Monkey::TapControl}, {10, &Monkey::TapWorld},    {4, &Monkey::TapAnywhere},
    {3, &Monkey::HoldControl}, {6, &Monkey::Drag},         {2, &Monkey::TurnWheel},
    {4, &Monkey::Type},        {6, &Monkey::PressKey},     {6, &Monkey::Rest},
    {3, &Monkey::Skip},        {1, &Monkey::Pause},        {1, &Monkey::Resize},
    {1, &Monkey::Restart},     {3, &Monkey::GetGifts},     {4, &Monkey::Travel},
    {2, &Monkey::MeetOthers},  {2, &Monkey::BreakGateway},
};

Monkey::Monkey(Driver& driver, uint32_t seed, std::optional<uint32_t> holes, std::ostream& script)
    : driver_(driver), script_(script), chance_(seed), holes_(holes) {}

bool Monkey::Play(const std::vector<std::string>& journey, int steps) {
  if (!(holes_ ? GoPastHoles(journey) : Begin(journey))) return false;
  // line_ counts the lines that Do() plays, so the checks of LookRound() use up steps as well, and
  // a habit that does nothing uses none.
  for (const int last = line_ + steps; line_ < last;) {
    if (!LookRound() || !ActOnce()) return false;
  }
  return EndWell();
}

bool Monkey::EndWell() {
  if (!Do("restart", "what he was in the midst of isn't sent yet")) return false;
  if (!MendGateway() || !Do("wait ready" + kForServer)) return false;
  // With holes, the driver's closing check is left out.
  return holes_ || driver_.End("the monkey");
}

bool Monkey::PlayInterrupted(const std::vector<std::string>& journey, int times) {
  const auto home = std::ranges::find(journey, "wait home");
  if (home == journey.end()) return true;  // he never gets there
  const auto size = static_cast<int>(journey.size());
  const auto beforeHome = static_cast<int>(home - journey.begin()) + 1;
  // The number of steps played undisturbed. With ten steps, home being the fourth, it is 4 +
  // Below(7), from 4 to 10; at 10 the first interruption comes after the last step.
  const int first = beforeHome + Below(size - beforeHome + 1);
  int setOut = beforeHome;  // where he was free at home for the last time
  const auto isFree = [this] { return !driver_.HasQuit() && IsFree(); };
  for (int i = 0; i < first; ++i) {
    if (i > beforeHome && isFree()) setOut = i;
    if (!Do(journey[i])) return false;
    // The ledger starts right behind "wait home", before any interruption.
    if (i + 1 == beforeHome && !Do("ledger")) return false;
  }
  hasLedger_ = true;
  // Only now are the usual errors allowed for; until here the journey ran without any mishap from
  // the monkey.
  if (!ExpectOrdinaryErrors(journey)) return false;

  for (int i = first, left = times; i < size || left > 0; ++i) {
    // The first round interrupts for certain. After that, the chance is what is left over the
    // places still to come: with five steps to go and two left, Below(6) < 2 holds a third of the
    // time. Behind the last step Below(1) is 0, so one more comes for certain.
    if (left > 0 && (left == times || Below(size - i + 1) < left)) {
      --left;
      // The handle tells whether the session has survived the interruption. It is empty from the
      // start if the program had quit already.
      const Handle<const Session> before(driver_.HasQuit() ? nullptr : Session::Find());
      if (!Interrupt()) return false;
      if (!before) {  // whoever was thrown out goes there once more
        if (!GoHome()) return false;
        // The steps since then relied on a state that is gone, so they are played again. This same
        // round goes on with that step, as ++i comes only after it.
        i = setOut;
      }
    }
    // Tested after the interruption and not in the loop's condition, because one may come behind
    // the last step and may also lead back to an earlier one.
    if (i >= size) break;
    if (isFree()) setOut = i;
    if (!GoOn(journey[i])) return false;
  }
  return GoHome() && Do("restart", "has it all been kept?") && GoHome() &&
         Do("wait 110", "all that is his has come") && GoHome() && driver_.End("the monkey");
}

bool Monkey::Interrupt() {
  // The mishaps need a running program, and Do() would pass over most of their lines after a quit.
  if (driver_.HasQuit() && !Do("restart")) return false;
  for (const std::string& step : ThinkOfInterruption([this](int limit) { return Below(limit); })) {
    if (!Do(step, "just now")) return false;
  }
  // Set whatever kind it was, so that LookRound() recovers first and doesn't blame the game for
  // what follows.
  wasBroken_ = true;
  return true;
}

// He closes what has come in between, and tries again.
bool Monkey::GoOn(const std::string& line) {
  if (!Do("maybe " + line)) return false;
  // A second try makes sense only if the step was left out while a dialog lies on top. It is a
  // "maybe" too, so a step that still doesn't fit is let go.
  if (!driver_.HasLeftOut() || driver_.HasQuit() || !DialogOnTop()) return true;
  return Do("key Escape") && Do("wait 0.5") && Do("maybe " + line);
}

bool Monkey::GoHome() {
  if (!MendGateway()) return false;
  for (;;) {
    if (!LookRound()) return false;
    if (!driver_.HasQuit() && IsFree()) return true;
    // Three rolls of twelve rest, three press Escape and six tap. The loop needs no count of its
    // own: LookRound() demands home once kMostStepsFromHome is passed, and fails if that can't be
    // had.
    const int mood = Below(12);  // or he would buy the whole shop on his way
    if (!(mood < 3 ? Rest() : mood < 6 ? Do("key Escape") : TapControl())) return false;
  }
}

bool Monkey::Do(const std::string& line, std::string_view remark) {
  // Judged without its "maybe", so that the flags below are set either way.
  const std::string_view deed = std::string_view(line).substr(line.starts_with("maybe ") ? 6 : 0);
  // Counts as done, without being written or played, so callers can finish a sequence without
  // asking after each step whether he has quit.
  if (driver_.HasQuit() && !deed.starts_with("restart")) return true;  // what else he had in mind
  if (deed == "gateway start") stepsWithoutGateway_ = 0;
  if (deed == "gateway stop") stepsWithoutGateway_ = 1;
  // Set here for faults that the monkey causes itself; Recover() clears it once he is logged in
  // again.
  wasBroken_ |= deed == "gateway stop" || deed.starts_with("gateway call") ||
                deed.starts_with("gateway download") || deed == "account refuse";
  mayHaveAskedToQuit_ |= deed == "key Escape";
  ::alarm(kMostSecondsForStep);
  // std::endl flushes before the line is played, so after a crash the script already holds the
  // step that caused it.
  script_ << line << (remark.empty() ? "" : "  # ") << remark << std::endl;
  return driver_.PlayLine(line, fmt::format("line {}", ++line_));
}

bool Monkey::Begin(const std::vector<std::string>& journey) {
  const auto choosesLanguage = [](const auto& line) { return line.starts_with("given language"); };
  // One game in four is played in German, unless the journey picks a language itself.
  if (Below(4) == 0 && std::ranges::none_of(journey, choosesLanguage)) {
    if (!Do("given language de")) return false;
  }
  // At least one line and at most all of them, so the random part can begin anywhere in the
  // journey.
  const int lines = 1 + Below(static_cast<int>(journey.size()));
  for (int i = 0; i < lines; ++i) {
    if (!Do(journey[i])) return false;
  }
  return Do("wait ready" + kForServer) && ExpectOrdinaryErrors(journey);
}

bool Monkey::ExpectOrdinaryErrors(const std::vector<std::string>& journey) {
  if (std::ranges::count(journey, "given console") > 0) {
    return Do("expect \"\"", "what he finds there logs errors on purpose");
  }
  constexpr std::string_view kExpected[] = {
      "Failed to download",
      "Failed downloading",  // after three attempts
      "Error loading cached image",
      "can't set sprite",  // one was damaged on its way
      "promoCode",         // he has used it up, or made it up
      "battleId small"};   // nobody has noted how that battle ended
  // Stops at the first that fails, as Do() is false from then on.
  return std::ranges::all_of(kExpected, [this](std::string_view error) {
    return Do(fmt::format("expect \"{}\"", error));
  });
}

bool Monkey::GoPastHoles(const std::vector<std::string>& journey) {
  if (!Do(fmt::format("given holes {}", *holes_)) || !Do("expect \"\"")) return false;
  for (const std::string& line : journey) {
    // What is given sets the game up and must work; any later step may lack something that the
    // holes have taken.
    if (!Do(line.starts_with("given") ? line : MayLack(line))) return false;
  }
  if (driver_.HasQuit() && !Do("restart")) return false;
  return Do("wait ready" + kForServer);
}

bool Monkey::ActOnce() {
  int sum = 0;
  for (const Habit& habit : kHabits) sum += habit.frequency;
  // Weights are taken off until the roll turns negative: 65 less 60 leaves 5, and less the 10 of
  // TapWorld() it is below zero, so he taps the world. The roll is smaller than the sum, so the
  // search ends within the table.
  int chosen = Below(sum);
  const Habit* habit = kHabits;
  while ((chosen -= habit->frequency) >= 0) ++habit;
  return (this->*habit->act)();
}

// ---- What must not be ----

bool Monkey::LookRound() {
  if (driver_.HasQuit()) return Do("restart", "the player had quit");
  // The count is 1 from the stop on and grows with each pass, so the gateway comes back on the
  // eighth pass after it.
  if (stepsWithoutGateway_ > 0 && ++stepsWithoutGateway_ > kStepsWithoutGateway) {
    if (!Do("gateway start")) return false;
  }
  // Waiting may have changed anything, so the round begins again from the top.
  if (!TakesTouches()) return Do("wait ready" + kForServer) && LookRound();
  if (notesFlaws) {
    if (!NoteFlaws()) return false;
    // NoteFlaws() waits and takes pictures, so the game may have quit or be busy by now.
    if (driver_.HasQuit() || !TakesTouches()) return LookRound();
  }

  if (const Session* session = Session::Find();
      session != session_ && IsLoggedIn() && !IsEditing()) {
    // session_ is left as it was, so the next pass comes here again and compares once all is
    // mended.
    if (stepsWithoutGateway_ == 0 && wasBroken_) return Recover() && LookRound();
    session_ = session;
    stepsFromHome_ = 0;
    mayHaveAskedToQuit_ = false;
    if (stepsWithoutGateway_ == 0) return Do("gateway mend") && (holes_ || Do("compare"));
  }

  // What he had read and earned when the journey broke off is none of its business.
  if (!hasLedger_ && !holes_ && IsFree()) {
    // Set before the steps, or the LookRound() at the end would come here again.
    hasLedger_ = true;
    return Do("wait 2", "what he has earned flies by") && Do("ledger") && LookRound();
  }
  if (ScreenLedger::IsPurchaseOnItsWay() && !wasBroken_) {
    if (!Do("wait 11", "it has to come to where he has bought it")) return false;
  }
  const QVBaseDialog* const screen = DialogOnTop();
  // A BasicDialog without a session fails the game only if nothing excuses it: no holes, nothing
  // broken, and no Escape since the last login that was noted, which may have asked whether to
  // quit.
  if (screen && !Session::Find() && !holes_ && !wasBroken_ && !mayHaveAskedToQuit_ &&
      screen->ClassName() == "BasicDialog") {
    return Do("see no dialog BasicDialog", "nothing was broken");
  }
  // Counts looks at the same dialog in a row; another one, or none, sets it back to 0.
  stepsOnScreen_ = screen && screen == screen_ ? stepsOnScreen_ + 1 : 0;
  screen_ = screen;
  stepsFromHome_ = IsFree() ? 0 : stepsFromHome_ + 1;
  // Equal and not greater, so that he tries the retreat once each time he is away.
  if (stepsFromHome_ == kStepsToRetreat) {
    return Do("maybe tap exitButton", "he has had enough") && Do("maybe tap cta");
  }
  if (stepsFromHome_ > kMostStepsFromHome) return Do("wait home", "nothing has led there");
  return stepsOnScreen_ <= kMostStepsOnScreen || LeaveScreen();
}

// Only what lasts: much is on its way over something else. Tooltips cover controls on purpose.
bool Monkey::NoteFlaws() {
  const auto findNew = [this] {
    std::vector<std::string> flaws;
    if (RootUI::Find()) flaws = FindFlaws(RootUI::Find()->Object());
    std::erase_if(flaws, [this](const std::string& flaw) {
      return flaws_.contains(flaw) || flaw.find(" is covered by ") != std::string::npos;
    });
    return flaws;
  };
  // Looks twice, 0.7 seconds apart, and keeps only what was there both times.
  const std::vector<std::string> before = findNew();
  if (before.empty()) return true;
  if (!Do("wait 0.7", "does it last?")) return false;
  const size_t known = flaws_.size();
  for (const std::string& flaw : findNew()) {
    if (std::ranges::count(before, flaw) > 0) flaws_.insert(flaw);
  }
  // One picture however many flaws are new, numbered from the first of them: with four known
  // before, it is flaw-5.png. The set keeps a known flaw from being reported again.
  return flaws_.size() == known || Do(fmt::format("shot flaw-{}.png", known + 1));
}

bool Monkey::MendGateway() {
  return (stepsWithoutGateway_ == 0 || Do("gateway start")) && Do("gateway mend");
}

// What got lost just now may show in a while, and lead to one more login.
bool Monkey::Recover() {
  if (!MendGateway() || !Do("skip 0.02") || !Do("wait 2")) return false;
  // Stays broken while he isn't logged in, so that the next look tries to recover once more.
  wasBroken_ = !IsLoggedIn();
  return true;
}

bool Monkey::LeaveScreen() {
  if (wasBroken_ && !Recover()) return false;  // it may have waited for a reply
  if (!screen_) return true;
  const std::string name(screen_->ClassName());
  // Asked before each tap, since the one before may have closed the dialog, opened another or quit
  // the game.
  const auto isOpen = [this] { return !driver_.HasQuit() && screen_ && DialogOnTop() == screen_; };
  if (!Do("key Escape", "is there a way out?") || !Do("wait 1")) return false;
  for (int round = 0; round < 2; ++round) {  // what covered the others may be gone by the second
    // The controls are gathered afresh on each turn, because a tap may add or remove some; the
    // index simply goes on.
    for (size_t i = 0; isOpen() && i < ControlsToTap().size(); ++i) {
      const Target::Sighting control = ControlsToTap()[i];
      if (!Do("tap " + PointAt(control.pixel), Describe(*control.widget)) || !Do("wait 1")) {
        return false;
      }
    }
  }
  // If no tap has closed it, it gets one long wait to go away, and the game fails if it stays.
  return !isOpen() || Do("wait no dialog " + name + kForServer, "there is no way out");
}

// ---- Hands ----

bool Monkey::TapControl() {
  constexpr int kGlances = 3;  // he takes what he knows least
  const auto controls = ControlsToTap();
  if (controls.empty()) return TapWorld();
  const Target::Sighting* chosen = nullptr;
  int* fewest = nullptr;
  // Of three random glances the least tapped wins: with 4, 1 and 2 taps it is the second, and a
  // tie goes to the earlier. fewest points into taps_ while entries are still being added, so that
  // must remain a container whose elements don't move.
  for (int i = 0; i < kGlances; ++i) {
    const Target::Sighting& control = OneOf(controls);
    int& taps = taps_[Describe(*control.widget)];
    if (fewest && taps >= *fewest) continue;
    chosen = &control;
    fewest = &taps;
  }
  ++*fewest;
  return Do("tap " + PointAt(chosen->pixel), Describe(*chosen->widget));
}

bool Monkey::TapWorld() {
  const auto things = ThingsInReach();
  // Falls back from control to world to any point, so a tap always finds somewhere to go.
  if (things.empty()) return TapAnywhere();
  return Do("tap " + PointAt(OneOf(things).pixel), "in the world");
}

bool Monkey::TapAnywhere() {
  return Do("tap " + Point());
}

bool Monkey::HoldControl() {
  const auto controls = ControlsToTap();
  const std::string place = controls.empty() ? Point() : PointAt(OneOf(controls).pixel);
  // From half a second to three, in steps of a half.
  return Do(fmt::format("hold {} {}", place, 0.5f * static_cast<float>(1 + Below(6))));
}

bool Monkey::Drag() {
  const auto things = Below(2) == 0 ? ControlsToTap() : ThingsInReach();
  const std::string from = things.empty() ? Point() : PointAt(OneOf(things).pixel);
  return Do(fmt::format("drag {} to {}", from, Point()));
}

bool Monkey::TurnWheel() {
  // From -4 to 4, including a turn by nothing.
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
  constexpr std::string_view kKeys[] = {"Escape", "Escape",    "Escape", "Return", "Tab",
                                        "Left",   "Backspace", "Delete", "`"};
  return Do(fmt::format("key {}", OneOf(kKeys)));
}

// ---- Time ----

bool Monkey::Rest() {
  // Doubles from 0.25 to 8 seconds, so short rests are as likely as long ones.
  return Do(fmt::format("wait {}", 0.25f * static_cast<float>(1 << Below(6))));
}

bool Monkey::Skip() {
  // Doubles from 0.01 to 81.92 hours, which covers moments as well as days.
  return Do(fmt::format("skip {}", 0.01f * static_cast<float>(1 << Below(14))));
}

bool Monkey::Pause() {
  constexpr float kMinutes[] = {0.05f, 0.1f, 1, 30, 2000};
  return Do(fmt::format("pause {}", OneOf(kMinutes)));
}

bool Monkey::Resize() {
  constexpr std::string_view kSizes[] = {"960 720", "1280 720", "1600 720"};
  return Do(fmt::format("resize {}", OneOf(kSizes)));
}

bool Monkey::Restart() {
  return Do(Below(2) == 0 ? "restart killed" : "restart");
}

// ---- The world around the game ----

bool Monkey::GetGifts() {
  // Not every moment suits; true without a step means that nothing went wrong, and the next round
  // picks another habit.
  if (!IsFree() || !IsLoggedIn() || stepsWithoutGateway_ > 0) return true;
  constexpr std::string_view kGifts[] = {"gold 2000 alloy 1000", "premium 500",
                                         "playerxp 300",         "boost sunfall 2",
                                         "core whetstone",       "chest silver-crystal",
                                         "honour 100",           "combinerspark1 500 kelmite 300",
                                         "troop lum-courier",    "experience lum-beacon 900"};
  return Do(MayLack(fmt::format("give {}", OneOf(kGifts))));
}

bool Monkey::Travel() {
  if (!IsFree() || !IsLoggedIn() || stepsWithoutGateway_ > 0) return true;
  // What was broken is mended first, so that a journey doesn't fail for an earlier fault.
  if (wasBroken_) return Recover();
  constexpr std::string_view kBattles[] = {
      "battle border",
      "battle border troop lum-vanguard-5 troop lum-beacon-5 troop lum-mender-4 "
      "combiner lum-zenith-3-1"};
  // With a squad, a third of the trips are visits; of the rest a third, two ninths of all, go to
  // the war if there is a node to attack, and the others to the border.
  if (Below(3) == 0 || !HasSquad()) return Do(MayLack("visit opponent-halcyon"));
  if (Below(3) == 0 && User().Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true)) {
    return Do(MayLack("battle war"));
  }
  return Do(MayLack(std::string(OneOf(kBattles))));
}

bool Monkey::MeetOthers() {
  if (!IsLoggedIn() || stepsWithoutGateway_ > 0) return true;
  constexpr std::string_view kNeighbours[] = {"opponent-halcyon", "opponent-sedge",
                                              "neighbour-juniper"};
  constexpr std::string_view kDeeds[] = {"say \"Anyone awake?\"",
                                         "whisper \"Psst.\"",
                                         "appoint officer",
                                         "appoint member",
                                         "kick",
                                         "approve",
                                         "decline",
                                         "apply"};
  const std::string_view deed = OneOf(kDeeds);
  // A neighbour can apply only if the player has an alliance to apply to.
  if (deed == "apply" && !User().InAlliance()) return true;
  return Do(MayLack(fmt::format("gateway player {} {}", OneOf(kNeighbours), deed)));
}

bool Monkey::BreakGateway() {
  if (stepsWithoutGateway_ > 0) return true;
  constexpr std::string_view kFaults[] = {"call \"\" cut",
                                          "call \"\" lose-reply",
                                          "call \"\" stall",
                                          "download \"\" damaged",
                                          "download \"\" cut",
                                          "download \"\" not-found",
                                          "download \"\" server-error"};
  // Two rolls of three damage single calls or downloads. The third stops the gateway altogether,
  // until LookRound() starts it again.
  if (Below(3) > 0) return Do(fmt::format("gateway {} {}", OneOf(kFaults), 1 + Below(4)));
  return Do("gateway stop");
}

// ---- Chance ----

std::string Monkey::MayLack(const std::string& line) const {
  // With holes in the config the thing asked for may not exist, so the driver may leave the step
  // out.
  return holes_ ? "maybe " + line : line;
}

int Monkey::Below(int limit) {
  // The remainder is used because the standard distributions give different numbers in different
  // libraries, and a seed should play the same game. The limit must be above 0.
  return static_cast<int>(chance_() % static_cast<uint32_t>(limit));
}

std::string Monkey::Point() {
  return fmt::format("point {:.3f} {:.3f}", 0.001f * static_cast<float>(Below(1000)),
                     0.001f * static_cast<float>(Below(1000)));
}

}  // namespace vorn
