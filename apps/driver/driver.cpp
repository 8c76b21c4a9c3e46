/*
 * Plays the lines of a script against a running game. Play reads a line, PlayLine makes a Step of
 * it, and Run has RunVerb find the word in kVerbs and call the method for it; then come the checks
 * of leftover words, log and ledger. A StepFailure thrown anywhere on this path ends up in Try,
 * which reports it and gives false. The rig is created by the first step that calls Running, so
 * steps that prepare the start have to come before. End compares the players, closes the program
 * and adds the verdict on the layout.
 */
#include "driver/driver.h"

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <istream>
#include <ostream>
#include <utility>

#include "driver/english_texts.h"
#include "session/session.h"

namespace vorn {
namespace {

bool Holds(std::string_view text, std::string_view part) {
  return text.find(part) != std::string_view::npos;
}

}  // namespace

// Check and RunVerb find a step by its name here, and Help prints the texts in this order. Help
// indents just the first line of an entry, so further lines carry their own spaces. An entry with
// an empty help, such as `end`, is a step all the same but isn't listed.
const Driver::Verb Driver::kVerbs[] = {
    {"given", R"(given no-consent | offline | asks-email | tutorial | console | link URL
  given size W H
  given language CODE | seed N
  given news [STORY]     which he hasn't read; this one opens by itself
  given castle N         a new player's has that level
  given seats N          an alliance has room for so many
  given holes N          the gateway's game config lacks things, by chance
                         before any other step: how the game starts)",
     &Driver::Given},
    {"maybe", "maybe STEP             which is left out if it can't be done within 10 s",
     &Driver::Maybe},
    {"tap", "tap TARGET             waits until it can be reached and holds still", &Driver::Tap},
    {"hold", "hold TARGET SECONDS [shot FILE]", &Driver::Hold},
    {"drag", "drag TARGET to TARGET", &Driver::Drag},
    {"wheel", "wheel TARGET NOTCHES", &Driver::Wheel},
    {"type", "type TEXT", &Driver::Type},
    {"key", "key NAME               Escape, Return, Backspace", &Driver::Key},
    {"wait", R"(wait SECONDS
  wait home | ready | quit | [no] TARGET [for SECONDS]
                         for 30 s of the game's time, unless it says otherwise.
                         ready: no curtain is in the way, and touches arrive)",
     &Driver::Wait},
    {"see", "see [no] TARGET        now", &Driver::See},
    {"skip", R"(skip HOURS             they pass at once
  skip tutorial          the player has finished it)",
     &Driver::Skip},
    {"device", "device MODEL           from now on the game takes the machine for one of those",
     &Driver::Device},
    {"give", R"(give (RESOURCE AMOUNT [stashed] | boost|chest|core ID [COUNT] | troop LINE |
        building ID | experience LINE AMOUNT)...
                         rewards of the gateway, which the client hears of at its next poll)",
     &Driver::Give},
    {"battle", R"(battle ZONE | war | campaign NODE [troop ID]... [combiner ID] [versus]
                         travels to an opponent of the gateway's, or to the next base of the war,
                         with the active squad or this one; or only until he is introduced)",
     &Driver::Battle},
    {"outcome", R"(outcome won | lost | retreated
                         waits for the battle's end; the gateway must confirm one against a player)",
     &Driver::Outcome},
    {"experience",
     "experience             the battle that has ended leads on to what its troops learnt",
     &Driver::Experience},
    {"claim", "claim QUEST            the player takes its reward, whether it is done or not",
     &Driver::Claim},
    {"replay", R"(replay NAME [defence MINUTES] [video]
                         of one in demo/battles; as an attack on the player, so long ago; as for a video)",
     &Driver::Replay},
    {"pause", "pause MINUTES          the window is minimised for so long", &Driver::Pause},
    {"resize", "resize W H             the player drags the window's edge", &Driver::Resize},
    {"restart", R"(restart [killed] [HOURS]
                         ends the program, and starts it on the same files; so much later;
                         killed: it could save and send nothing more)",
     &Driver::Restart},
    {"gateway", R"(gateway stop | start | mend | publish KEY TEXT | withdraw ID
  gateway download PART not-found|server-error|damaged|cut TIMES
  gateway call PART stall|cut|lose-reply TIMES
                         a new text; configs without the records of that id; faults for what has
                         PART in its name; mend: no more of them, and the whole configs
  gateway player ID say TEXT | whisper TEXT | apply [ALLIANCE] | approve | decline | kick |
                    appoint ROLE | abdicate | lock BASE
                         one of the gateway's own players, towards this one or in his alliance;
                         lock: he is at that base of the raid)",
     &Driver::TellGateway},
    {"account", R"(account lose           the player goes on with a fresh device
  account refuse         from its next login on the gateway doesn't know the device
  account type-code      he types a recovery code of the gateway for the account that he has lost
  account conflict       as if the login under way had found that one too, through a sign-in)",
     &Driver::Account},
    {"compare",
     R"(compare                the gateway must have the same player, as at a script's end)",
     &Driver::Compare},
    {"ledger",
     R"(ledger                 from now on he pays no price that he hasn't read, and every gain that he
                         reads of has to come)",
     &Driver::Ledger},
    {"opened", "opened TEXT            waits until an address that holds it goes to the browser",
     &Driver::Opened},
    {"news", R"(news attack NAME | alert TEXT
                         handed to the client, for the gateway sends none of these kinds)",
     &Driver::News},
    {"open", "open slide ID | ASSET  a dialog, as scripts do", &Driver::Open},
    {"visit", "visit PLAYER           by his id, as from a list of players", &Driver::Visit},
    {"expect", "expect TEXT            from now on, an error that holds it is no failure",
     &Driver::Expect},
    {"logged", "logged [no] TEXT       since the program was last started", &Driver::Logged},
    {"shot",
     "shot FILE              a picture, once nothing fades or loads; it checks the layout too",
     &Driver::Shot},
    {"tree", "tree                   tells what is on the screen", &Driver::Tree},
    {"repeat",
     R"(repeat TIMES ... end   the steps between; by the end they mustn't take more memory than they
                         took the second time)",
     &Driver::Repeat},
    {"end", "", &Driver::EndRound},
};

