#include <gtest/gtest.h>

#include <algorithm>

#include "devtools/console/console_plug_ins.h"
#include "devtools/console/kz_c_key_binding.h"
#include "devtools/console/log_entry_texts.h"
#include "engine/drawing/screen.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/logging/logger.h"
#include "foundation/text/markup.h"
#include "system/digest/md5.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Console : public testing::Test, public UiScene {
 protected:
  Console() {
    console = &KzConsole::Start(/*visible=*/true, /*isEditor=*/true);
    RunFrames(2);
    Logger::Clear();
    RunFrames();
  }

  // The messages of the rows in view, from the top down.
  std::string Rows() {
    RunFrames(2);
    std::string rows;
    for (const Label* label : ui.Object().GetAllInChildren<Label>()) {
      if (label->Object().name == "message") rows += label->Text() + "|";
    }
    return rows;
  }
  void Choose(ConsoleMenu menu, const std::vector<int32_t>& links) {
    if (console->CurrentMenu() != menu) console->Select(menu);
    for (const int32_t link : links) console->OnLinkClicked(link);
  }

  KzConsole* console = nullptr;
};

TEST_F(Console, ShowsWhatPassesItsFilter) {
  Logger::Debug("Plain");
  Logger::InfoCh("comms", "Polling");
  Logger::WarnCh("comms", "No REPLY");
  Logger::ErrorCh("asset", 7, "No model");
  EXPECT_EQ(Rows(), "Plain|Polling|No REPLY|No model|");

  const int32_t all = 0, unnamed = 1, comms = 2, asset = 3;
  Choose(ConsoleMenu::Channels, {comms});
  EXPECT_EQ(Rows(), "Polling|No REPLY|");
  Choose(ConsoleMenu::Channels, {unnamed, comms});
  EXPECT_EQ(Rows(), "Plain|");
  Choose(ConsoleMenu::Channels, {asset, all});
  Choose(ConsoleMenu::Levels, {3});
  EXPECT_EQ(Rows(), "No REPLY|No model|");
  console->SetSearchTerm("rePly");
  EXPECT_EQ(Rows(), "No REPLY|");
  Logger::Warn("Another reply");
  Logger::Warn("Something else");
  EXPECT_EQ(Rows(), "No REPLY|Another reply|");
  EXPECT_EQ(FindFlaws(ui.Object()), std::vector<std::string>());
}

TEST_F(Console, CountsRepeatsAndForgetsWithTheLog) {
  for (int i = 0; i < 2; ++i) {
    Logger::Info("Again");
    RunFrames();
  }
  EXPECT_EQ(TextOf("time"), "2x");
  console->Inspect({0});
  Logger::Clear();
  Logger::InfoCh("new", "After it");
  EXPECT_EQ(Rows(), "After it|");
  EXPECT_FALSE(console->Focus());
  EXPECT_EQ(console->Log().Channels().size(), 3u);
}

TEST_F(Console, FollowsTheNewestUntilItIsScrolledAndAlsoWhenTheRingIsFull) {
  const int32_t many = 1500;  // more than the ring holds
  for (int32_t i = 0; i < many; ++i) Logger::Info("Line", i);
  EXPECT_TRUE(Rows().ends_with("|Line 1499|")) << Rows();

  hand.MoveTo(Object("log"));
  hand.input.TurnWheel(30);
  RunFrames(30);
  const std::string before = Rows();
  EXPECT_EQ(before.find("Line 1499|"), std::string::npos);
  Logger::Info("One more");
  EXPECT_EQ(Rows(), before);
  Tap("scrollToBottom");
  EXPECT_TRUE(Rows().ends_with("|One more|")) << Rows();

  std::string wraps;
  for (int word = 0; word < 50; ++word) wraps += "word ";
  for (const int32_t count : {3, 9}) {
    Logger::Clear();
    for (int32_t i = 0; i < count; ++i) Logger::Info(wraps, i);
    for (const int width : {960, 1280}) {
      RunFrames(5);
      Service<Screen>().Resize(width, 720);
      RunFrames(5);
      EXPECT_FALSE(Object("scrollingOptions").IsActive()) << width;
    }
  }
}

TEST_F(Console, ARowGoesWithItsEntryAlsoWhereFewPassTheFilter) {
  Choose(ConsoleMenu::Levels, {3});
  Logger::Warn("A");
  EXPECT_EQ(Rows(), "A|");
  for (size_t i = 0; i < Logger::Ring().CircularLogLength(); ++i) Logger::Info("Noise", i);
  Logger::Warn("B");
  RunSeconds(1.5f);
  EXPECT_EQ(Rows(), "B|");
}

TEST_F(Console, ShowsThePartOfALongEntryAndCopiesAllOfIt) {
  std::string text;
  for (int line = 0; line < 100; ++line) text += "Zeile für Zeile\n";
  Logger::Error(9, text);
  const std::string shown = Rows();
  EXPECT_EQ(std::ranges::count(shown, '\n'), 11);
  hand.Tap(Object("message"));
  RunFrames(10);  // until the drawer has slid in
  ASSERT_TRUE(console->Focus());
  Tap("copy");
  EXPECT_EQ(Service<Input>().clipboard.read(), text + "\nStack trace disabled");

  LogEntry error;
  error.stackTrace = {
      {.file = "/src/shop.cpp", .line = 12, .method = "vorn::(anonymous namespace)::Open(int [5])"},
      {.method = "main"}};
  EXPECT_EQ(GetStackText(error),
            "shop:\tvorn::(anonymous namespace)::Open(int [5]) @ 12\n:\tmain\n");
  error.stackTrace.emplace_back();  // a function that nobody can name
  EXPECT_EQ(StripMarkup(GetStackMarkup(error, "9db0cf")),
            "shop: vorn::(anonymous namespace)::Open(int [5]) @ 12\nmain\n");
  EXPECT_NE(GetStackMarkup(error, "9db0cf").find("[-]Open[9db0cf]"), std::string::npos);

  EXPECT_EQ(StartOf("für", 2, 1), "f");
  EXPECT_EQ(StartOf("a\nb\nc", 9, 2), "a\nb");
  EXPECT_EQ(StartOf("", 9, 2), "");
}

