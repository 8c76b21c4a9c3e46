// Plays the whole game from a script, through its real input. A script also fails on an error in
// the log that it didn't expect, on a flaw of the layout in a picture, and when the gateway's
// player ends up differing from the client's.
#pragma once

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "driver/screen_ledger.h"
#include "driver/target.h"
#include "rig/rig.h"
#include "system/files/temporary_folder.h"

namespace vorn {

class Driver {
 public:
  static std::string Help();
  // Throws StepFailure for the first line that is no step. What steps are given is only read when
  // it is their turn.
  static void Check(std::istream& script, std::string_view name);

  // Its pictures go to `shots`; what it has to say to `out`.
  Driver(RigOptions options, std::filesystem::path shots, std::ostream& out);

  // False when a step fails: it then has told why and what was on the screen, and left a picture.
  // Or when the layout has a flaw, which doesn't end the script.
  bool Play(std::istream& script, std::string_view name);
  // The same, for who makes up a script on the way. `where` is what a failure is told with.
  bool PlayLine(const std::string& line, std::string_view where);
  bool End(std::string_view where);
  bool HasLeftOut() const { return hasLeftOut_; }              // the last line, after a maybe
  bool HasQuit() const { return rig_ && !rig_->IsRunning(); }  // until a restart

  // ---- For a gallery ----
  struct WindowSize {
    int width, height;  // [pixels]
  };
  std::vector<WindowSize> shotSizes;  // each shot is taken in all of these; empty: as it is

  std::set<std::string> screensShown;  // by the shots, see ScreensShown

 private:
  struct Verb {
    std::string_view name, help;
    void (Driver::*run)(Step&);
  };
  static const Verb kVerbs[];

  bool Try(std::string_view where, const std::function<void()>& work);
  void Run(Step& step);
  std::string RunVerb(Step& step, float patienceSeconds);
  void Finish();
  // Not after the player has quit, while he is offline, or the gateway is stopped.
  bool CanComparePlayers() const;
  void ExpectSamePlayer();
  void CheckLog();
  void CheckLedger(std::string_view lastStep);
  void ReportFailure(std::string_view where, std::string_view why);

  Rig& Running();  // starts it at the first call
  InProcessGateway& RunningGateway();
  void ExpectPlayer();
  void WaitUntil(const std::function<bool()>& holds, std::string_view otherwise);
  Vector2 MoveTo(const Target& target);

  // ---- The steps ----
  void Given(Step& step);
  Folder& ChangedResources();  // the gateway's
  void Maybe(Step& step);
  void Tap(Step& step);
  void Hold(Step& step);
  void Drag(Step& step);
  void Wheel(Step& step);
  void Type(Step& step);
  void Key(Step& step);
  void Wait(Step& step);
  void See(Step& step);
  void Skip(Step& step);
  void Device(Step& step);
  void Give(Step& step);
  void Battle(Step& step);
  void Outcome(Step& step);
  void Experience(Step& step);
  void Claim(Step& step);
  void Replay(Step& step);
  void Pause(Step& step);
  void Resize(Step& step);
  void Restart(Step& step);
  void TellGateway(Step& step);
  void Withdraw(std::string_view id);  // an empty one brings all back
  void Account(Step& step);
  void Compare(Step& step);
  void Ledger(Step& step);
  void Opened(Step& step);
  void News(Step& step);
  void Open(Step& step);
  void Visit(Step& step);
  void Expect(Step& step);
  void Logged(Step& step);
  void Shot(Step& step);
  void TakePicture(const std::filesystem::path& file);
  void Tree(Step& step);
  void Repeat(Step& step);
  void EndRound(Step& step);

  std::optional<TemporaryFolder> changedResources_;
  RigOptions options_;
  const std::filesystem::path shots_;
  std::ostream& out_;
  std::optional<ScreenLedger> ledger_;  // outlives the rig, whose frames it follows
  std::optional<Rig> rig_;
  struct Repetition {
    size_t firstLine;
    int rounds;
    int round = 0;         // those that are over
    size_t bytesUsed = 0;  // after the second
  };
  size_t line_ = 0;  // the next one of the script
  std::optional<Repetition> repetition_;

  std::vector<std::string> expectedProblems_;
  bool lacksGameRecord_ = false, lacksLiveRecord_ = false;  // the gateway's configs
  std::string lostClide_;        // of the account that was left on another device
  size_t linesBeforeStart_ = 0;  // of the log, before the program was last started
  bool hasLeftOut_ = false;
  float patienceSeconds_ = Rig::kPatienceSeconds;
  std::set<std::string> flaws_;
};

}  // namespace vorn
