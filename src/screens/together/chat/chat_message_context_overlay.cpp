/*
 * Opens a small menu beside a chat cell and carries out the choice made in it. Show is the way in:
 * it adds the prefab under the root UI, gives it the clide and the line, and ties it to the cell.
 * The two click handlers work from those stored values and then close the menu, as the escape key
 * does too.
 */
#include "screens/together/chat/chat_message_context_overlay.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "screens/home/visit_hud.h"
#include "screens/together/alliance/report_dialog.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

void ChatMessageContextOverlay::Show(const ObjectTemplate* overlay, const Component& cell,
                                     std::string clide, std::shared_ptr<const ChatItem> line) {
  auto* menu = RootUI::AddPrefab<ChatMessageContextOverlay>(overlay);
  if (!menu) return;
  menu->clide_ = std::move(clide);
  menu->line_ = std::move(line);
  // The menu is anchored at the middle of the cell's right edge, in the cell's own coordinates: a
  // rect from 0 to 400 in x and -50 to 50 in y gives (400, 0, 0).
  const Rect rect = cell.Object().Get<Widget>()->LocalRect();
  menu->Track(cell.Object(), {rect.Max().x, rect.Center().y, 0});
}

void ChatMessageContextOverlay::OnFrame() {
  AwaitEscape(*this, [this] { Close(); });
}

void ChatMessageContextOverlay::VisitClicked() {
  StartVisitRoutine(clide_, {}, /*canHaveUpgradingState=*/true);
  Close();
}

void ChatMessageContextOverlay::ReportClicked() {
  ReportDialog::Show(ReportDialog::ReportType::Player, clide_, &line_->Source());
  Close();
}

void ChatMessageContextOverlay::Declare(Settings& settings) {
  BaseContextMenuOverlay::Declare(settings);
  settings.Action("VisitClicked", this, &ChatMessageContextOverlay::VisitClicked);
  settings.Action("ReportClicked", this, &ChatMessageContextOverlay::ReportClicked);
}

REGISTER_COMPONENT(ChatMessageContextOverlay);

}  // namespace vorn