TEST_F(Console, KeysShowAndHideItAndTheGameHearsNoEscape) {
  console->Select(ConsoleMenu::Search);
  RunFrames();
  Service<TouchRouter>().enabled = false;  // as on a journey
  hand.input.Type("a`b");
  RunFrames();
  EXPECT_EQ(console->SearchTerm(), "ab");
  hand.Key("`");
  EXPECT_FALSE(console->Visible());
  hand.Key("`");
  EXPECT_TRUE(console->Visible());

  struct Game : Component {
    void OnFrame() override { heard |= Service<Input>().KeyDown("Escape"); }
    bool heard = false;
  };
  const Game& game = SceneObject::Create("game").Add<Game>();
  hand.Key("Escape");
  EXPECT_FALSE(game.heard);
  EXPECT_FALSE(console->Visible());
}

TEST_F(Console, AnErrorComesAsAToastWhileItIsHidden) {
  console->SetVisible(false);
  Logger::Warn("Hm");
  Logger::Error(1, "Broken " + std::string(300, 'x'));
  RunFrames(2);
  EXPECT_TRUE(TextOf("toastText").ends_with("x..."));
  EXPECT_TRUE(Object("toast").IsActive());
  RunFrames(10 * 30);
  EXPECT_FALSE(Object("toast").IsActive());

  console->showConsoleOnError = true;
  Logger::Error(1, "Worse");
  RunFrames(2);
  EXPECT_TRUE(console->Visible());
}

TEST_F(Console, ThePasswordIsAskedForOnceOnADevice) {
  auto& gate = *console->Object().Get<KzPasswordEntry>();
  gate.SetPassword("sesam", "Who is there?");
  EXPECT_FALSE(console->Visible());  // it was open without one
  RunFrames();
  hand.input.Type("sesan");
  RunFrames();
  EXPECT_EQ(Object("passwordEntry").GetInChildren<TextInput>()->Text(), "sesan");
  const auto labels = Object("passwordEntry").GetAllInChildren<Label>();
  EXPECT_TRUE(std::ranges::any_of(labels, [](auto* label) { return label->Text() == "*****"; }));
  EXPECT_FALSE(console->Visible());
  hand.Key("Backspace");
  hand.input.Type("m");
  RunFrames();
  EXPECT_TRUE(console->Visible());
  gate.SetPassword("sesam");
  EXPECT_TRUE(gate.Accepted());
  gate.SetPassword("another");
  EXPECT_FALSE(gate.Accepted());
  const char salt[] = "*\0k\0z\0*\0*\0k\0z\0*\0";
  EXPECT_EQ(KzPasswordEntry::Hash(""), Md5Hex({salt, 16}));
}

TEST_F(Console, TheLogFitsIntoAMail) {
  KzCEmail& mail = *console->Object().Get<KzCEmail>();
  mail.to = "a b@example.org";
  mail.formatter = [](const LogEntry& entry) { return entry.message.ToString() + ";"; };
  Logger::Info("one");
  Logger::Info("two & three");
  EXPECT_EQ(mail.GetLink(),
            "mailto:a%20b%40example.org?subject=Console%20Log&body=one%3Btwo%20%26%20three%3B");
  mail.inverted = true;
  EXPECT_TRUE(mail.GetLink().ends_with("three%3Bone%3B"));
  for (int i = 0; i < 1000; ++i) Logger::Info(std::string(200, ' '), i);
  const std::string link = mail.GetLink();
  EXPECT_LT(link.size(), 128u * 1024);
  EXPECT_NE(link.find("999"), std::string::npos);
}

TEST_F(Console, OfCombinationsThatShareKeysTheLongestFires) {
  auto& keys = console->RegisterPlugin<KzCKeyBinding>();
  using enum KzCKeyBinding::BindType;
  std::string fired;
  const auto bind = [&](KzCKeyBinding::BindType type, const KzCKeyBinding::Keys& combo,
                        const std::string& name) {
    return keys.Bind(
        type, combo, [&fired, name] { fired += name + " "; }, name);
  };
  bind(Down, {"K"}, "wrong");
  bind(Down, {"K"}, "k");
  bind(Up, {"K"}, "up");
  bind(Down, {"Left Ctrl", "K"}, "ctrl-k");
  const int32_t hold = bind(Hold, {"Left Ctrl"}, "hold");
  EXPECT_EQ(bind(Down, {}, "nothing"), 0);

  hand.input.PressKey("Left Ctrl");
  hand.input.PressKey("K");
  RunFrames();
  EXPECT_EQ(std::exchange(fired, ""), "ctrl-k ");
  RunFrames(3);  // the first one notices the shorter combination
  EXPECT_EQ(std::exchange(fired, ""), "hold hold ");
  keys.Unbind(hold);
  hand.input.ReleaseKey("K");
  RunFrames();
  EXPECT_EQ(std::exchange(fired, ""), "up ");
  hand.input.ReleaseKey("Left Ctrl");
  hand.Key("K");
  EXPECT_EQ(fired, "k up ");

  keys.ToggleShowBindings();
  EXPECT_NE(console->Focus()->body.find("DOWN Left Ctrl+K = ctrl-k\n"), std::string::npos);
}

}  // namespace
}  // namespace vorn
