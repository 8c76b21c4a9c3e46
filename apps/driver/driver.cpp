#include "driver/driver.h"

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <iostream>
#include <map>
#include <utility>

#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "driver/english_texts.h"
#include "driver/read_rewards.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/widgets/flaws.h"
#include "foundation/math/rounding.h"
#include "foundation/text/letter_case.h"
#include "model/alliance/alliance.h"
#include "model/notifications/notifications_manager.h"
#include "net/commands/rewards/reward_commands.h"
#include "records/record.h"
#include "screens/home/visit_hud.h"
#include "screens/scripts/tutorial_slide_dialog.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

TimeSpan SecondsAsSpan(double seconds) {
  return std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(seconds));
}

bool Holds(std::string_view text, std::string_view part) {
  return text.find(part) != std::string_view::npos;
}

template <class Value>
Value ChooseByWord(Step& step, const std::map<std::string, Value>& choices) {
  const std::string word = step.Word();
  if (!choices.contains(word)) throw StepFailure('"' + word + "\" is none of the choices");
  return choices.at(word);
}

void PublishText(InProcessGateway& gateway, const std::string& key, const std::string& text) {
  langconfig::LangConfig texts = Config::LangConfig();
  std::erase_if(texts.translations, [&](const auto& each) { return each.id == key; });
  texts.translations.push_back({.id = key, .extensions = {{.key = "en", .value = text}}});
  gateway->Publish(std::move(texts));
}

// What another player sends that concerns this one.
commands::VornServiceReq ReadRequest(Step& step) {
  using Type = commands::ReqRepType;
  const std::string& self = User().clide;
  if (step.Take("say")) {
    return {.type = Type::SendChat,
            .sendChat = commands::ReqSendChat{.message = step.Word(),
                                              .scope = model::ChatTO::Scope::Alliance}};
  }
  if (step.Take("whisper")) {
    return {.type = Type::SendChat,
            .sendChat = commands::ReqSendChat{.message = step.Word(),
                                              .scope = model::ChatTO::Scope::Whisper,
                                              .targetClide = self}};
  }
  if (step.Take("apply")) {
    const Alliance* alliance = User().GetAlliance();
    if (!alliance) throw StepFailure("the player has no alliance");
    return {.type = Type::RequestMembership,
            .requestMembership = commands::ReqRequestMembership{.allianceId = alliance->Id()}};
  }
  if (step.Take("kick")) {
    return {.type = Type::KickMember, .kickMember = commands::ReqKickMember{.clide = self}};
  }
  if (step.Take("appoint")) {
    return {.type = Type::ChangeRole,
            .changeRole = commands::ReqChangeRole{.clide = self, .newRole = step.Word()}};
  }
  if (step.Take("abdicate")) {
    return {.type = Type::Abdicate, .abdicate = commands::ReqAbdicate{.newKingClide = self}};
  }
  const bool approved = ChooseByWord<bool>(step, {{"approve", true}, {"decline", false}});
  return {.type = Type::ApproveMembership,
          .approveMembership = commands::ReqApproveMembership{.approved = approved, .clide = self}};
}

}  // namespace

