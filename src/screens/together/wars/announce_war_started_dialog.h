// A war has begun, ui/together/wars/announced. It leads to the war's own dialog, and stays for a
// moment, so that nobody taps it away unseen. The end of the war closes it too.
#pragma once

#include "screens/together/contests/contest_dialogs.h"

namespace vorn {

class AllianceRaidScoreSummary;
class Countdown;

class AnnounceWarStartedDialog : public ContestStageDialog {
 public:
  // Tells of the war as it stands now: the news may be older.
  void Setup(ContestStageBase& news) override;

  void CloseClicked() override;
  void CloseFromEscKey() override { CloseClicked(); }
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void GoToMainWarDialog();

  Handle<AllianceRaidScoreSummary> scoreSummary_;
  Handle<Countdown> countdown_;
  std::vector<Handle<SceneObject>> waysOut_;  // shown once they may be taken

  float secondsShown_ = 0;
  bool closeAllowed_ = false;
};

}  // namespace vorn
