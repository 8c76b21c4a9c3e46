// The steps of a player: his hands, and what he sees.

#include <fmt/format.h>

#include <algorithm>
#include <ostream>
#include <utility>

#include "content/images/auto_release.h"
#include "driver/driver.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/touch/touch_router.h"
#include "screens/home/canvas_hud.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// A script needn't wait for the controls to fade in.
bool IsAtHome(Rig& rig) {
  if (!rig.Program().IsAtHome()) return false;
  if (CanvasHud* hud = CanvasHud::Find()) hud->SetVisible(true, /*animated=*/false);
  return true;
}

// Portraits are photographed a few at a time.
bool AllPortraitsAreThere() {
  if (!RootUI::Find()) return true;
  const auto portraits = RootUI::Find()->Object().GetAllInChildren<AutoReleaseTextureSprite>();
  return std::ranges::none_of(portraits, &AutoReleaseTextureSprite::IsOnItsWay);
}

}  // namespace

// ---- Hands ----

// As a player does, it waits for what is still arriving; but not for ever for what sways.
Vector2 Driver::MoveTo(const Target& target) {
  constexpr float kStill = 0.5f;  // [pixels a frame]
  constexpr int kFramesForRest = 30;
  std::optional<Vector2> last;
  int framesReached = 0;
  // A target is ready when it was reached on this look and the last, takes a press there, and
  // moved less than kStill between them. One that sways by 4 pixels passes too, on the 31st look
  // in a row that reaches it; a look that doesn't sets the count back to 0.
  const auto holdsStill = [&] {
    const std::optional<Vector2> before = std::exchange(last, target.Reach());
    framesReached = last ? framesReached + 1 : 0;
    return before && last && Service<TouchRouter>().TakesPressAt(*last) &&
           (Distance(*before, *last) < kStill || framesReached > kFramesForRest);
  };
  Rig& rig = Running();
  // A program that ends also ends the wait, and `last` may then be empty; so Running() is asked
  // again before it is used.
  if (!rig.RunUntil([&] { return !rig.IsRunning() || holdsStill(); }, patienceSeconds_)) {
    throw StepFailure(target.WhyNotReached());
  }
  Running();
  // The ledger keeps the numbers on the screen, and later looks among them for what was paid. It
  // has to read them before the hand acts and the screen changes.
  if (ledger_) ledger_->Read();
  Service<Input>().Move(*last);
  return *last;
}

void Driver::Tap(Step& step) {
  const Vector2 pixel = MoveTo(Target(step));
  Service<Input>().Press(pixel);
  Service<Input>().Release(pixel);
  Running().RunFrames(3);
}

void Driver::Hold(Step& step) {
  const Vector2 pixel = MoveTo(Target(step));
  Service<Input>().Press(pixel);
  Running().RunSeconds(step.Number());
  if (step.Take("shot")) Shot(step);
  Running();
  // Holding may have brought up numbers that vanish on release, so the ledger reads once more
  // while the finger is down.
  if (ledger_) ledger_->Read();
  Service<Input>().Release(pixel);
  Running().RunFrames(2);
}

void Driver::Drag(Step& step) {
  constexpr int kFramesMoving = 10, kFramesResting = 10;  // so that nothing is flung
  const Target from(step);
  if (!step.Take("to")) throw StepFailure("\"to\" is missing");
  // The start is sought last, so that the pointer is there when the press comes. Both ends must be
  // reachable before anything is pressed.
  const Vector2 end = MoveTo(Target(step)), start = MoveTo(from);
  Input& input = Service<Input>();
  input.Press(start);
  for (int frame = 1; frame <= kFramesMoving; ++frame) {
    Running().RunFrames();
    // Over 200 pixels each of the ten moves is 20 long. Without the cast the integer division
    // would give 0 until the last.
    input.Move(start + (end - start) * (static_cast<float>(frame) / kFramesMoving));
  }
  Running().RunFrames(kFramesResting);
  input.Release(end);
  Running().RunFrames(2);
}

void Driver::Wheel(Step& step) {
  MoveTo(Target(step));
  Service<Input>().TurnWheel(step.Number());
  Running().RunFrames(2);
}

void Driver::Type(Step& step) {
  Rig& rig = Running();
  Service<Input>().Type(step.Word());
  rig.RunFrames(2);
}

void Driver::Key(Step& step) {
  Rig& rig = Running();
  const std::string key = step.Word();
  Service<Input>().PressKey(key);
  Service<Input>().ReleaseKey(key);
  rig.RunFrames(3);
}

// ---- Eyes ----

void Driver::Wait(Step& step) {
  // Comes before Running(), so that `wait quit` holds for a program that has already ended.
  if (rig_ && !rig_->IsRunning() && step.Take("quit")) return;
  Rig& rig = Running();
  if (const auto seconds = step.TakeNumber()) return rig.RunSeconds(*seconds);
  if (step.Take("quit")) {
    if (!rig.RunUntil([&] { return !rig.IsRunning(); })) throw StepFailure("the program goes on");
    return;
  }
  std::function<bool()> holds = [&rig] { return IsAtHome(rig); };
  if (step.Take("ready")) {
    holds = TakesTouches;
  } else if (!step.Take("home")) {
    const bool wanted = !step.Take("no");
    // The target is held by value, because the check runs after this block is left.
    holds = [wanted, target = Target(step)] { return target.IsShown() == wanted; };
  }
  // This stays in force for later steps: after `wait ready for 30`, MoveTo also waits up to 30
  // seconds for its target.
  if (step.Take("for")) patienceSeconds_ = step.Number();
  WaitUntil(holds, "it didn't come to that in time");
}

// Judges the screen as it is now, without waiting as Wait does.
void Driver::See(Step& step) {
  Running();
  const bool wanted = !step.Take("no");
  if (Target(step).IsShown() == wanted) return;
  throw StepFailure(wanted ? "it isn't on the screen" : "it is on the screen");
}

void Driver::Shot(Step& step) {
  constexpr float kLongestFadeSeconds = 0.3f, kPatienceWithPortraits = 3;
  Rig& rig = Running();
  // The result is ignored: after three seconds the picture is taken with the portraits that are
  // there.
  rig.RunUntil(AllPortraitsAreThere, kPatienceWithPortraits);
  rig.RunSeconds(kLongestFadeSeconds);
  const std::filesystem::path file = step.Word();
  if (shotSizes.empty()) return TakePicture(file);
  Screen& screen = Service<Screen>();
  const WindowSize own{screen.Width(), screen.Height()};
  const auto resize = [&](const WindowSize& size) {
    screen.Resize(size.width, size.height);
    rig.RunFrames(2);  // the second sees where the first has put the cameras
  };
  for (const WindowSize& size : shotSizes) {
    resize(size);
    TakePicture(fmt::format("{}_{}x{}.png", file.stem().string(), size.width, size.height));
  }
  resize(own);
}

void Driver::TakePicture(const std::filesystem::path& file) {
  Running().SavePicture(shots_ / file);
  if (!RootUI::Find()) return;
  screensShown.merge(ScreensShown());
  for (const std::string& flaw : FindFlaws(RootUI::Find()->Object())) {
    // A flaw is told only with the first picture that shows it.
    if (flaws_.insert(flaw).second) out_ << (shots_ / file).string() << ": " << flaw << "\n";
  }
}

void Driver::Tree(Step&) {
  Running();
  out_ << DescribeScreen() << std::flush;
}

}  // namespace vorn
