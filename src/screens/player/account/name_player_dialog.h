// The player names himself, or takes another name. It suggests one, and makes up more on request.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class FadingNote;
class Label;
class TextInput;

class NamePlayerDialog : public BaseDialog {
 public:
  static NamePlayerDialog* Show();  // there is no way past it
  static NamePlayerDialog* ShowRename();
  // For a player who has no name and may choose one: it opens once he is free.
  static void QueueIfNameless();

  void CloseFromEscKey() override {}
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void AddTrackingParameters(AnalyticsParameters& parameters) const override;

  void RandomClicked();
  void ConfirmClicked();
  void TrackRanges(const std::string& event);

  Handle<TextInput> input_;
  Handle<Label> suggestion_;  // stands in the field while that is empty
  Handle<Label> limitNote_;
  Handle<FadingNote> errorText_;
  Handle<const ObjectTemplate> postNamingDialog_;

  std::string lastRandom_;
  int32_t numTimesRandomClicked_ = 0;
};

// How many of its UTF-16 units lie in each range of Unicode. White space doesn't count.
std::map<std::string_view, int32_t> CountCharacterRangeNames(std::string_view text);

}  // namespace vorn
