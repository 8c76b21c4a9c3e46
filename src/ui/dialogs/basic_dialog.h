// The game's message box: a text and a row of buttons.
//
//   BasicDialog::Show(Lang::Tran("quit-question"), {{Lang::Tran("Yes"), quit},
//   {Lang::Tran("No")}});
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;

class BasicDialog : public BaseDialog {
 public:
  // The ids of the config's dialog templates.
  struct DialogType {
    static constexpr char Default[] = "default";
    static constexpr char Even[] = "even";  // none of its answers stands out
    static constexpr char TwoButtons[] = "title-headline-1";
    static constexpr char OneButton[] = "title-headline-2";
    static constexpr char FactionChange[] = "faction-change";
    static constexpr char RecordBattle[] = "record-battle";
    static constexpr char Purchase[] = "purchase";
  };

  struct ButtonData {
    std::string text;
    std::function<void()> onClick;  // may be empty; it outlives its caller, so capture handles
  };
  using Buttons = std::vector<ButtonData>;  // the main one first; none gives "Continue"

  struct DialogData {
    std::string body;
    std::string title;
    std::string headline;  // left out: "ARE YOU SURE?", where the template has one
    std::string type;      // an unknown one gives the default
    Buttons buttons;
  };

  // Null if there is no template for it.
  static BasicDialog* Show(std::string message, Buttons buttons = {});
  static BasicDialog* Show(DialogData data);
  // What can't be done, and why. There is one button, which leads on.
  static BasicDialog* Explain(std::string title, std::string headline, std::string body);

  // Before its first frame. Those for which the template has no place are not shown.
  void AddButton(std::string text, std::function<void()> onClick);
  // Its text goes with the time, and closes it when there is nothing more to tell.
  void FollowBody(std::function<std::optional<std::string>()> body) { followed_ = std::move(body); }
  // The player can't get past it: its buttons answer again and again, and no key closes it.
  void KeepOpen() { keptOpen_ = true; }
  void CloseFromEscKey() override;

  void Declare(Settings& settings) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;
  void Fill(DialogData data);

  Handle<SceneObject> head_;  // hidden without a title
  Handle<Label> body_, headline_;
  std::vector<Handle<ButtonSymbol>> buttons_;
  bool closeOnClick_ = true;

 private:
  void SetBody(std::string body);  // an empty one takes no room
  void Answer(ButtonSymbol& button, const std::function<void()>& action);

  Buttons buttonDatas_;
  std::function<std::optional<std::string>()> followed_;
  bool keptOpen_ = false;
};

}  // namespace vorn
