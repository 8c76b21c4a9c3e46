/*
 * Keeps the chat's pages side by side under one holder and moves that holder so that the top page
 * fills the panel. A push or pop changes the stack and then slides or jumps there; a finished
 * slide and a jump both end in ShowOnlyTopPage. Pages reach back through their stack pointer:
 * CanInteract holds their input while the tween runs. Apart from the stack, items added to the
 * chat feed a single speech bubble while the bar is hidden.
 */
#include "screens/together/chat/side_bar_content.h"

#include <utility>

#include "config/settings/device_settings.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "engine/widgets/widget.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/chat/chats_manager.h"
#include "screens/together/chat/side_speech_bubble.h"
#include "session/session.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {

// A page without a stack has nobody to ask and counts as interactable.
bool SideBarPage::Interactable() const {
  return !pageStack_ || pageStack_->CanInteract();
}

void SideBarContent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("lobbyPrefab", lobbyPrefab_);
  settings.Require("channelPage", channelPage_);
  settings.Require("contentPanel", contentPanel_);
  settings.Require("pagesHolder", pagesHolder_);
  settings.Require("unreadRooster", unreadRooster_);
  settings.Require("speechBubblePrefab", speechBubblePrefab_);
  settings.Require("speechBubbleSpawnPoint", speechBubbleSpawnPoint_);
}

void SideBarContent::OnCreated() {
  if (!Session::Find()) return;
  unreadRooster_->SetRoosterFormula(
      [] { return Session::Find() ? Online().Context().Chat().TotalNonGlobalUnreadCount() : 0; });
  Listen(Online().Context().Chat().added,
         [this](ChatChannel& channel, ChatItem& item) { HandleAdded(channel, item); });
}

// ---- The bar has come or gone ----

void SideBarContent::Show() {
  // The exchange sets the flag and tells its old value, so a second Show in a row changes nothing.
  if (std::exchange(shown_, true)) return;
  if (speechBubble_) speechBubble_->Kill();
  EnsureLobby();
  // A slide under way is dropped and the scroll jumps, so the bar opens on a whole page.
  tween_.Kill();
  ShowOnlyTopPage();
}

void SideBarContent::Hide() {
  if (!std::exchange(shown_, false)) return;
  tween_.Kill();
  // The flag is already false here, so this switches off every page, the top one too, and destroys
  // one that was still leaving.
  ShowOnlyTopPage();
}

// ---- Pages ----

void SideBarContent::EnsureLobby() {
  if (pages_.empty()) PushPage(*lobbyPrefab_, /*animate=*/false);
}

SideBarPage* SideBarContent::PushPage(const ObjectTemplate& page, bool animate) {
  auto* pushed = UIUtils::AddChild(*pagesHolder_, page).Get<SideBarPage>();
  if (!pushed) throw std::logic_error("A page of the chat has no SideBarPage.");
  pushed->SetPageStack(*this);
  // Placed before it joins the list, so the size is its own index: with a panel 400 wide and two
  // pages there, the third goes to x = 800.
  pushed->Object().SetLocalPosition({contentPanel_->Size().x * pages_.size(), 0, 0});
  pages_.push_back(pushed);
  // During a slide the page below stays active, as it is still partly in view; the end of the
  // slide switches it off.
  animate ? SlideToTop() : ShowOnlyTopPage();
  return pushed;
}

void SideBarContent::PopPage() {
  if (pages_.size() < 2) return Logger::WarnCh(LogChannels::UI, "Nothing left to pop.");
  // There is room for one leaving page. A second pop during the slide destroys the first at once.
  if (leavingPage_) leavingPage_->Object().Destroy();
  leavingPage_ = pages_.back();
  pages_.pop_back();
  if (!shown_) return ShowOnlyTopPage();
  // ShowOnlyTopPage had switched this page off while it was covered, so it must be on before it
  // slides into view.
  pages_.back()->Object().SetActive(true);
  SlideToTop();
}

// The page of another channel goes by itself.
void SideBarContent::GoTo(ChatChannel& channel) {
  EnsureLobby();
  ChatsManager& chats = Online().Context().Chat();
  // The active channel alone proves nothing: while the lobby is the sole page, the channel's page
  // still has to be pushed.
  if (pages_.size() > 1 && &chats.ActiveChannel() == &channel) return;
  // PushPage isn't told the channel, so the active one is set before the page is made.
  chats.SetActiveChannel(channel);
  PushPage(*channelPage_, /*animate=*/shown_);
}

void SideBarContent::SlideToTop() {
  constexpr float kSeconds = 0.33f;
  tween_.Kill();
  // Runs from where the scroll stands: a pop that interrupts a push at 0.6 goes back from 0.6 to
  // 0, without a jump.
  tween_ = TweenTo(*this, &SideBarContent::ContentPanelPageScroll,
                   &SideBarContent::SetContentPanelPageScroll, pages_.size() - 1, kSeconds)
               .With(Ease::kOutQuad)
               .InRealTime()
               .OnComplete([this] { ShowOnlyTopPage(); });
}

// Of none while the bar is closed.
void SideBarContent::ShowOnlyTopPage() {
  if (leavingPage_) leavingPage_->Object().Destroy();
  for (const auto& page : pages_) page->Object().SetActive(shown_ && page == pages_.back());
  // Needs at least one page, since size() - 1 is unsigned. PopPage keeps the first, and Hide
  // returns early before the first Show.
  SetContentPanelPageScroll(pages_.size() - 1);
}

void SideBarContent::SetContentPanelPageScroll(float page) {
  scroll_ = page;
  // The holder moves against the pages: at a width of 400, page 1.5 puts it at -600, with half of
  // pages 1 and 2 in view.
  pagesHolder_->SetLocalPosition({-contentPanel_->Size().x * page, 0, 0});
}

// ---- Bubbles ----

void SideBarContent::HandleAdded(const ChatChannel& channel, const ChatItem& item) {
  constexpr ChatScope kGlobal[] = {ChatScope::Global, ChatScope::Lumarch, ChatScope::Vorthane};
  const bool isWanted = !shown_ && Online().Settings().chatNotificationBubble.Get() &&
                        &channel == &Online().Context().Chat().ActiveChannel();
  if (!isWanted || Contains(kGlobal, channel.Scope())) return;
  // A living bubble takes the new line and starts its time anew. One that is fading is killed
  // first, so that two don't overlap at the spawn point.
  if (!speechBubble_ || !speechBubble_->IsAlive()) {
    if (speechBubble_) speechBubble_->Kill();
    speechBubble_ =
        UIUtils::AddChild(*speechBubbleSpawnPoint_, *speechBubblePrefab_).Get<SideSpeechBubble>();
  }
  speechBubble_->Set(item);
}

REGISTER_COMPONENT(SideBarContent);

}  // namespace vorn