const Driver::Verb Driver::kVerbs[] = {
    {"given", R"(given no-consent | offline | asks-email | tutorial | news | console | link URL
  given size W H
  given language CODE | seed N
                         before any other step: how the game starts)",
     &Driver::Given},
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
    {"give", R"(give (RESOURCE AMOUNT | boost|chest|core ID [COUNT] | troop LINE | building ID |
        experience LINE AMOUNT)...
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
    {"restart", R"(restart [HOURS]        ends the program, and starts it on the same files;
                         so much later)",
     &Driver::Restart},
    {"gateway", R"(gateway stop | start | mend | publish KEY TEXT
  gateway download PART not-found|server-error|damaged|cut TIMES
  gateway call PART stall|cut|lose-reply TIMES
                         a new text; faults for what has PART in its name; mend: no more of them
  gateway player ID say TEXT | whisper TEXT | apply | approve | decline | kick | appoint ROLE |
                    abdicate
                         one of the gateway's own players, towards this one or in his alliance)",
     &Driver::TellGateway},
    {"account", R"(account lose           the player goes on with a fresh device
  account type-code      he types a recovery code of the gateway for the account that he has lost
  account conflict       as if the login under way had found that one too, through a sign-in)",
     &Driver::Account},
    {"compare",
     R"(compare                the gateway must have the same player, as at a script's end)",
     &Driver::Compare},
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
    {"shot", "shot FILE              a picture, once nothing fades; it checks the layout too",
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

Driver::Driver(RigOptions options, std::filesystem::path shots, std::ostream& out)
    : options_(std::move(options)), shots_(std::move(shots)), out_(out) {
  options_.setUp = [given = options_.setUp](Game& game) {
    Service<EnglishTexts>();
    if (given) given(game);
  };
}

// ---- A script ----

bool Driver::Play(std::istream& script, std::string_view name) {
  std::vector<std::string> lines;
  // Whoever writes it on the way sees each line played before he thinks of the next one.
  const auto hasLine = [&] {
    if (line_ < lines.size()) return true;  // within a repetition
    return static_cast<bool>(std::getline(script, lines.emplace_back()));
  };
  for (line_ = 0; hasLine();) {
    const std::string& line = lines[line_++];
    if (!PlayLine(line, fmt::format("{}:{}", name, line_))) return false;
  }
  return End(name);
}

bool Driver::PlayLine(const std::string& line, std::string_view where) {
  return Try(fmt::format("{}: {}", where, line), [&] {
    Step step(line);
    if (!step.AtEnd()) Run(step);
  });
}

bool Driver::End(std::string_view where) {
  const bool ended = Try(fmt::format("{}: at its end", where), [this] {
    if (repetition_) throw StepFailure("a repetition has no end");
    Finish();
  });
  return ended && flaws_.empty();
}

bool Driver::Try(std::string_view where, const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const StepFailure& failure) {
    ReportFailure(where, failure.what());
    return false;
  }
}

void Driver::Run(Step& step) {
  const std::string name = step.Word();
  const auto verb = std::ranges::find(kVerbs, name, &Verb::name);
  if (verb == std::end(kVerbs)) throw StepFailure("there is no such step");
  patienceSeconds_ = Rig::kPatienceSeconds;
  (this->*verb->run)(step);
  step.ExpectEnd();
  if (rig_) CheckLog();
}

void Driver::Repeat(Step& step) {
  if (repetition_) throw StepFailure("it is within a repetition");
  repetition_ = Repetition{.firstLine = line_, .rounds = static_cast<int>(step.Number())};
}

void Driver::EndRound(Step&) {
  if (!repetition_) throw StepFailure("there is no repetition");
  constexpr size_t kTolerance = 1 << 20;  // the log grows, for one
  const size_t used = mallinfo2().uordblks;
  if (++repetition_->round == 2) repetition_->bytesUsed = used;
  if (repetition_->round < repetition_->rounds) {
    line_ = repetition_->firstLine;
    return;
  }
  const size_t before = std::exchange(repetition_, std::nullopt)->bytesUsed;
  if (before > 0 && used > before + kTolerance) {
    throw StepFailure(fmt::format("it has taken {} KB more", (used - before) / 1024));
  }
}

void Driver::Finish() {
  if (!rig_) return;
  if (rig_->IsRunning()) ExpectSamePlayer();
  rig_->EndProgram();
  CheckLog();
}

void Driver::ExpectSamePlayer() {
  if (options_.offline || !Session::Find() || !Online().OnlineAndReady()) return;
  const std::string differences = rig_->DifferencesFromGateway();
  if (!differences.empty()) throw StepFailure("the gateway has another player:\n" + differences);
}

