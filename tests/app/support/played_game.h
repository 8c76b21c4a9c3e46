// The rig with a hand on it and an eye for its dialogs. A problem in the log that the test hasn't
// taken fails it.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "rig/rig.h"

namespace vorn {

class PlayedGame : public Rig {
 public:
  explicit PlayedGame(RigOptions options = {.draws = false}) : Rig(std::move(options)) {}
  ~PlayedGame();

  // Runs until a dialog stands still in front of the curtain, and checks its layout. Gives its
  // text; empty if none comes.
  std::string AwaitDialog();
  void Tap(std::string_view button);  // of that dialog, by its text
  void PressKey(const std::string& key);

  // The paths asked of the content server since the last call, that hold `part`.
  size_t TakeDownloads(std::string_view part);
};

}  // namespace vorn
