/*
 * Puts the dialog stack through its orders of opening, covering, closing and stashing, and checks
 * the events, the veil behind the dialogs and the player's context. Closing takes time: a dialog
 * counts as closed at once, but it fades before it is destroyed, and much of what is tested
 * happens in that gap. The fixture logs the stack's events in order. The queue tests add which
 * dialogs hold back news, and one long random test checks that everything agrees after any mixture
 * of these.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/widgets/panels/panel.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using Lines = std::vector<std::string>;

class DialogStack : public testing::Test, public UiScene {
 protected:
  DialogStack() {
    // The generic parameters let one lambda serve events with different arguments. The text is
    // captured by copy, for it must outlast this call.
    const auto note = [this](auto& event, std::string what) {
      subscriptions_.push_back(event.Subscribe([=, this](auto&...) { events.push_back(what); }));
    };
    note(ui.firstDialogOpened, "first");
    note(ui.dialogOpened, "opened");
    note(ui.dialogRevealed, "revealed");
    note(ui.dialogClosed, "closed");
    note(ui.lastDialogCloseStarted, "lastStarted");
    note(ui.lastDialogClosed, "last");
  }

  BaseDialog& Open() { return *RootUI::AddDialogPrefab<BaseDialog>(&plain); }
  // Takes the events and leaves the list empty, so a check sees what has happened since the one
  // before.
  Lines Events() { return std::exchange(events, {}); }
  bool VeilIsShown() const { return Object("background").IsActive(); }

  const ObjectTemplate& plain =
      WriteTemplate("<use template='ui/parts/dialog'><BaseDialog/></use>");
  Lines events;

 private:
  // Declared last and so destroyed first: no event can reach the log after it is gone.
  std::vector<Subscription> subscriptions_;
};

TEST_F(DialogStack, ACoveredDialogHidesAndComesBack) {
  const Handle<BaseDialog> lower = &Open();
  RunSeconds(3);
  const Handle<BaseDialog> upper = &Open();
  EXPECT_EQ(Events(), (Lines{"first", "opened", "opened"}));
  EXPECT_FALSE(lower->Object().IsActive());
  EXPECT_EQ(session->Context().GetContextTrackingString(), "DialogTypeContext_BaseDialog");

  RunSeconds(10);
  hand.Key("Escape");
  RunSeconds(2);
  // No lastStarted here, since a dialog is left to be revealed. That event belongs to the one that
  // empties the stack.
  EXPECT_EQ(Events(), (Lines{"closed", "revealed"}));
  EXPECT_FALSE(upper);
  EXPECT_EQ(lower->Object().Get<Panel>()->Alpha(), 1);

  // A tap on the veil beside the dialog doesn't close it.
  hand.Tap(Object("background"), {600, 300});
  EXPECT_FALSE(lower->IsClosed());
  Tap("close");
  EXPECT_EQ(Events(), (Lines{"closed", "lastStarted"}));
  EXPECT_EQ(tracked.back().name, "app.dialog.close");
  // Time counts from the latest reveal. Neither the three seconds before the upper dialog nor the
  // ten beneath it are included, just the two or so since it came back.
  EXPECT_NEAR(std::stod(tracked.back().parameters["ig_time_taken"]), 2.2, 0.3);

  RunSeconds(1);
  EXPECT_EQ(Events(), Lines{"last"});
  EXPECT_FALSE(VeilIsShown());
  EXPECT_EQ(session->Context().Current(), nullptr);
}

TEST_F(DialogStack, ANewDialogTakesOverFromTheLastOneAsItFades) {
  Open().Close();
  RunFrames();
  Events();
  Open();
  RunSeconds(1);
  // Opening during the fade first brings the old close to its end, so "last" is heard before the
  // next "first". The veil stays for the new dialog.
  EXPECT_EQ(Events(), (Lines{"last", "first", "opened"}));
  EXPECT_TRUE(VeilIsShown());
}

// A speech fades in with a veil of its own, and a scene behind a dialog ends with that.
TEST_F(DialogStack, WhileTheLastDialogClosesNobodySwitchesItsVeil) {
  Open().Close();
  RunFrames();
  ui.SetBackgroundLock(true, true);
  EXPECT_TRUE(VeilIsShown());
  Open();
  EXPECT_FALSE(VeilIsShown());
  ui.CloseCurrentDialog();
  RunFrames();
  // Giving up the lock while the dialog fades must not bring the veil back, neither now nor when
  // the fade is done.
  ui.SetBackgroundLock(false, true);
  EXPECT_FALSE(VeilIsShown());
  RunSeconds(1);
  EXPECT_FALSE(VeilIsShown());
}

TEST_F(DialogStack, WhatIsMissingOpensNothing) {
  EXPECT_EQ(RootUI::AddDialogPrefab<BaseDialog>(nullptr), nullptr);
  RunFrames();
  EXPECT_EQ(Events(), Lines());
  EXPECT_FALSE(VeilIsShown());
}

TEST_F(DialogStack, SubDialogsCloseWithTheirParent) {
  BaseDialog& parent = Open();
  const Handle<BaseDialog> child = parent.OpenSubDialog<BaseDialog>(&plain);
  parent.Close();
  RunSeconds(1);
  EXPECT_FALSE(child);
  EXPECT_FALSE(ui.HasDialog());
}

TEST_F(DialogStack, AStashedDialogComesBackEvenWhileAnotherFades) {
  BaseDialog& stashed = Open();
  // Takes the dialog off the stack without destroying it, so the reference remains good for the
  // restore below.
  ui.StashDialog(stashed);
  RunSeconds(1);
  EXPECT_FALSE(ui.HasDialog());

  Open().Close();
  RunFrames();
  ui.RestoreDialog(stashed);
  RunSeconds(1);
  EXPECT_TRUE(ui.HasDialog());
  EXPECT_EQ(ui.GetCurrentDialog(), &stashed);
}

TEST_F(DialogStack, ASceneLoadSparesWhatIsMarked) {
  const Handle<BaseDialog> marked = &Open();
  marked->Object().Add<QVUISceneLoadPersisted>();
  const Handle<BaseDialog> other = &Open();
  const Handle<SceneObject> hud = &Show("<widget/>");
  // The marked dialog was covered by the other. Once the load has taken the upper one and the HUD,
  // it is the current dialog again.
  client.GetScene().Load(WriteTemplate("<object/>"));
  RunSeconds(1);
  EXPECT_FALSE(other || hud);
  EXPECT_EQ(ui.GetCurrentDialog(), marked);
}

TEST_F(DialogStack, QueuedNewsWaitsForBlockingDialogs) {
  struct Menu : BaseDialog {
    bool IsBlocking() const override { return false; }
  };
  Lines ran;
  SessionCallbackQueues& queues = session->Queues();
  BaseDialog& blocking = Open();
  SceneObject& menu = Show("<widget/>");
  // Puts a dialog on the stack that was not stashed before, above the blocking one. Being covered
  // by the menu doesn't stop the lower dialog from holding back the news.
  ui.RestoreDialog(menu.Add<Menu>());
  queues.QueueNonBattle([&] { ran.push_back("news"); });
  queues.QueueNonBattle([&] { ran.push_back("reward"); }, {}, PlayerUi::Priority::Reward);
  queues.QueueCanvas([&] { ran.push_back("home"); });
  RunSeconds(1);
  EXPECT_EQ(ran, Lines());

  blocking.Close();
  RunSeconds(1);
  EXPECT_FALSE(queues.PopCanvasQueue());
  // The reward overtakes news that was queued earlier because of its priority. With the menu still
  // open the canvas queue yields nothing, so "home" hasn't run.
  EXPECT_EQ(ran, (Lines{"reward", "news"}));
}

TEST_F(DialogStack, WhatIsBoughtArrivesOverTheShop) {
  struct Shop : BaseDialog {
    bool IsBlocking() const override { return false; }
    bool IsShop() const override { return true; }
  };
  Lines ran;
  Open();  // which sent the player there
  SceneObject& shop = Show("<widget/>");
  ui.RestoreDialog(shop.Add<Shop>());
  BaseDialog& offer = Open();
  session->Queues().QueueNonBattle([&] { ran.push_back("reward"); });
  RunSeconds(1);
  EXPECT_EQ(ran, Lines());
  // The blocking dialog under the shop is still open, yet the reward comes through. A shop lets it
  // pass where the plain menu above did not, so just the offer on top had to go.
  offer.Close();
  RunSeconds(1);
  EXPECT_EQ(ran, Lines{"reward"});
}

// Whatever is done, in whichever order and from wherever: once it has settled, the veil and the HUD
// agree with the stack, and the stack with the dialogs that are left.
TEST_F(DialogStack, AlwaysComesBackRight) {
  // A fixed seed makes the run repeatable: a failing round, named by the trace, comes back the
  // same way.
  std::mt19937 chance(7);
  std::vector<Handle<BaseDialog>> dialogs;
  const ObjectTemplate& emptyScene = WriteTemplate("<object/>");
  int mischiefLeft = 0;

  std::function<void()> act = [&] {
    // Handlers call this again from within the stack's events, so the budget counts nested acts
    // too. It ends the recursion, and it keeps the handlers idle once a round's six acts are used
    // up.
    if (mischiefLeft-- <= 0) return;
    BaseDialog* any = dialogs.empty() ? nullptr : dialogs[chance() % dialogs.size()].Get();
    const unsigned choice = chance() % 20;
    if (choice < 8) {
      dialogs.push_back(&Open());
      // Some dialogs act once more from their own closed event, while the stack is in the middle
      // of the change.
      if (choice < 3) dialogs.back()->closed.Add(ui, act);
    } else if (choice < 12) {
      ui.CloseCurrentDialog();
    } else if (choice < 16) {
      if (any) any->Close();
    } else if (choice < 18) {
      if (any) any->Object().Destroy();
    } else if (choice < 19) {
      ui.CloseAllDialogs();
    } else {
      client.GetScene().Load(emptyScene);
    }
  };
  const auto sometimes = [&](auto&...) {
    if (chance() % 4 == 0) act();
  };
  const Subscription handlers[] = {
      ui.dialogClosed.Subscribe(sometimes), ui.dialogRevealed.Subscribe(sometimes),
      ui.dialogOpened.Subscribe(sometimes), ui.lastDialogCloseStarted.Subscribe(sometimes),
      ui.lastDialogClosed.Subscribe(sometimes)};
  // Marked to survive scene loads, as act loads an empty scene now and then and this reference has
  // to last for all rounds.
  const SceneObject& hud = Show("<object><HideOnDialog/><QVUISceneLoadPersisted/></object>");

  for (int round = 0; round < 400; ++round) {
    mischiefLeft = 6;
    while (mischiefLeft > 0) {
      act();
      RunFrames(chance() % 4);
    }
    // Long enough for the fades to end, and the budget is spent, so nothing new begins before the
    // checks.
    RunSeconds(0.6f);

    // Handles of destroyed dialogs have become null. What remains is the test's own count, against
    // which the stack is compared.
    std::erase(dialogs, nullptr);
    const bool open = !dialogs.empty();
    SCOPED_TRACE(round);
    ASSERT_EQ(ui.HasDialog(), open);
    ASSERT_EQ(VeilIsShown(), open);
    ASSERT_EQ(hud.IsActive(), !open);
    ASSERT_EQ(session->Context().Current() != nullptr, open);
    for (BaseDialog* dialog : dialogs) {
      ASSERT_FALSE(dialog->IsClosed());
      ASSERT_EQ(dialog->Object().IsActive(), dialog == ui.GetCurrentDialog());
    }
  }
}

TEST_F(DialogStack, AMessageRunsOneAnswerOnce) {
  Lines answers;
  const auto answer = [&](std::string text) {
    return BasicDialog::ButtonData{text, [&answers, text] { answers.push_back(text); }};
  };
  const Handle<BasicDialog> dialog = BasicDialog::Show({.body = "Really?",
                                                        .type = BasicDialog::DialogType::TwoButtons,
                                                        .buttons = {answer("Yes"), answer("No")}});
  RunSeconds(1);
  EXPECT_EQ(TextOf("headline"), "Are you sure?");
  EXPECT_FALSE(Object("third").IsActive());
  // The first answer closes the message. It still fades when the other button is tapped, and that
  // tap must not add a "Yes".
  Tap("second");
  Tap("first");
  RunSeconds(1);
  EXPECT_EQ(answers, Lines{"No"});
  EXPECT_FALSE(dialog);
}

// At its other end, for the router already stops a double click in one place.
TEST_F(DialogStack, AButtonOfAClosedDialogIsSilentWhileItFades) {
  const ObjectTemplate& withButton = WriteTemplate(
      "<use template='ui/parts/dialog'><BaseDialog/>"
      "<use id='go' template='ui/parts/button' width='300'/></use>");
  const Handle<BaseDialog> dialog = RootUI::AddDialogPrefab<BaseDialog>(&withButton);
  int clicks = 0;
  Object("go").Get<ButtonSymbol>()->AddOnClick(*dialog, [&] {
    ++clicks;
    dialog->Close();
  });
  RunSeconds(1);
  hand.Tap(Object("go"), {-100, 0});
  // Proves that the dialog is still there, so the second tap, 200 units away from the first, does
  // meet a fading button.
  ASSERT_TRUE(dialog);
  hand.Tap(Object("go"), {100, 0});
  EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace vorn
