/*
 * Shows and hides the console by a key or a held corner, mails its log and keeps it behind a
 * password. The components find the console on their own object and act on it through its
 * visibility and its menu. The password gate listens to the visibility: when the console appears
 * without an accepted password, it hides it and opens the entry, and shows it again once the typed
 * text has the right hash. The mail address and the accepted hash are kept in the preferences.
 */
#include "devtools/console/console_plug_ins.h"

#include <fmt/format.h>

#include <deque>
#include <numeric>

#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/text/url_escape.h"
#include "foundation/text/utf8.h"
#include "session/client.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

constexpr char kLastEmailKey[] = "Kz_Last_Email";
constexpr char kLastPasswordKey[] = "Kz_Last_Password";
constexpr char kSalt[] = "*kz*";

Preferences& Prefs() {
  return Client::Instance().machine.preferences;
}

std::string FormatForEmail(const LogEntry& entry) {
  CharArray text;
  WriteLogTime(text, entry.timestamp);
  text.Write(" - ").Write(std::string_view(entry.channel)).Write(' ').Write(Name(entry.level));
  return text.Write(' ').Write(entry.message.View()).Write('\n').ToString();
}

}  // namespace

// ---- Showing it ----

void KzCToggleOnKey::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("key", key_);
}

void KzCToggleOnKey::OnFrame() {
  KzConsole& console = *Object().Get<KzConsole>();
  if (Service<Input>().KeyDown(key_)) console.SetVisible(!console.Visible());
}

REGISTER_COMPONENT(KzCToggleOnKey);

void HeldCorner::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("secsRequiredToPress", secsRequiredToPress_);
  settings.Add("pressArea", pressArea_);
  settings.Add("isRight", isRight_);
}

void HeldCorner::OnFrame() {
  const Input& input = Service<Input>();
  const Vector2 screen = Service<Screen>().Size(), pointer = input.PointerPosition();
  // Measured from the chosen side: on a screen 1920 wide, x = 1850 is 70 from the right, inside
  // the default 100. Below, y counts from the bottom, so the height minus y is the distance from
  // the top.
  const float fromSide = isRight_ ? screen.x - pointer.x : pointer.x;
  if (!input.PointerHeld()) {
    secsPressed_ = 0;
  } else if (fromSide < pressArea_.x && screen.y - pointer.y < pressArea_.y) {
    // Leaving the area with the pointer still down pauses the count; letting go clears it.
    secsPressed_ += SceneClock().UnscaledDeltaTime();
  }
  if (secsPressed_ < secsRequiredToPress_) return;
  // The count starts over, so a hold that goes on calls OnHeld again after another full period.
  secsPressed_ = 0;
  Service<TouchRouter>().CancelTouches();  // what lies there was held too
  OnHeld();
}

REGISTER_COMPONENT(KzCVisibleOnPress);

// ---- The log by mail ----

void KzCEmail::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("to", to);
  settings.Add("subject", subject);
  settings.Require("entry", entry_);
  settings.Require("address", address_);
  settings.Action("OkClicked", this, &KzCEmail::OkClicked);
  settings.Action("CancelClicked", this, &KzCEmail::CancelClicked);
}

void KzCEmail::OnFirstFrame() {
  KzCustomMenu& menu = Object().Get<KzConsole>()->Menu();
  menu.AddButton("Email", [this] { SendEmail(); });
  menu.AddButton("dev/Set Email", [this] { SetEmail(); });
}

void KzCEmail::OnDestroyed() {
  KzCustomMenu& menu = Object().Get<KzConsole>()->Menu();
  // The names must match those given in OnFirstFrame. The buttons' callbacks use this component,
  // so they must not outlive it.
  menu.Remove("Email");
  menu.Remove("dev/Set Email");
}