void Driver::CheckLog() {
  for (const std::string& problem : rig_->log.TakeProblems()) {
    const auto excuses = [&](const std::string& part) { return Holds(problem, part); };
    if (std::ranges::none_of(expectedProblems_, excuses)) throw StepFailure("logged: " + problem);
  }
}

void Driver::ReportFailure(std::string_view where, std::string_view why) {
  out_ << where << "\n  failed: " << why << "\n";
  if (!rig_) return;
  constexpr size_t kLastLines = 15;
  const std::vector<std::string> lines = rig_->log.Lines();
  out_ << "The end of the log:\n";
  for (size_t i = lines.size() - std::min(lines.size(), kLastLines); i < lines.size(); ++i) {
    out_ << "  " << lines[i] << "\n";
  }
  if (!rig_->IsRunning()) return;
  const std::filesystem::path picture = shots_ / "failure.png";
  rig_->SavePicture(picture);
  out_ << "On the screen (" << picture.string() << "):\n" << DescribeScreen();
}

// ---- What steps share ----

Rig& Driver::Running() {
  if (!rig_) rig_.emplace(options_);
  if (!rig_->IsRunning()) throw StepFailure("the program has ended");
  return *rig_;
}

void Driver::ExpectPlayer() {
  Running();
  if (!Session::HasProfile()) throw StepFailure("there is no player yet");
}

void Driver::WaitUntil(const std::function<bool()>& holds, std::string_view otherwise) {
  Rig& rig = Running();
  const bool held = rig.RunUntil([&] { return !rig.IsRunning() || holds(); }, patienceSeconds_);
  Running();
  if (held) return;
  CheckLog();  // which may know why
  throw StepFailure(std::string(otherwise));
}

// As a player does, it waits for what is still arriving; but not for ever for what sways.
Vector2 Driver::MoveTo(const Target& target) {
  constexpr float kStill = 0.5f;  // [pixels a frame]
  constexpr int kFramesForRest = 30;
  std::optional<Vector2> last;
  int framesReached = 0;
  const auto holdsStill = [&] {
    const std::optional<Vector2> before = std::exchange(last, target.Reach());
    framesReached = last ? framesReached + 1 : 0;
    return before && last && (Distance(*before, *last) < kStill || framesReached > kFramesForRest);
  };
  Rig& rig = Running();
  if (!rig.RunUntil([&] { return !rig.IsRunning() || holdsStill(); }, patienceSeconds_)) {
    throw StepFailure(target.WhyNotReached());
  }
  Running();
  Service<Input>().Move(*last);
  return *last;
}

// ---- Hands ----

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
  Service<Input>().Release(pixel);
  Running().RunFrames(2);
}

void Driver::Drag(Step& step) {
  constexpr int kFramesMoving = 10, kFramesResting = 10;  // so that nothing is flung
  const Target from(step);
  if (!step.Take("to")) throw StepFailure("\"to\" is missing");
  const Vector2 end = MoveTo(Target(step)), start = MoveTo(from);
  Input& input = Service<Input>();
  input.Press(start);
  for (int frame = 1; frame <= kFramesMoving; ++frame) {
    Running().RunFrames();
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
  if (rig_ && !rig_->IsRunning() && step.Take("quit")) return;
  Rig& rig = Running();
  if (const auto seconds = step.TakeNumber()) return rig.RunSeconds(*seconds);
  if (step.Take("quit")) {
    if (!rig.RunUntil([&] { return !rig.IsRunning(); })) throw StepFailure("the program goes on");
    return;
  }
  std::function<bool()> holds = [&rig] { return rig.Program().IsAtHome(); };
  if (step.Take("ready")) {
    holds = TakesTouches;
  } else if (!step.Take("home")) {
    const bool wanted = !step.Take("no");
    holds = [wanted, target = Target(step)] { return target.IsShown() == wanted; };
  }
  if (step.Take("for")) patienceSeconds_ = step.Number();
  WaitUntil(holds, "it didn't come to that in time");
}

void Driver::See(Step& step) {
  Running();
  const bool wanted = !step.Take("no");
  if (Target(step).IsShown() == wanted) return;
  throw StepFailure(wanted ? "it isn't on the screen" : "it is on the screen");
}

void Driver::Shot(Step& step) {
  constexpr float kLongestFadeSeconds = 0.3f;
  Rig& rig = Running();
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
    if (flaws_.insert(flaw).second) out_ << (shots_ / file).string() << ": " << flaw << "\n";
  }
}

