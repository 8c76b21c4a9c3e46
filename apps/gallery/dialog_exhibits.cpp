// Messages, curtains, buttons, tooltips and highlights.
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/lang.h"
#include "gallery/gallery.h"
#include "ui/buttons/button_symbol.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/message_entry_dialog.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

const Exhibit kDialogs("dialogs", [](Gallery& gallery) {
  BasicDialog::Show("There is no room for this building. Move some others, and try again.");
  gallery.Shot("message");
  gallery.Clear();

  // The braces name only the fields that differ from a plain message; two buttons need the type as
  // well as their two texts.
  BasicDialog::Show({.body = "Your troops will come home with what they have taken so far.",
                     .title = "Retreat",
                     .type = BasicDialog::DialogType::TwoButtons,
                     .buttons = {{"Retreat"}, {"Fight on"}}});
  gallery.Shot("question");
  gallery.Clear();

  auto* entry = MessageEntryDialog::Show({.title = "Motto", .desc = "What do you stand for?"});
  gallery.Shot("entry");
  // The limits come after the first shot, so that "entry" shows the dialog untouched. "Ost" has 3
  // characters, one fewer than the 4 asked for and well below the limit of 20, so the second
  // picture is of the short case alone.
  entry->minLength = 4;
  entry->TellLimits();
  entry->Input().SetLimit(20);
  entry->Input().SetText("Ost");
  gallery.Shot("entry-too-short");
});

const Exhibit kCurtains("curtains", [](Gallery& gallery) {
  using enum TransitionType;
  for (const TransitionType type : {Default, Vorn, QuickLoad, Battle}) {
    // The lock lives until the end of the loop's body, so it is held through the shot and Clear,
    // and let go before the next type is shown.
    const Transition::Lock lock = Transition::Show(type);
    Transition::SetText(Lang::Tran("loading-session"));
    Transition::SetProgress(0.4f);
    gallery.Shot(std::string(Name(type)));
    gallery.Clear();
  }
});

const Exhibit kButtons("buttons", [](Gallery& gallery) {
  using enum ButtonSymbol::ButtonState;
  constexpr std::array kStates = {Normal, Over, Pressed, Disabled};
  size_t count = 0;
  for (auto* button : gallery.Show("samples/button_states").GetAllInChildren<ButtonSymbol>()) {
    // The states repeat in order, so the fifth button is Normal again: 4 % 4 = 0.
    button->SetState(kStates[count++ % kStates.size()]);
  }
  gallery.Shot("states");
  gallery.Clear();

  for (auto* anchor :
       gallery.Show("samples/tooltips").GetAllInChildren<CustomTextTooltipAnchor>()) {
    anchor->Set("Gold", "Buys buildings.");
    anchor->ShowTooltip();
  }
  // Set after the tooltips are up and without a Clear between, so that one picture holds both.
  HighlightsManager::Find()->SetUiActiveHighlightKey("turning, straight");
  gallery.Shot("tooltips-and-highlights");
});

}  // namespace
}  // namespace vorn
