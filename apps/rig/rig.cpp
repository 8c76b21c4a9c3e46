/*
 * Runs the game and a gateway in one process and moves their time by hand. StartProgram builds the
 * game on the data folder and applies the options before its first frame; from then on RunFrame
 * advances the clock and runs the scene, and the other ways to pass time end in it, apart from
 * Pause. The game may be absent, after it was ended, killed or has quit, so what runs frames
 * checks game_ first. Ending, killing and replacing differ in what they leave in the data folder.
 */
#include "rig/rig.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "app/app.h"
#include "engine/assets/decoder.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "engine/drawing/textures/image_file.h"
#include "foundation/math/rounding.h"
#include "gateway/testing/player_differences.h"
#include "net/client/vorn_network.h"
#include "records/config/news.h"
#include "screens/together/news/seen_stories.h"
#include "session/session.h"
#include "system/files/packaged_resources.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

constexpr int kFramesInSecond = 30;
// Rounded up, so that 30 frames make 1.00002 s and reach a full second; 33'333 would stop just
// short of it.
constexpr std::chrono::microseconds kFrameTime{33'334};
constexpr std::chrono::seconds kPatienceWithWorkers{5};  // then it is a stall

constexpr char kGatewayFolder[] = "gateway";
// A script that only notes what it is asked to open.
constexpr char kBrowser[] = "browser/open", kBrowserHistory[] = "browser/open.txt";

// In the script $0 is its own path, so each address is appended to "browser/open.txt", the file
// that kBrowserHistory names. It must be executable to be started as a program.
void InstallBrowser(Folder& folder) {
  folder.Write(kBrowser, "#!/bin/sh\nprintf '%s\\n' \"$1\" >> \"$0.txt\"\n");
  std::filesystem::permissions(folder.PathOf(kBrowser), std::filesystem::perms::owner_all);
}

}  // namespace

// The initialisers rely on the order in which the class declares its members: options_,
// temporary_, data_, then the gateway. The browser lies in temporary_ even when the caller gives a
// data folder.
Rig::Rig(RigOptions options)
    : options_(std::move(options)),
      data_(options_.data.empty() ? temporary_.PathOf("")
                                  : std::filesystem::absolute(options_.data)),
      gateway(
          {.data = data_.PathOf(kGatewayFolder),
           .resources = options_.resources.empty() ? PackagedResourcesPath() : options_.resources,
           .seed = options_.seed}) {
  InstallBrowser(temporary_);
  StartProgram();
}

// Ending runs frames, so it has to happen here, while the clock and the gateway still exist.
Rig::~Rig() {
  EndProgram();
}

// ---- The program ----

void Rig::StartProgram() {
  // emplace alone would destroy a running game without its regular end.
  EndProgram();
  Game& game = game_.emplace(GameOptions{.data = data_.PathOf(""),
                                         .offline = options_.offline,
                                         .console = options_.console,
                                         .link = options_.link,
                                         .now = [this] { return now_; }});
  gateway.Admit(game.process);
  for (ThreadPool* workers : Workers()) workers->patience = kPatienceWithWorkers;
  // Seeded again at each start, so a restarted program begins with the same chance as the first.
  SeedGlobalRandom(options_.seed);
  game.GetScene().chance.SetSeed(static_cast<int32_t>(options_.seed));
  game.urlOpener = UrlOpener(temporary_.PathOf(kBrowser));

  // An empty country marks a new device. On data that has one, the language chosen there stays and
  // options_.language is ignored.
  if (game.settings.country.Get().empty()) {
    game.settings.SetLanguage(options_.language);
    game.settings.country.Set("gb");
  }
  game.tunables.Features_AskEmailAccess = options_.asksForEmail;
  if (options_.consented) game.settings.gdprDialogCompleted.Set(true);
  if (options_.newsRead) {
    for (const auto& story : Config::NewsConfig().stories) MarkStorySeen(game.settings, story);
  }

  Service<Screen>().Resize(options_.width, options_.height);
  Service<Drawing>().drawsFrames = false;
  Service<Decoder>().worksAhead = false;
  if (options_.draws) Service<Drawing>().Start(Gpu::OpenOffScreen());
  Service<App>().hasTutorial = options_.tutorial;
  // Comes after the presets above, so that it can override them, and before the game starts.
  if (options_.setUp) options_.setUp(game);
  game.Start();
}

// Its objects save and send as they end, which no crash would let them do.
void Rig::KillProgram() {
  // Copies the player's files, lets the game's destructors write what they like, then deletes that
  // and puts the copies back. Meanwhile the gateway refuses connections, so that nothing sent at
  // the end arrives. Its own folder is not touched.
  if (!game_) return;
  if (gateway.IsRunning()) gateway->RefuseConnections(true);
  const TemporaryFolder before;
  constexpr auto kWhole = std::filesystem::copy_options::recursive;
  for (const auto& file : PlayersFiles()) {
    std::filesystem::copy(file, before.PathOf(file.filename().string()), kWhole);
  }
  game_.reset();
  // The copy below has no option to overwrite and would fail on files that still exist. Deleting
  // also removes those that the ending game has added.
  for (const auto& file : PlayersFiles()) std::filesystem::remove_all(file);
  std::filesystem::copy(before.PathOf(""), data_.PathOf(""), kWhole);
  if (gateway.IsRunning()) gateway->RefuseConnections(false);
}