void Driver::Tree(Step&) {
  Running();
  out_ << DescribeScreen() << std::flush;
}

void Driver::Expect(Step& step) {
  expectedProblems_.push_back(step.Word());
}

void Driver::Logged(Step& step) {
  const bool wanted = !step.Take("no");
  const std::string part = step.Word();
  const std::vector<std::string> lines = Running().log.Lines();
  const auto found = std::find_if(lines.begin() + linesBeforeStart_, lines.end(),
                                  [&](const std::string& line) { return Holds(line, part); });
  if ((found != lines.end()) == wanted) return;
  throw StepFailure(wanted ? "no line holds it" : "there is the line " + *found);
}

// ---- The world around the game ----

void Driver::Given(Step& step) {
  if (rig_) throw StepFailure("the game has started already");
  if (step.Take("no-consent")) {
    options_.consented = false;
  } else if (step.Take("offline")) {
    options_.offline = true;
  } else if (step.Take("console")) {
    options_.console = true;
  } else if (step.Take("asks-email")) {
    options_.asksForEmail = true;
  } else if (step.Take("tutorial")) {
    options_.tutorial = true;
  } else if (step.Take("news")) {
    options_.newsRead = false;
  } else if (step.Take("link")) {
    options_.link = step.Word();
  } else if (step.Take("size")) {
    options_.width = RoundToInt(step.Number());
    options_.height = RoundToInt(step.Number());
  } else if (step.Take("seed")) {
    options_.seed = static_cast<uint32_t>(step.Number());
  } else if (step.Take("language")) {
    options_.language = step.Word();
  }
}

void Driver::Device(Step& step) {
  ExpectPlayer();
  DeviceHardware hardware = DeviceHardware::OfThisMachine();
  hardware.model = step.Word();
  Service<VornDevice>().GetAndApplyProfile(Data(), hardware);
}

void Driver::Skip(Step& step) {
  Rig& rig = Running();
  if (!step.Take("tutorial")) return rig.Skip(SecondsAsSpan(step.Number() * 3600.0));
  ExpectPlayer();
  Session::Instance().SkipTutorial();
}

void Driver::Give(Step& step) {
  ExpectPlayer();
  if (!Running().gateway->Give(User().clide, ReadRewards(step))) {
    throw StepFailure("the gateway doesn't know the player");
  }
}

void Driver::Claim(Step& step) {
  ExpectPlayer();
  const config::QuestTemplate* quest = Data().GetQuestById(step.Word());
  if (!quest) throw StepFailure("there is no such quest");
  CompleteQuestCommand::CreateAndEnqueue(Online(), *quest);
}

void Driver::Pause(Step& step) {
  Running().Pause(SecondsAsSpan(step.Number() * 60.0));
}

void Driver::Restart(Step& step) {
  if (!rig_) throw StepFailure("the game hasn't started yet");
  rig_->EndProgram();
  if (const auto hours = step.TakeNumber()) rig_->Skip(SecondsAsSpan(*hours * 3600.0));
  linesBeforeStart_ = rig_->log.Lines().size();
  rig_->StartProgram();
}

