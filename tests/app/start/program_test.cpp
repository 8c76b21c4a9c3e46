// The real thing: the program with its own gateway, in a window and without one.
#include <fcntl.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <algorithm>
#include <fstream>
#include <optional>
#include <thread>

#include "engine/drawing/textures/image_file.h"
#include "engine/support/virtual_display.h"
#include "gateway/testing/in_process_gateway.h"
#include "source_tree.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

constexpr int kWindowWidth = 800, kWindowHeight = 450;

// Polls in real time, since the program under test is another process with a clock of its own. The
// condition is tried before the time is checked, so one that already holds succeeds at once; one
// that doesn't gives up after about 60 seconds.
bool Eventually(const std::function<bool()>& holds) {
  for (const auto end = std::chrono::steady_clock::now() + 60s; !holds();) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(50ms);
  }
  return true;
}

// Started as from a terminal, in a process group of its own.
class RunningProgram {
 public:
  // Even with the data folder of another program, the output goes to this object's own folder, so
  // that Said() keeps the two apart.
  explicit RunningProgram(const std::string& arguments, const std::string& environment = {},
                          const RunningProgram* sharesDataOf = nullptr) {
    // The script plays the build "dev"; any other tests its own program.
    const std::filesystem::path build = PackagedResourcesPath().parent_path();
    const auto program =
        build == SourceTree() / "build/dev" ? SourceTree() / "run" : build / "bin/ostvale";
    const Folder& played = sharesDataOf ? sharesDataOf->data : data;
    // The exec replaces the shell by env, and env replaces itself by what it starts, so the forked
    // process id stays that of the program or script.
    const std::string command =
        fmt::format("exec env {} '{}' --data '{}' --size {}x{} {} >'{}' 2>&1", environment,
                    program.string(), played.PathOf("").string(), kWindowWidth, kWindowHeight,
                    arguments, data.PathOf("said").string());
    // The command is put together before the fork, because the child of a process with threads may
    // make hardly more than system calls until it execs.
    process_ = ::fork();
    if (process_ > 0) return;
    ::setpgid(0, 0);
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    ::execlp("sh", "sh", "-c", command.c_str(), nullptr);
    ::_exit(127);
  }
  // Once the status has been collected the system may give the process id to another process, so
  // it must not be signalled any more.
  ~RunningProgram() {
    if (!status_) ::kill(process_, SIGKILL), ::waitpid(process_, nullptr, 0);
  }

  std::string Said() const { return data.Read("said").value_or(""); }
  bool Says(std::string_view part) const {
    return Eventually([&] { return Said().find(part) != std::string::npos; });
  }
  // The negative id reaches the whole process group, as Ctrl-C in a terminal does.
  void Signal(int signal) const { ::kill(-process_, signal); }

  // Waits for the end and gives the exit code, -1 for an end by a signal, or nothing if the
  // program still runs after the time limit. A process can be collected just once, so the status
  // is kept and a later call returns the same.
  std::optional<int> ExitStatus() {
    Eventually([this] {
      int status = 0;
      if (::waitpid(process_, &status, WNOHANG) > 0)
        status_ = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
      return status_.has_value();
    });
    return status_;
  }

  // Those that name its data folder: the game and its gateway.
  int Processes() const {
    int count = 0;
    for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
      std::string command;
      // The arguments are separated by zero bytes, which getline reads past, so the whole command
      // line is searched. Entries of /proc that are no processes, or have ended meanwhile, give an
      // empty text and don't count.
      std::getline(std::ifstream(entry.path() / "cmdline"), command);
      count += command.find(data.PathOf("").string()) != std::string::npos;
    }
    return count;
  }

  // Outlasts the destructor's body, so the program is dead before its folder goes.
  TemporaryFolder data;

 private:
  pid_t process_ = 0;
  std::optional<int> status_;
};

// The lowest gold on the screen's middle line [pixels from the top], below that of the title.
std::optional<int> FindMainButton(const Image& screen) {
  // Rows count from the bottom, while the result counts from the top. Gold first met in row 100 of
  // 450 gives 342: 350 from the top, and 8 pixels further up to be inside the button and not on
  // its edge.
  for (int y = 0; y < screen.height / 2; ++y) {
    const Color pixel = screen.At(screen.width / 2 + 40, y);
    if (pixel.r > 0.98f && pixel.g > 0.7f && pixel.b < 0.4f) return screen.height - y - 8;
  }
  return std::nullopt;
}

