// What an alliance says of itself, as a form, ui/together/alliance/form: for founding one, and for
// changing the user's own. A tap on a line edits it; nothing leaves the form by itself.
#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "model/alliance/alliance_effects.h"
#include "records/forward.h"

namespace vorn {

class EmblemSymbol;
class Label;
class MessageEntryDialog;
class QVTabbedUI;

class AllianceSettingsComponent : public Component {
 public:
  const AllianceCharter& Charter() const { return charter_; }
  bool CanCreateAlliance() const;  // its name is long enough
  Event<> dataUpdated;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override;

  void UpdateDisplay();
  void ChooseType(int32_t tabIndex);

  struct Question {
    std::string title, hint;
    uint32_t minLength, maxLength;
  };
  // Null if there is no template for the question.
  MessageEntryDialog* Edit(std::string AllianceCharter::*text, const Question& question);
  void HandleChangeNameClicked();
  void HandleChangeMottoClicked();
  void HandleChangeMotDClicked();
  void HandleChangeEmblemClicked();

  Handle<QVTabbedUI> openCloseTab_;
  Handle<Label> nameLabel_, mottoLbl_, motdLbl_;
  Handle<EmblemSymbol> emblemSymbol_;

  AllianceCharter charter_;
};

}  // namespace vorn
