// The ways to the dialogs of the contests. Which there are, each contest's config says.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class ContestStageBase;
struct ContestAnnouncement;

// One that tells of a stage, which may no longer be the current one.
class ContestStageDialog : public BaseDialog {
 public:
  virtual void Setup(ContestStageBase& stage) = 0;
};

// Null if the asset is none, or no dialog.
QVBaseDialog* ShowContestDialog(const config::MavelAsset* dialog, ContestStageBase& stage);

// The contest's own dialog, as it suits the stage and the user's part in it. Null if it has none.
QVBaseDialog* ShowMainDialog(ContestStageBase& stage);
// Who has how many points, where that is a dialog of its own.
void ShowStandings(ContestStageBase& stage);
// Whether there is anything to show: it runs, or the user may enter one.
bool IsContestOffered(const ContestStageBase& stage);

// The button by which he enters. While he doesn't meet the conditions it looks so, but answers: the
// click helps him to.
void ShowWhetherMayEnter(const ContestStageBase& stage, ButtonSymbol& button);
// Has the user meet the conditions, and enters him. He is told why when the server refuses.
void EnterContest(ContestStageBase& stage);

// By the dialog that the news names, or else by the contest's own.
void ShowAnnouncement(const ContestAnnouncement& news);

}  // namespace vorn
