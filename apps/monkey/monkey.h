// Plays like somebody who taps whatever he sees, in a world where servers fail and windows close.
// It makes up a script for the driver and plays it at once, so the same script does the same again.
// It begins in the midst of a journey, so it gets wherever one of them leads. In a game whose
// config has holes it goes the whole way, past what is missing: there a screen may lack something
// or log an error, but no more. Or something happens in the midst of the journey, and it goes on as
// far as that still makes sense, and home.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "driver/driver.h"
#include "engine/scene/handle.h"

namespace vorn {

class QVBaseDialog;
class Session;

class Monkey {
 public:
  // Each line goes to `script` before it is played: a crash leaves it too. `holes` is their seed,
  // if there are to be any.
  Monkey(Driver& driver, uint32_t seed, std::optional<uint32_t> holes, std::ostream& script);

  bool notesFlaws = false;  // takes a picture of each new text that is cut or lies over another

  // So many steps after some lines of the journey. False when something broke, which the driver has
  // then told.
  bool Play(const std::vector<std::string>& journey, int steps);
  bool PlayInterrupted(const std::vector<std::string>& journey, int times);

 private:
  struct Habit {
    int frequency;
    bool (Monkey::*act)();
  };
  static const Habit kHabits[];

  // Each gives whether all is well.
  bool Do(const std::string& line, std::string_view remark = {});
  bool Begin(const std::vector<std::string>& journey);
  bool ExpectOrdinaryErrors(const std::vector<std::string>& journey);
  bool GoPastHoles(const std::vector<std::string>& journey);
  bool Interrupt();
  bool GoOn(const std::string& line);
  bool GoHome();
  bool EndWell();
  // For a step that needs something of the config.
  std::string MayLack(const std::string& line) const;
  bool ActOnce();
  bool LookRound();
  bool NoteFlaws();
  bool MendGateway();
  bool Recover();
  bool LeaveScreen();

  bool TapControl();
  bool TapWorld();
  bool TapAnywhere();
  bool HoldControl();
  bool Drag();
  bool TurnWheel();
  bool Type();
  bool PressKey();
  bool Rest();
  bool Skip();
  bool Pause();
  bool Resize();
  bool Restart();
  bool GetGifts();
  bool Travel();
  bool MeetOthers();
  bool BreakGateway();

  int Below(int limit);  // from 0
  std::string Point();   // anywhere on the screen
  template <class Choices>
  const auto& OneOf(const Choices& choices) {
    return choices[Below(static_cast<int>(std::size(choices)))];
  }

  Driver& driver_;
  std::ostream& script_;
  std::mt19937 chance_;
  const std::optional<uint32_t> holes_;
  int line_ = 0;
  bool hasLedger_ = false;           // since he was free at home for the first time
  int stepsWithoutGateway_ = 0;      // 0: it runs
  bool wasBroken_ = false;           // since the last journey, in whatever way
  bool mayHaveAskedToQuit_ = false;  // before the login
  int stepsOnScreen_ = 0;
  int stepsFromHome_ = 0;
  std::set<std::string> flaws_;
  std::map<std::string, int> taps_;    // by what was tapped
  Handle<const QVBaseDialog> screen_;  // on which those were
  Handle<const Session> session_;      // whose player has been compared
};

}  // namespace vorn