std::string Driver::Help() {
  std::string help = "Steps, one on a line:\n";
  for (const Verb& verb : kVerbs) {
    if (!verb.help.empty()) help += fmt::format("  {}\n", verb.help);
  }
  return help + "\nA TARGET:" + Target::kHelp;
}

// Looks at the verbs alone and needs no game, so a wrong word late in a long script is found
// before anything is played. It reads the stream to its end; who wants to play it afterwards has
// to clear and rewind it, as drive does.
void Driver::Check(std::istream& script, std::string_view name) {
  int number = 0;
  for (std::string line; std::getline(script, line);) {
    ++number;
    Step step(line);
    if (step.AtEnd()) continue;
    // In `maybe tap X` it is `tap` that has to be known; without a `maybe` nothing is skipped.
    step.Take("maybe");
    const std::string verb = step.Word();
    if (std::ranges::find(kVerbs, verb, &Verb::name) != std::end(kVerbs)) continue;
    throw StepFailure(fmt::format("{}:{}: there is no step \"{}\"", name, number, verb));
  }
}

Driver::Driver(RigOptions options, std::filesystem::path shots, std::ostream& out)
    : options_(std::move(options)), shots_(std::move(shots)), out_(out) {
  // Both callbacks are wrapped around those of the caller. EnglishTexts comes before the caller's
  // own setup, which may be empty; runFrame is called without such a test, so the options have to
  // bring one.
  options_.setUp = [given = options_.setUp](Game& game) {
    Service<EnglishTexts>();
    if (given) given(game);
  };
  // Captures `this`, so the driver has to stay where it is for as long as these options are in
  // use. The ledger looks after the frame has run, and may be added while the game is under way.
  options_.runFrame = [this, run = options_.runFrame](Scene& scene) {
    run(scene);
    if (ledger_) ledger_->OnFrame();
  };
}

// ---- A script ----

bool Driver::Play(std::istream& script, std::string_view name) {
  // All lines are kept, for EndRound goes back by setting line_ to an earlier index.
  std::vector<std::string> lines;
  // Whoever writes it on the way sees each line played before he thinks of the next one.
  const auto hasLine = [&] {
    if (line_ < lines.size()) return true;  // within a repetition
    // At the end of the script this leaves an empty last line behind, which isn't played because
    // the loop stops here.
    return static_cast<bool>(std::getline(script, lines.emplace_back()));
  };
  for (line_ = 0; hasLine();) {
    // line_ moves on before the step runs. So it is the line's number counted from 1, Repeat can
    // note it as the first line of its round, and EndRound may overwrite it. The reference stays
    // valid, as `lines` grows only between steps.
    const std::string& line = lines[line_++];
    if (!PlayLine(line, fmt::format("{}:{}", name, line_))) return false;
  }
  // Reaching the end is no error of this kind; a failed read is, and then End isn't reached.
  if (script.bad()) {
    out_ << name << " can't be read\n";
    return false;
  }
  return End(name);
}