// The system takes no longer address, so the oldest entries may have to stay behind.
std::string KzCEmail::GetLink() const {
  constexpr size_t kLongest = 128 * 1024 - 1;  // [bytes]
  const LogRing& ring = Logger::Ring();
  std::deque<std::string> entries;  // the newest first
  // Walks down from the newest index and stops at the first one without an entry, so the collected
  // lines have no gap.
  for (int64_t index = ring.GetLatestIndex(); index >= 0; --index) {
    const std::optional<LogEntry> entry = ring.GetLogLine(index);
    if (!entry) break;
    entries.push_back(formatter ? formatter(*entry) : FormatForEmail(*entry));
  }
  const std::string stored = Prefs().GetString(kLastEmailKey);
  const std::string start =
      "mailto:" + UrlEscape(stored.empty() ? to : stored) + "?" + URLPart("subject=", subject);
  // Each round drops an eighth of the entries and one more from the old end: of 100 stay 87, then
  // 76. The extra one lets even a short list shrink to nothing, and the return on an empty list
  // keeps the subtraction from going below zero. The whole link is measured, since escaping
  // lengthens the text.
  for (;; entries.resize(entries.size() - entries.size() / 8 - 1)) {
    std::string body = inverted ? std::accumulate(entries.begin(), entries.end(), std::string())
                                : std::accumulate(entries.rbegin(), entries.rend(), std::string());
    if (postFormatter) body = postFormatter(std::move(body));
    std::string link = start + URLPart("&body=", body);
    if (link.size() <= kLongest || entries.empty()) return link;
  }
}

void KzCEmail::SendEmail() {
  Client::Instance().urlOpener.Open(GetLink());
}

void KzCEmail::SetEmail() {
  KzConsole::Hide();
  address_->SetText(Prefs().GetString(kLastEmailKey));
  entry_->SetActive(true);
  address_->SetFocus(true);
}

void KzCEmail::OkClicked() {
  // Storing an empty text makes GetLink fall back to `to`.
  Prefs().SetString(kLastEmailKey, address_->Text());
  Prefs().Save();
  entry_->SetActive(false);
}

REGISTER_COMPONENT(KzCEmail);

// ---- The password ----

void KzPasswordEntry::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("entry", entry_);
  settings.Require("question", question_);
  settings.Require("typed", typed_);
  settings.Add("passwordHash", hash_);
  settings.Action("CancelClicked", this, &KzPasswordEntry::CancelClicked);
}

void KzPasswordEntry::OnCreated() {
  Listen(Object().Get<KzConsole>()->visibilityChanged, [this] { Check(); });
  Listen(typed_->changed, [this] { Compare(); });
}

void KzPasswordEntry::SetPassword(std::string_view password, std::string_view question) {
  // No password becomes an empty hash, which opens the gate, rather than the hash of an empty
  // text.
  SetHashedPassword(password.empty() ? std::string() : Hash(password), question);
}

void KzPasswordEntry::SetHashedPassword(std::string_view md5, std::string_view question) {
  hash_ = md5;
  // What was accepted was the earlier password, so the new one has to be typed.
  accepted_ = false;
  question_->SetText(std::string(question));
  Check();
}

bool KzPasswordEntry::Accepted() const {
  // The preferences hold the hash that was accepted, so a changed password no longer matches it
  // and is asked for again.
  return hash_.empty() || accepted_ ||
         (saveLastPassword && Prefs().GetString(kLastPasswordKey) == hash_);
}

std::string KzPasswordEntry::Hash(std::string_view text) {
  std::string bytes;  // UTF-16, the lower byte first
  // Each unit gives two bytes, so "A" becomes 0x41 0x00. A hash made elsewhere must cover the same
  // bytes, with the salt at both ends.
  ForEachUtf16Unit(kSalt + std::string(text) + kSalt, [&](char16_t unit) {
    bytes += static_cast<char>(unit & 0xFF);
    bytes += static_cast<char>(unit >> 8);
    return true;
  });
  return Md5Hex(bytes);
}

void KzPasswordEntry::Check() {
  // Hiding the console below may lead back here through visibilityChanged; the call then returns,
  // as the console is no longer visible.
  if (!Object().Get<KzConsole>()->Visible() || Accepted()) return;
  Object().Get<KzConsole>()->SetVisible(false);
  typed_->SetText("");
  entry_->SetActive(true);
  typed_->SetFocus(true);
}

void KzPasswordEntry::Compare() {
  // Runs on changes of the text, so the right password is taken as soon as it is complete, without
  // a button.
  if (!entry_->IsActive() || Hash(typed_->Text()) != hash_) return;
  // Must come before the console is shown again, since Check would otherwise hide it at once.
  accepted_ = true;
  if (saveLastPassword) {
    Prefs().SetString(kLastPasswordKey, hash_);
    Prefs().Save();
  }
  typed_->SetText("");
  entry_->SetActive(false);
  Object().Get<KzConsole>()->SetVisible(true);
}

REGISTER_COMPONENT(KzPasswordEntry);

}  // namespace vorn