void Driver::News(Step& step) {
  Running();
  commands::NotificationTO news;
  news.timestamp = Online().NowMs();
  news.id = fmt::format("script-{}", news.timestamp);
  if (step.Take("attack")) {
    news.type = commands::NotificationType::BattleResult;
    model::BattleResultTO& battle = news.battleResult.Ensure();
    battle.battleId = battle.attackerName = step.Word();
    battle.reconciled = true;
    battle.timestamp = static_cast<uint64_t>(news.timestamp);
  } else if (step.Take("alert")) {
    news.type = commands::NotificationType::SystemMessage;
    news.systemMessage =
        commands::SystemMessageTO{.langKey = news.id,
                                  .fallbackText = step.Word(),
                                  .expiry = DateTimeToUnixMs(kMaxDateTime),
                                  .scope = commands::SystemMessageTO::Scope::Toast};
  }
  veskel::Link(news, Data().Root());
  Online().Context().Notifications().Add(std::move(news), NotificationPeriod::Live);
  Running().RunFrames();  // the next one has another id
}

void Driver::Open(Step& step) {
  ExpectPlayer();
  if (step.Take("slide")) return TutorialSlideDialog::ShowDialog(step.Word());
  const auto* dialog = Service<ResourceLoader>().Load<ObjectTemplate>(step.Word());
  if (!dialog) throw StepFailure("there is no such dialog");
  RootUI::Instance().AddDialog(*dialog);
}

void Driver::Visit(Step& step) {
  Running();
  StartVisitRoutine(step.Word());
}

void Driver::Account(Step& step) {
  Rig& rig = Running();
  if (step.Take("lose")) {
    lostClide_ = rig.Program().process.authSettings.Clide();
    rig.ReplaceDevice();
  } else if (step.Take("type-code")) {
    const std::optional<std::string> code = rig.gateway->IssueRecoveryCode(lostClide_);
    if (!code) throw StepFailure("no account has been lost");
    Service<Input>().Type(ToLower(*code));
    rig.RunFrames(2);
  } else if (step.Take("conflict")) {
    using enum userservice::LoginBy;
    WaitUntil([] { return Session::Find() && Online().commsLoginFinished; }, "there was no login");
    Online().profileConflicts = {{.type = PELNO, .clide = User().clide},
                                 {.type = GOOGLE_PLAY, .clide = lostClide_}};
  }
}

void Driver::Compare(Step&) {
  ExpectPlayer();
  ExpectSamePlayer();
}

void Driver::Opened(Step& step) {
  const std::string part = step.Word();
  WaitUntil([&] { return Holds(rig_->OpenedAddresses(), part); }, "no address held it");
}

void Driver::TellGateway(Step& step) {
  InProcessGateway& gateway = Running().gateway;
  if (step.Take("stop")) {
    gateway.Stop();
  } else if (step.Take("start")) {
    gateway.Start();
  } else if (step.Take("mend")) {
    gateway->faults.Clear();
    gateway->Content().faults.Clear();
  } else if (step.Take("publish")) {
    const std::string key = step.Word();
    PublishText(gateway, key, step.Word());
  } else if (step.Take("download")) {
    using enum DownloadFault;
    const std::string part = step.Word();
    const auto fault = ChooseByWord<DownloadFault>(step, {{"not-found", NotFound},
                                                          {"server-error", ServerError},
                                                          {"damaged", Damaged},
                                                          {"cut", Cut}});
    gateway->Content().faults.Add(part, fault, RoundToInt(step.Number()));
  } else if (step.Take("call")) {
    using enum LineFault;
    const std::string part = step.Word();
    const auto fault =
        ChooseByWord<LineFault>(step, {{"stall", Stall}, {"cut", Cut}, {"lose-reply", LoseReply}});
    gateway->faults.Add(part, fault, RoundToInt(step.Number()));
  } else if (step.Take("player")) {
    const std::string clide = step.Word();
    gateway->LetAct(clide, ReadRequest(step));
  }
}

}  // namespace vorn
