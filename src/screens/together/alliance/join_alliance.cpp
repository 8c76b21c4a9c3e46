/*
 * Carries the player from the wish to join an alliance to the request on the server.
 * AskToJoinAlliance looks for what stands against it and picks the question to put; JoinAlliance
 * then has a message written unless the alliance is open, and both ways end in the Apply routine.
 * Apply closes the dialogs, takes him out of his present alliance and sends the request. The
 * alliance he had when he was asked is handed along all the way, so that Apply can tell whether
 * his consent still fits.
 */
#include "screens/together/alliance/join_alliance.h"

#include <string>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/joining_commands.h"
#include "records/config/meta.h"
#include "screens/shared/toasts/alert_toast.h"
#include "screens/together/alliance/leave_alliance.h"
#include "screens/together/alliance/notices/membership_notices.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/message_entry_dialog.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

// `current` is the alliance that he has agreed to leave; null: he was in none when he was asked.
FrameRoutine Apply(Alliance* alliance, const Alliance* current, std::string message) {
  co_await NextFrame();  // the question that has led here is still closing
  // Another to which he had applied may have let him in since.
  const Alliance* present = User().GetAlliance();
  // With `current` null, whatever alliance he is in now counts as another. With `current` set,
  // that same one passes, and so does none at all, since then there is nothing left to leave. In
  // the other cases he is asked anew, with the present alliance in the question.
  if (present && present != current) {
    AskToJoinAlliance(*alliance);
    co_return;
  }
  // Has to come before LeaveAlliance, which may open dialogs of its own for a king and wait for
  // them.
  RootUI::Instance().CloseAllDialogs();
  co_await LeaveAlliance();
  // LeaveAlliance doesn't say how it went, so the membership itself is the test. A king who has
  // named nobody is still in, and no request goes out.
  if (User().InAlliance()) co_return;
  const VornServiceResult result =
      RequestJoinAllianceCommand::Request(Online(), *alliance, message);
  co_await result.Wait();
  const VornServiceResp* resp = result.Response();
  // By now he is in no alliance, and none of the three outcomes brings him back to his former one.
  if (!resp) {
    OfflineUtils::ShowOfflineDialog();
  } else if (!RequestJoinAllianceCommand::WasAccepted(*resp)) {
    constexpr float kToastSeconds = 10;
    AlertToast::AddToRootUI(RequestJoinAllianceCommand::GetRefusalText(*resp, alliance->Name()),
                            kToastSeconds);
  } else {
    TellOfRequest(*alliance);
  }
}

// Whoever must be let in may say why he should. If he thinks better of it, he is back at the
// alliance.
void WriteApplication(Alliance& alliance, const Alliance* current) {
  auto* dialog = MessageEntryDialog::Show(
      {.title = Lang::Tran("alliance-joinmsg-title", "Join"),
       .desc = Lang::Tran("alliance-joinmsg-desc", {{"alliance", alliance.Name()}},
                          "Give a message to [alliance]"),
       .callToAction = Lang::Tran("alliance-joinmsg-send", "Send"),
       .finished = [&alliance, current](MessageEntryDialog& entry) {
         // Closing the entry without sending ends the matter here: he hasn't left anything yet.
         if (!entry.Submitted()) return;
         Online().routines.Start(Apply(&alliance, current, entry.Input().Text()));
       }});
  if (!dialog) return;
  // He may send it without a word; the upper limit comes from the config.
  dialog->minLength = 0;
  dialog->Input().SetLimit(Data().Globals().maxRequestMembershipCommentLength);
}

// An open alliance gets an empty message, as nobody there has to be won over.
void JoinAlliance(Alliance& alliance, const Alliance* current) {
  if (alliance.info.type != AllianceType::Open) return WriteApplication(alliance, current);
  Online().routines.Start(Apply(&alliance, current, {}));
}

void Confirm(Alliance& alliance, const Alliance* current, std::string question) {
  BasicDialog::Show({.body = std::move(question),
                     .title = Lang::Tran("joinalliance-title", "New Kingdom!"),
                     .headline = Lang::Tran("joinalliance-title-headline", "Are you sure?"),
                     .type = BasicDialog::DialogType::TwoButtons,
                     .buttons = {{Lang::Tran("joinalliance-confirm-yes", "Yes"),
                                  [&alliance, current] { JoinAlliance(alliance, current); }},
                                 {Lang::Tran("joinalliance-confirm-no", "No")}}});
}

// He leaves first, and may then be refused: somebody else may have taken the last place.
std::string ExchangeQuestion(const Alliance& current, const Alliance& alliance) {
  const std::vector<Replacement> names{{"currentAlliance", current.Name()},
                                       {"alliance", alliance.Name()}};
  const std::string question =
      alliance.info.type == AllianceType::Open
          ? Lang::Tran("joinalliance-existing-confirm", names,
                       "Do you really want to leave [currentAlliance] to join [alliance]?")
          : Lang::Tran("joinalliance-existing-apply", names);
  // What is added depends on who stays behind: with a member count of 2 it is the text about the
  // costs of leaving, with 1 the one for the last member.
  return question + " " +
         (current.GetMemberCount() > 1 ? Lang::Tran("leavealliance-costs")
                                       : Lang::Tran("joinalliance-existing-last", names));
}

}  // namespace

// The cases are tried in order and the first that fits ends the search: his own alliance, another
// faction, a refusal that can be foreseen, an exchange, an application, and last an open alliance.
void AskToJoinAlliance(Alliance& alliance) {
  const Alliance* current = User().GetAlliance();
  // Compared by address, so a copy of his own alliance would pass for another one.
  if (current == &alliance) return;
  const config::FactionConfig* own = User().Faction().Faction();
  const config::FactionConfig* other = alliance.info.GetFactionConfig(Data());
  // The factions are compared by id, and just when both are known; if either is null, this check
  // doesn't hold him up.
  if (own && other && own->id != other->id) {
    BasicDialog::Show(Lang::Tran(
        "join-alliance-wrong-faction",
        {{"myFaction", Lang::Tran(own->name)}, {"otherFaction", Lang::Tran(other->name)}},
        "You can not join a [otherFaction] alliance. You must join a [myFaction] alliance."));
  } else if (std::string refusal =
                 current ? RequestJoinAllianceCommand::ForeseeRefusal(alliance) : std::string();
             !refusal.empty()) {
    BasicDialog::Show(std::move(refusal));  // or he would leave his own for nothing
  } else if (current) {
    Confirm(alliance, current, ExchangeQuestion(*current, alliance));
  } else if (alliance.info.type != AllianceType::Open) {
    // No question here: the message entry that follows is itself a step at which he can turn back.
    JoinAlliance(alliance, nullptr);
  } else {
    Confirm(alliance, nullptr,
            Lang::Tran("joinalliance-confirm", {{"alliance", alliance.Name()}},
                       "Do you really want to join [alliance]?"));
  }
}

}  // namespace vorn
