#include "screens/home/visit_question.h"

#include "foundation/text/lang.h"
#include "model/profile/player_name.h"
#include "screens/home/visit_hud.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

void AskPlayerVisit(const std::string& name, const std::string& clide) {
  if (clide.empty() || clide == User().clide) return;
  BasicDialog::Show(
      {.body =
           Lang::Tran("visit-confirm", {{"name", ShownName(name)}}, "Do you want to visit [name]?"),
       .title = Lang::Tran("visit-confirm-title", "Visit"),
       .headline = Lang::Tran("visit-confirm-headline", "Are you sure?"),
       .type = BasicDialog::DialogType::TwoButtons,
       .buttons = {{Lang::Tran("visit", "Visit"),
                    [clide] { StartVisitRoutine(clide, {}, /*canHaveUpgradingState=*/true); }},
                   {Lang::Tran("cancel", "Cancel")}}});
}

}  // namespace vorn