bool Driver::PlayLine(const std::string& line, std::string_view where) {
  // Reset for each line, so that HasLeftOut tells of the last one alone.
  hasLeftOut_ = false;
  return Try(fmt::format("{}: {}", where, line), [&] {
    Step step(line);
    if (!step.AtEnd()) Run(step);
  });
}

bool Driver::End(std::string_view where) {
  // Finish runs even if the layout had flaws; they count only in the result. An open repetition
  // fails before it, so then neither the players are compared nor the program is ended here.
  const bool ended = Try(fmt::format("{}: at its end", where), [this] {
    if (repetition_) throw StepFailure("a repetition has no end");
    Finish();
  });
  return ended && flaws_.empty();
}

// Turns a failed step into a report and false. Other exceptions pass through to the caller; in
// drive, RunProgram prints them and exits with 1.
bool Driver::Try(std::string_view where, const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const StepFailure& failure) {
    ReportFailure(where, failure.what());
    return false;
  }
}

std::string Driver::RunVerb(Step& step, float patienceSeconds) {
  std::string name = step.Word();
  const auto verb = std::ranges::find(kVerbs, name, &Verb::name);
  if (verb == std::end(kVerbs)) throw StepFailure("there is no such step");
  // Set before the call, for the step waits by it and may extend it, as Outcome does. Maybe comes
  // through here a second time with its shorter patience.
  patienceSeconds_ = patienceSeconds;
  (this->*verb->run)(step);
  return name;
}

void Driver::Run(Step& step) {
  const std::string verb = RunVerb(step, Rig::kPatienceSeconds);
  // Words that the step didn't use are a failure too, though the step itself is done by then.
  step.ExpectEnd();
  if (rig_) CheckLog();
  // A ledger implies a rig, because Ledger calls Running before it creates one.
  if (ledger_ && rig_->IsRunning()) CheckLedger(verb);
}

void Driver::Ledger(Step&) {
  Running();  // the player may come later
  ledger_.emplace();
}

void Driver::CheckLedger(std::string_view lastStep) {
  // The steps that count as acts of the player. After others, such as `wait`, the ledger is told
  // that he hasn't acted.
  constexpr std::string_view kDeeds[] = {"tap", "hold", "drag", "key"};
  const std::string faults =
      ledger_->Settle(/*hasActed=*/std::ranges::find(kDeeds, lastStep) != std::end(kDeeds));
  if (!faults.empty()) throw StepFailure(faults);
}

void Driver::Maybe(Step& step) {
  constexpr float kPatienceSeconds = 10;
  try {
    // A failure of the step is swallowed, but an error in the log is not: its handler has to come
    // first, or the one for StepFailure would take it as well.
    RunVerb(step, kPatienceSeconds);
  } catch (const LoggedError&) {
    throw;
  } catch (const StepFailure&) {
    hasLeftOut_ = true;
    // Otherwise Run would fail at the words which the broken-off step hadn't read yet.
    step.LeaveRest();
  }
}

void Driver::Repeat(Step& step) {
  // There is room for a single repetition, so they can't be nested.
  if (repetition_) throw StepFailure("it is within a repetition");
  // line_ already points to the line after `repeat`. The count is looked at only in EndRound, so
  // the steps between are played once even for 0.
  repetition_ = Repetition{.firstLine = line_, .rounds = static_cast<int>(step.Number())};
}

void Driver::EndRound(Step&) {
  if (!repetition_) throw StepFailure("there is no repetition");
  constexpr size_t kTolerance = 1 << 20;  // the log grows, for one
  const size_t used = mallinfo2().uordblks;
  // With `repeat 3` the first `end` only counts, the second notes the memory in use, and the third
  // compares with it. So a comparison that can fail takes at least three rounds: with two, the
  // second is compared with itself, and with one, nothing was noted.
  if (++repetition_->round == 2) repetition_->bytesUsed = used;
  if (repetition_->round < repetition_->rounds) {
    line_ = repetition_->firstLine;
    return;
  }
  // Clears the repetition before a possible failure, so that another may follow and End doesn't
  // take it for an open one.
  const size_t before = std::exchange(repetition_, std::nullopt)->bytesUsed;
  // Adding the tolerance to the old value, instead of subtracting first, keeps the unsigned
  // numbers from wrapping when memory has shrunk. From 50 MiB to 53 MiB it fails with 3072 KB.
  if (before > 0 && used > before + kTolerance) {
    throw StepFailure(fmt::format("it has taken {} KB more", (used - before) / 1024));
  }
}

