// What happens around the player: how the game starts and ends, how time passes, and what comes to
// him without his doing.

#include <fmt/format.h>

#include "config/game_data.h"
#include "content/device/vorn_device.h"
#include "driver/changed_config.h"
#include "driver/driver.h"
#include "driver/read_rewards.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "foundation/math/rounding.h"
#include "foundation/text/letter_case.h"
#include "model/notifications/notifications_manager.h"
#include "model/progress/user_quests.h"
#include "net/commands/rewards/reward_commands.h"
#include "records/record.h"
#include "screens/home/visit_hud.h"
#include "screens/shared/slides/tutorial_slide_dialog.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// Goes through a duration of doubles, so that fractions of a second last until the cast, which
// cuts off what is finer than a tick of TimeSpan.
TimeSpan SecondsAsSpan(double seconds) {
  return std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(seconds));
}

}  // namespace

// Sets what the game will start with, so it is refused once there is a rig. A word that no branch
// knows stays in the step, where ExpectEnd will find it.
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
    // The story is optional: news alone only marks the news as unread.
    if (!step.AtEnd()) PopUpStoryInNews(ChangedResources(), step.Word());
  } else if (step.Take("link")) {
    options_.link = step.Word();
  } else if (step.Take("holes")) {
    CutHolesIntoConfig(ChangedResources(), static_cast<uint32_t>(step.Number()));
  } else if (step.Take("castle")) {
    if (!RaiseCastleInConfig(ChangedResources(), RoundToInt(step.Number()))) {
      throw StepFailure("there is no such castle");
    }
  } else if (step.Take("seats")) {
    LimitSeatsInConfig(ChangedResources(), static_cast<uint32_t>(step.Number()));
  } else if (step.Take("size")) {
    options_.width = RoundToInt(step.Number());
    options_.height = RoundToInt(step.Number());
  } else if (step.Take("seed")) {
    // Number() reads a float, which holds every whole number exactly only up to 16,777,216; a seed
    // should stay within that.
    options_.seed = static_cast<uint32_t>(step.Number());
  } else if (step.Take("language")) {
    options_.language = step.Word();
  }
}

Folder& Driver::ChangedResources() {
  // The folder is made at the first change and used again by the later ones, so that holes, castle
  // and seats add up in one copy. A script that changes nothing never creates it, and
  // options_.resources isn't touched here.
  if (!changedResources_) {
    LinkPackagedResources(changedResources_.emplace());
    options_.resources = changedResources_->PathOf("");
  }
  return *changedResources_;
}

void Driver::Device(Step& step) {
  ExpectPlayer();
  DeviceHardware hardware = DeviceHardware::OfThisMachine();
  // Only the model is replaced; everything else stays as on this machine. The profile is then
  // chosen anew.
  hardware.model = step.Word();
  Service<VornDevice>().GetAndApplyProfile(Data(), hardware);
}

void Driver::Skip(Step& step) {
  Rig& rig = Running();
  // Counted in hours: skip 0.5 passes 1800 seconds. Pause counts in minutes instead.
  if (!step.Take("tutorial")) return rig.Skip(SecondsAsSpan(step.Number() * 3600.0));
  ExpectPlayer();
  Session::Instance().SkipTutorial();
}

void Driver::Give(Step& step) {
  ExpectPlayer();
  if (!RunningGateway()->Give(User().clide, ReadRewards(step))) {
    throw StepFailure("the gateway doesn't know the player");
  }
}

void Driver::Claim(Step& step) {
  ExpectPlayer();
  const config::QuestTemplate* quest = Data().GetQuestById(step.Word());
  if (!quest) throw StepFailure("there is no such quest");
  // Checked before anything is queued, so that a script that claims a quest twice fails here, with
  // a clear reason.
  if (User().Quests().IsQuestCompleted(quest->id)) throw StepFailure("he has taken it before");
  CompleteQuestCommand::CreateAndEnqueue(Online(), *quest);
}

void Driver::Pause(Step& step) {
  Running().Pause(SecondsAsSpan(step.Number() * 60.0));
}

void Driver::Resize(Step& step) {
  Running();
  const int32_t width = RoundToInt(step.Number()), height = RoundToInt(step.Number());
  Service<Screen>().Resize(width, height);
  Running().RunFrames(2);  // the second sees where the first has put the cameras
}