// A picture counts as the island if it has more than 20 colours and is bright in over half of its
// pixels, which at 800 by 450 means more than 180000.
bool ShowsAnIsland(const Image& screen) {
  std::set<std::array<uint8_t, 3>> colours;
  int bright = 0;
  for (size_t i = 0; i < screen.bytes.size(); i += screen.BytesPerPixel()) {
    colours.insert({screen.bytes[i], screen.bytes[i + 1], screen.bytes[i + 2]});
    bright += screen.bytes[i + 1] > 80;  // the curtain and the dialogs are dark
  }
  return colours.size() > 20 && bright > screen.width * screen.height / 2;
}

TEST(Program, IsClickedThroughTheConsentToTheHomeBaseAndClosedByItsWindow) {
  const VirtualDisplay display(kWindowWidth, kWindowHeight);
  RunningProgram game("--port 0 --verbose");
  ASSERT_TRUE(game.Says("Show GDPRDialog") && game.Says("Faded OUT")) << game.Said();
  EXPECT_EQ(game.Processes(), 2);
  // Uses the data folder of the first program, which is still running, and has to refuse with an
  // error.
  RunningProgram second("--port 0", {}, &game);
  EXPECT_EQ(second.ExitStatus(), 1);
  EXPECT_TRUE(second.Says("runs already"));
  std::optional<int> button;
  // The dialog may be logged before it is drawn, so the screen is taken again until the button is
  // found.
  ASSERT_TRUE(
      Eventually([&] { return (button = FindMainButton(display.Screenshot())).has_value(); }));
  display.Do("Ostvale", fmt::format("windowfocus mousemove {} {} sleep 0.5 click 1",
                                    kWindowWidth / 2, *button));
  EXPECT_TRUE(Eventually([&] { return ShowsAnIsland(display.Screenshot()); })) << game.Said();

  display.AskToClose("Ostvale");
  EXPECT_EQ(game.ExitStatus(), 0) << game.Said();
  EXPECT_EQ(game.Processes(), 0);
}

// SIGINT and SIGHUP are handled and end in a normal exit. SIGKILL can't be handled by any process
// and shows as -1, yet the gateway has to go then too. It may end a moment after the program,
// hence the wait.
TEST(Program, TakesItsGatewayAlongHoweverItEnds) {
  const VirtualDisplay display(kWindowWidth, kWindowHeight);
  for (const auto& [signal, status] : {std::pair{SIGINT, 0}, {SIGHUP, 0}, {SIGKILL, -1}}) {
    RunningProgram game("--port 0 --verbose");
    ASSERT_TRUE(game.Says("Show GDPRDialog"));
    game.Signal(signal);
    EXPECT_EQ(game.ExitStatus(), status);
    EXPECT_TRUE(Eventually([&] { return game.Processes() == 0; }));
  }
}

// Options of env that remove both variables, so that the program finds neither an X nor a Wayland
// display even where the tests run on a desktop.
constexpr char kWithoutDisplay[] = "-u DISPLAY -u WAYLAND_DISPLAY";

// The program ends by itself after the picture. Its exit is awaited first, so the picture and the
// preferences are complete when they are read.
TEST(Program, WithoutADisplayItWritesAPictureOfTheHomeBaseAndRecordsNoConsent) {
  RunningProgram game("--port 0", kWithoutDisplay);
  ASSERT_EQ(game.ExitStatus(), 0) << game.Said();
  EXPECT_TRUE(game.Says("no display") && game.Says(game.data.PathOf("home.png").string()));
  EXPECT_TRUE(ShowsAnIsland(DecodeImage(game.data.ReadRequired("home.png"))));
  EXPECT_EQ(game.data.ReadRequired("Preferences.json").find("GDPR"), std::string::npos);
  EXPECT_EQ(game.Processes(), 0);
}

TEST(Program, SaysInOneLineWhyItCannotStart) {
  // Has to live through the loop, since it occupies the port that the first case asks for.
  InProcessGateway other;
  const struct {
    std::string arguments, environment, reason;
    int status;
  } cases[] = {
      {fmt::format("--port {}", other->Port()), "", "in use", 1},
      {"--port 0", "__EGL_VENDOR_LIBRARY_FILENAMES=/none", "OpenGL", 1},
      {"--server nowhere", "", "HOST:PORT", 2},
  };
  for (const auto& [arguments, environment, reason, status] : cases) {
    // The options stand before the variable because env takes options first. The brackets make a
    // std::string of the right side; two bare character arrays couldn't be added.
    RunningProgram game(arguments, kWithoutDisplay + (" " + environment));
    EXPECT_EQ(game.ExitStatus(), status) << arguments;
    const std::string said = game.Said();
    EXPECT_NE(said.find(reason), std::string::npos) << said;
    // Exactly one line break: the reason is there, and no further output goes with it.
    EXPECT_EQ(std::ranges::count(said, '\n'), 1) << said;
  }
}

}  // namespace
}  // namespace vorn