// Gives only the top entries, files and folders alike. They are collected first, so that callers
// can delete them without disturbing the iteration.
std::vector<std::filesystem::path> Rig::PlayersFiles() const {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(data_.PathOf(""))) {
    if (entry.path().filename() != kGatewayFolder) files.push_back(entry.path());
  }
  return files;
}

void Rig::ReplaceDevice() {
  // Thrown before anything is ended or deleted, so a rig on the caller's own folder goes on
  // unharmed.
  if (!options_.data.empty()) throw std::logic_error("only a temporary data folder is wiped");
  EndProgram();
  for (const auto& file : PlayersFiles()) std::filesystem::remove_all(file);
  // With a temporary data folder the browser lies among the player's files and has just been
  // deleted with them.
  InstallBrowser(temporary_);
  StartProgram();
}

std::string Rig::OpenedAddresses() {
  // Waits in real time, without running frames, until the opener has finished; before that the
  // history could lack its last line. Program() throws if the game has ended.
  for (UrlOpener& opener = Program().urlOpener; opener.IsBusy(); opener.Update()) {
    std::this_thread::yield();
  }
  return temporary_.Read(kBrowserHistory).value_or("");
}

void Rig::EndProgram() {
  if (!game_) return;
  // The end gets RunFrame, not RunFrames, which would call EndProgram again as soon as the game
  // wants to quit.
  game_->End([this] { RunFrame(); });
  game_.reset();
}

// ---- Time ----

std::array<ThreadPool*, 3> Rig::Workers() {
  // Needs a game; callers check game_ first.
  Machine& machine = game_->machine;
  return {&machine.threadPool, &machine.downloads, &Service<Decoder>().Thread()};
}

// As long as a worker is late the clock goes no faster than a real one. Or the time that the game
// grants him would be over at once.
void Rig::RunFrame() {
  using std::chrono::floor;
  if (game_ && std::ranges::any_of(Workers(), &ThreadPool::IsLate)) {
    std::this_thread::sleep_for(kFrameTime);
  }
  // Advancing by the difference of two floored times keeps both clocks together. Flooring
  // kFrameTime by itself would lose the same rest in each frame if TimeSpan is coarser than
  // microseconds.
  const auto before = floor<TimeSpan>(now_);
  now_ += kFrameTime;
  deviceClock_.Advance(floor<TimeSpan>(now_) - before);
  if (game_) options_.runFrame(game_->GetScene());
}

void Rig::RunFrames(int frames) {
  for (int i = 0; i < frames; ++i) {
    RunFrame();
    // The frames that remain after this still move the clock.
    if (game_ && game_->WantsToQuit()) EndProgram();
  }
}

void Rig::RunSeconds(float seconds) {
  RunFrames(RoundToInt(seconds * kFramesInSecond));
}

bool Rig::RunUntil(const std::function<bool()>& holds, float maxSeconds) {
  // The condition is asked once more after the last frame: 30 s allow 900 frames and 901
  // questions. With no time at all it is asked once and no frame runs.
  for (int left = RoundToInt(maxSeconds * kFramesInSecond); !holds(); --left) {
    if (left <= 0) return false;
    RunFrames();
  }
  return true;
}

bool Rig::RunUntilHome() {
  return RunUntil([this] { return game_ && game_->IsAtHome(); });
}

void Rig::Skip(TimeSpan span) {
  if (IsRunning()) Flush();
  now_ += span;
  deviceClock_.Advance(span);
  RunFrames();
}

void Rig::Pause(TimeSpan span) {
  // The time passes between the two calls and no frame runs in it.
  Program().GetScene().SetPaused(true);
  now_ += std::max(span, TimeSpan::zero());  // only the time of day can be set back
  deviceClock_.Advance(span);
  Program().GetScene().SetPaused(false);
}

// ---- The screen ----

Image Rig::Picture() {
  // Running frames draws nothing, so the picture is made here on demand, and no time passes for
  // it.
  Drawing& drawing = Service<Drawing>();
  drawing.samples = 4;
  drawing.DrawFrame();
  return drawing.ReadScreen();
}

void Rig::SavePicture(const std::filesystem::path& png) {
  // Made absolute because a bare name such as "offline.png" has no parent folder to write to.
  const std::filesystem::path file = std::filesystem::absolute(png);
  Folder(file.parent_path()).Write(file.filename().string(), EncodePng(Picture()));
}

// ---- The player at both ends ----

bool Rig::Flush() {
  const auto hasSession = [this] { return game_ && Session::Find(); };
  RunFrames(1);  // some changes are sent a frame later, to go together
  RunUntil([&] {
    // Without a session nothing can be confirmed, so the wait ends at once and the last line gives
    // false. It also gives false when the time is up with changes still queued.
    if (!hasSession()) return true;
    Online().FlushASAP();
    return Online().Network().Queue().Count() == 0;
  });
  return hasSession() && Online().Network().Queue().Count() == 0;
}

std::string Rig::DifferencesFromGateway() {
  // Both sides are comparable only when nothing is under way, hence the flush first.
  if (!Flush() || !Session::HasProfile()) return "The client is not in step with the gateway\n";
  const std::optional<model::PlayerTO> stored = gateway->StoredPlayer(User().clide);
  if (!stored) return "The gateway has no such player\n";
  return PlayerDifferences(*stored, User().PopulateToTO());
}

}  // namespace vorn