void Driver::Restart(Step& step) {
  if (!rig_) throw StepFailure("the game hasn't started yet");
  if (step.Take("killed")) {
    // Must come before the kill: the ledger has to note what the gateway has heard of while the
    // session is still there to be asked.
    if (ledger_) ledger_->ExpectKill();
    rig_->KillProgram();
  }
  rig_->EndProgram();
  // The time passes between the end and the new start, so the program finds it gone when it comes
  // up: restart 8 skips 28,800 seconds. The number comes after killed, if both are given.
  if (const auto hours = step.TakeNumber()) rig_->Skip(SecondsAsSpan(*hours * 3600.0));
  // Taken just before the start, so that the lines of the new run can be told from the older ones.
  linesBeforeStart_ = rig_->log.Lines().size();
  rig_->StartProgram();
}

void Driver::News(Step& step) {
  ExpectPlayer();
  commands::NotificationTO news;
  news.timestamp = Online().NowMs();
  // The id is made from the time in milliseconds, so two pieces of news within the same one would
  // share it.
  news.id = fmt::format("script-{}", news.timestamp);
  if (step.Take("attack")) {
    news.type = commands::NotificationType::BattleResult;
    model::BattleResultTO& battle = news.battleResult.Ensure();
    // The one word serves as the id of the battle and as the attacker's name, so two attacks under
    // the same name have the same battle id.
    battle.battleId = battle.attackerName = step.Word();
    battle.reconciled = true;
    battle.timestamp = static_cast<uint64_t>(news.timestamp);
  } else if (step.Take("alert")) {
    news.type = commands::NotificationType::SystemMessage;
    const std::string text = step.Word();
    // The latest date there is as expiry keeps the message valid however far the script has
    // skipped ahead.
    news.systemMessage =
        commands::SystemMessageTO{.langKey = text,
                                  .fallbackText = text,
                                  .expiry = DateTimeToUnixMs(kMaxDateTime),
                                  .scope = commands::SystemMessageTO::Scope::Toast};
  }
  // Linked before it is handed over: Add takes it by move, and after that news mustn't be read.
  veskel::Link(news, Data().Root());
  Online().Context().Notifications().Add(std::move(news), NotificationPeriod::Live);
  Running().RunFrames();  // the next one has another id
}

void Driver::Open(Step& step) {
  ExpectPlayer();
  // The keyword is tried first; any other word is the name of a template to load.
  if (step.Take("slide")) return TutorialSlideDialog::ShowDialog(step.Word());
  const auto* dialog = Service<ResourceLoader>().Load<ObjectTemplate>(step.Word());
  if (!dialog) throw StepFailure("there is no such dialog");
  RootUI::Instance().AddDialog(*dialog);
}

void Driver::Visit(Step& step) {
  ExpectPlayer();
  StartVisitRoutine(step.Word());
}

// The branches work together through lostClide_: lose and refuse note whose account is gone, and
// type-code and conflict use it. A script therefore needs one of the first two before either of
// the others.
void Driver::Account(Step& step) {
  Rig& rig = Running();
  if (step.Take("lose")) {
    // Noted before the device is replaced, since the identity is read from the settings of the
    // program that is still running.
    lostClide_ = rig.Program().process.authSettings.Clide();
    rig.ReplaceDevice();
  } else if (step.Take("refuse")) {
    AuthSettings& identity = rig.Program().process.authSettings;
    lostClide_ = identity.Clide();
    // The clide stays as it was and only this value stops fitting. Save writes it to the stored
    // settings, too.
    identity.SetPelno("of an account that isn't kept");
    identity.Save();
  } else if (step.Take("type-code")) {
    const std::optional<std::string> code = RunningGateway()->IssueRecoveryCode(lostClide_);
    if (!code) throw StepFailure("no account has been lost");
    Service<Input>().Type(ToLower(*code));
    rig.RunFrames(2);
  } else if (step.Take("conflict")) {
    using enum userservice::LoginBy;
    // Session::Find() is asked first in each round, so that Online() isn't called while there is
    // no session.
    WaitUntil([] { return Session::Find() && Online().commsLoginFinished; }, "there was no login");
    // Sets the present player against the lost one, each under another way of logging in.
    Online().profileConflicts = {{.type = PELNO, .clide = User().clide},
                                 {.type = GOOGLE_PLAY, .clide = lostClide_}};
  }
}

void Driver::Compare(Step&) {
  ExpectPlayer();
  // Asked beforehand, so that a script without a second player fails for that reason and not over
  // a difference.
  if (!CanComparePlayers()) throw StepFailure("there is no other player to compare with");
  ExpectSamePlayer();
}

void Driver::Opened(Step& step) {
  const std::string part = step.Word();
  // Any piece of an address will do. The step waits for it, so it may come before the address has
  // been opened.
  WaitUntil([&] { return rig_->OpenedAddresses().find(part) != std::string::npos; },
            "no address held it");
}

}  // namespace vorn