void Driver::Finish() {
  // Nothing was started, as after a script without any step that needs the game.
  if (!rig_) return;
  // The players are compared while game and gateway still run. The log is checked last, so that
  // errors logged during the shutdown count too.
  if (CanComparePlayers()) ExpectSamePlayer();
  rig_->EndProgram();
  CheckLog();
}

bool Driver::CanComparePlayers() const {
  // The order matters: Online is asked only once there is a session.
  return rig_->IsRunning() && rig_->gateway.IsRunning() && Session::Find() &&
         Online().OnlineAndReady();
}

void Driver::ExpectSamePlayer() {
  const std::string differences = rig_->DifferencesFromGateway();
  if (!differences.empty()) throw StepFailure("the gateway has another player:\n" + differences);
}

void Driver::ReportFailure(std::string_view where, std::string_view why) {
  out_ << where << "\n  failed: " << why << "\n";
  if (!rig_) return;
  constexpr size_t kLastLines = 15;
  const std::vector<std::string> lines = rig_->log.Lines();
  out_ << "The end of the log:\n";
  // The smaller of the two numbers keeps the subtraction from wrapping: of 40 lines it prints
  // those from index 25, of 4 all.
  for (size_t i = lines.size() - std::min(lines.size(), kLastLines); i < lines.size(); ++i) {
    out_ << "  " << lines[i] << "\n";
  }
  // A picture and a description of the screen need a running game; the log was still there without
  // it.
  if (!rig_->IsRunning()) return;
  const std::filesystem::path picture = shots_ / "failure.png";
  rig_->SavePicture(picture);
  out_ << "On the screen (" << picture.string() << "):\n" << DescribeScreen();
}

// ---- The log ----

void Driver::CheckLog() {
  for (const std::string& problem : rig_->log.TakeProblems()) {
    const auto excuses = [&](const std::string& part) { return Holds(problem, part); };
    // One expected text within the problem is enough to excuse it. As this runs after each step,
    // an `expect` has to come before the step that causes the error.
    if (std::ranges::none_of(expectedProblems_, excuses)) throw LoggedError("logged: " + problem);
  }
}

void Driver::Expect(Step& step) {
  expectedProblems_.push_back(step.Word());
}

void Driver::Logged(Step& step) {
  const bool wanted = !step.Take("no");
  const std::string part = step.Word();
  const std::vector<std::string> lines = Running().log.Lines();
  // Skips what was logged before the program's last start, so an earlier run can't answer for this
  // one.
  const auto found = std::find_if(lines.begin() + linesBeforeStart_, lines.end(),
                                  [&](const std::string& line) { return Holds(line, part); });
  if ((found != lines.end()) == wanted) return;
  // With `no` a line was found if we get here, so there is one to quote.
  throw StepFailure(wanted ? "no line holds it" : "there is the line " + *found);
}

// ---- What steps share ----

Rig& Driver::Running() {
  // Creates the rig once, from the options as they are at that moment. After the program has ended
  // it isn't started again here: the step fails instead.
  if (!rig_) rig_.emplace(options_);
  if (!rig_->IsRunning()) throw StepFailure("the program has ended");
  return *rig_;
}

InProcessGateway& Driver::RunningGateway() {
  InProcessGateway& gateway = Running().gateway;
  if (!gateway.IsRunning()) throw StepFailure("the gateway is stopped");
  return gateway;
}

void Driver::ExpectPlayer() {
  // Starts the game if need be, before the session is asked for a profile.
  Running();
  if (!Session::HasProfile()) throw StepFailure("there is no player yet");
}

void Driver::WaitUntil(const std::function<bool()>& holds, std::string_view otherwise) {
  Rig& rig = Running();
  // Ends early when the program does, and then doesn't ask `holds`, which may look at things of
  // the game. That counts as held, so the call of Running after it is what turns it into a
  // failure.
  const bool held = rig.RunUntil([&] { return !rig.IsRunning() || holds(); }, patienceSeconds_);
  Running();
  if (held) return;
  CheckLog();  // which may know why
  throw StepFailure(std::string(otherwise));
}

}  // namespace vorn
