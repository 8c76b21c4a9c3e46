/*
 * Lets a developer choose how the game starts, and carries the choice out. A page number decides
 * which groups of widgets are shown, the chosen server fills the fields, and a start writes the
 * fields back into the client before it calls one of the callbacks in starts_. The SSL and debug
 * switches wait in members until then, whereas the server and a typed username are stored as soon
 * as the server changes. Online and prototype starts destroy the dialog and go on in the same run;
 * offline play and automatic mode save the settings and restart the program.
 */
#include "devtools/tools/dev_login_dialog.h"

#include <algorithm>
#include <charconv>

#include "config/features/packaged_tunables.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "platform/application.h"
#include "records/config/game.h"
#include "records/config/lang.h"
#include "records/config/ui.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/tables/ui_scrollable_popup_list.h"

namespace vorn {
namespace {

// These are compared with the names in the server list, so they must be spelt as there.
// OfflineStartClicked() in the header writes "offline" out once more and has to change along with
// kOffline.
constexpr char kOffline[] = "offline", kCustom[] = "custom", kProduction[] = "prod";
constexpr char kCustomHostKey[] = "customHostName";
constexpr char kDefaultCountry[] = "<default>";
constexpr char kFallbackLanguage[] = "en";

using Environments = std::vector<appconfig::EnvironmentConfigProto>;

// The servers as the program knew them before anybody typed another address. Reading the package
// again would lose the gateway that `./run` has started.
const Environments& OriginalEnvironments() {
  // The initialiser copies the list when the object is made, so the first call has to come before
  // any edit of the live list. OnFirstFrame() sees to that.
  struct Original {
    Environments environments = Client::Instance().app.environments;
  };
  return Service<Original>().environments;
}

// The result points into the live list, to be edited in place. It holds only until that list is
// assigned anew, as OnFirstFrame() and DoStartClicked() do.
appconfig::EnvironmentConfigProto* FindEnvironment(const std::string& name) {
  Environments& environments = Client::Instance().app.environments;
  const auto found =
      std::ranges::find(environments, name, &appconfig::EnvironmentConfigProto::name);
  return found == environments.end() ? nullptr : &*found;
}

// Accepts a text only if all of it is one number that fits the type. "8080" gives 8080, while "",
// " 80" and "80x" give nothing, and neither does "70000" for a uint16_t. from_chars() skips no
// blanks and reports errors without throwing.
template <class Number>
std::optional<Number> ParseWhole(const std::string& text) {
  Number number{};
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

}  // namespace

DevLoginDialog* DevLoginDialog::Show(Starts starts) {
  auto* dialog = RootUI::LoadShowDialog<DevLoginDialog>(&config::UIConfig::devLoginDialog);
  // The callbacks arrive only after loading, so nothing that runs while the dialog is being loaded
  // may count on them.
  if (dialog) dialog->starts_ = std::move(starts);
  return dialog;
}

void DevLoginDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  // The strings are the names by which the dialog's template knows these members and actions, so
  // the two have to change together.
  settings.Require("devStuff", devStuff_);
  settings.Require("protoStuff", protoStuff_);
  settings.Require("basicStuff", basicStuff_);
  settings.Require("advancedStuff", advancedStuff_);
  settings.Require("startButton", startButton_);
  settings.Require("protoButtons", protoButtons_);
  settings.Require("envList", envList_);
  settings.Require("langList", langList_);
  settings.Require("countryList", countryList_);
  settings.Require("recentUsernamesList", recentUsernamesList_);
  settings.Require("username", username_);
  settings.Require("tutorialGroupInput", tutorialGroupInput_);
  settings.Require("hostnameField", hostnameField_);
  settings.Require("portField", portField_);
  settings.Require("useSslField", useSslField_);
  settings.Require("useDebugField", useDebugField_);
  settings.Require("autoDownloadBundles", autoDownloadBundles_);
  settings.Require("basicButton", basicButton_);
  settings.Require("nextPage", nextPage_);
  settings.Require("whenSsl", whenSsl_);
  settings.Require("whenDebug", whenDebug_);
  settings.Require("whenPreload", whenPreload_);
  settings.Require("cmsVersion", cmsVersion_);
  settings.Require("appVersion", appVersion_);
  settings.Require("gitLabel", gitLabel_);
  settings.Action("ChangePage", this, &DevLoginDialog::ChangePage);
  settings.Action("StartClicked", this, &DevLoginDialog::StartClicked);
  settings.Action("OfflineStartClicked", this, &DevLoginDialog::OfflineStartClicked);
  settings.Action("AutoModeClicked", this, &DevLoginDialog::AutoModeClicked);
  settings.Action("ToggleUseSsl", this, &DevLoginDialog::ToggleUseSsl);
  settings.Action("ToggleUseDebug", this, &DevLoginDialog::ToggleUseDebug);
  settings.Action("ToggleAutoDownloadBundles", this, &DevLoginDialog::ToggleAutoDownloadBundles);
}

void DevLoginDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  Client& client = Client::Instance();
  // Typed hosts, ports and SSL choices are written into the live list, so a dialog shown again
  // first goes back to the servers as they were.
  client.app.environments = OriginalEnvironments();
  // A lock still held elsewhere would leave the curtain in front of the dialog.
  Transition::ReleaseAllLocks();

  std::vector<std::string> environments;
  for (const auto& environment : client.app.environments) environments.push_back(environment.name);
  envList_->SetItems(environments);

  std::vector<std::string> languages;
  std::optional<std::string> chosen;
  for (const auto& language : Config::LangConfig().languages) {
    // StoreLanguage() cuts this text at its first colon to get the id back.
    languages.push_back(language.id + ":" + language.nativeName);
    // The stored language wins wherever it stands in the list, and English only fills in while
    // nothing is chosen. With "de" stored, the order en, de gives first en and then de; in the
    // order de, en the later en no longer counts.
    if (language.id == client.settings.Language() ||
        (!chosen && language.id == kFallbackLanguage)) {
      chosen = languages.back();
    }
  }
  langList_->SetItems(languages);
  langList_->SetValue(chosen);
  countryList_->SetItems({kDefaultCountry, "us", "gb", "ph", "th", "fr", "de", "jp"});
  countryList_->SetValue(kDefaultCountry);

  // Only a copy: the switch turns this member, and the setting is written when a game is started.
  useDebug_ = client.settings.debugAllowed.Get();
  cmsVersion_->SetText("CMS Version: " + Config::Shared().version);
  appVersion_->SetText(client.app.appVersion);
  gitLabel_->SetText(client.app.gitTag);
  gitLabel_->Object().SetActive(!client.app.gitTag.empty());
  basicButton_->SetText("Play on " + client.app.defaultEnvironment);

  // These are pointers into the baked config, not copies, so the config has to outlive the dialog.
  for (const auto& prototype : Config::SharedBaked().prototypeConfig) {
    prototypes_.push_back(&prototype);
  }
  std::ranges::sort(prototypes_, {}, &config::PrototypeConfig::prototypeName);
  // The prototype pages count from 0, so their number is also the number of the basic page. It is
  // right only once prototypes_ has been filled.
  ShowPage(PrototypePages());

  // The listeners come after the first ShowPage(), which has called UpdateEnvironment() itself.
  Listen(envList_->changed, [this](const std::string& name) { UpdateEnvironment(name); });
  // UpdateEnvironment() sets this list to the name already in the field; should that be reported
  // here, the comparison stops it from being stored as a new choice.
  Listen(recentUsernamesList_->changed, [this](const std::string& name) {
    if (name != username_->Text()) username_->SetText(name), ChangeUsername();
  });
}

// ---- Pages ----

int32_t DevLoginDialog::PrototypePages() const {
  // Rounds up: with four buttons, 8 prototypes make (8 + 3) / 4 = 2 pages, 9 make 3, and none
  // makes 0, so that the basic page comes first. The template has to supply at least one button,
  // as their number is the divisor.
  const size_t perPage = protoButtons_.size();
  return static_cast<int32_t>((prototypes_.size() + perPage - 1) / perPage);
}

void DevLoginDialog::ShowPage(int32_t page) {
  pageNumber_ = page;
  // With 3 pages of prototypes, pages 0 to 2 are theirs, 3 is the basic and 4 the advanced one,
  // after which ChangePage() wraps to 0.
  const int32_t basic = PrototypePages();
  devStuff_->SetActive(page >= basic);
  protoStuff_->SetActive(page < basic);
  basicStuff_->SetActive(page == basic);
  advancedStuff_->SetActive(IsAdvanced());
  startButton_->SetActive(IsAdvanced());
  // The button names the page that comes next. Without prototypes the advanced page is followed by
  // page 0, which is then the basic one, so that case falls through to "Basic", as does the last
  // page of prototypes.
  nextPage_->SetText(page == basic               ? "Advanced"
                     : IsAdvanced() && basic > 0 ? "Prototypes"
                     : page + 1 < basic          ? "More"
                                                 : "Basic");
  // Coming to the basic page returns to the default server. The advanced page follows it and keeps
  // whatever server was chosen there. UpdateEnvironment() is called outright, because at the first
  // showing nobody listens to the list yet.
  if (page == basic) {
    envList_->SetValue(Client::Instance().app.defaultEnvironment);
    UpdateEnvironment(*envList_->Value());
  }
  SetupPrototypes();
}

void DevLoginDialog::SetupPrototypes() {
  // Page 1 of four buttons begins with prototype 4. On the basic and advanced pages the index lies
  // past the last prototype, so every button is hidden.
  size_t index = pageNumber_ * protoButtons_.size();
  for (ButtonSymbol* button : protoButtons_) {
    const auto* prototype = index < prototypes_.size() ? prototypes_[index] : nullptr;
    ++index;
    button->Object().SetActive(prototype != nullptr);
    if (!prototype) continue;
    button->SetText(prototype->prototypeName);
    // The same buttons serve each page, so the action of the page before has to be replaced, not
    // added to.
    button->ResetOnClick(*this, [this, prototype] { StartPrototype(*prototype); });
  }
}

// ---- Fields ----

void DevLoginDialog::UpdateEnvironment(const std::string& name) {
  Client& client = Client::Instance();
  // It must also come before mockedComms is set, since KeepTypedUsername() reads that to tell
  // whether the name in the field was meant for a server at all.
  KeepTypedUsername();  // it is for the environment until now
  client.settings.mockedComms.Set(name == kOffline);
  if (name == kOffline) return ShowUsername("OfflinePlayer");

  auto* environment = FindEnvironment(name);
  if (!environment) return;
  client.app.SetEnvironment(name);
  // Asked for only after SetEnvironment(), as the account goes with the server.
  ShowUsername(client.process.authSettings.Username());
  recentUsernamesList_->SetItems(client.settings.GetRecentUsernames());
  recentUsernamesList_->SetValue(username_->Text());
  const std::string customHost = client.machine.preferences.GetString(kCustomHostKey);
  // The custom server gets back the host that ApplyNetworkFields() stored when it was last used.
  if (name == kCustom && !customHost.empty()) environment->host = customHost;
  hostnameField_->SetText(environment->host);
  portField_->SetText(std::to_string(environment->port));
  useSsl_ = environment->useSSL;
  ShowSwitches();
}

void DevLoginDialog::ShowUsername(const std::string& name) {
  username_->SetText(name);
  // Read back from the field instead of copied from the argument, so that a text the field has
  // altered isn't taken for typing.
  givenUsername_ = username_->Text();
}

void DevLoginDialog::KeepTypedUsername() {
  // The name shown for offline play is a placeholder and must not overwrite the stored account.
  const bool isOffline = Client::Instance().settings.mockedComms.Get();
  if (!isOffline && username_->Text() != givenUsername_) ChangeUsername();
}

void DevLoginDialog::ChangeUsername() {
  // The new name now counts as given, so KeepTypedUsername() won't store it a second time.
  givenUsername_ = username_->Text();
  AuthSettings& auth = Client::Instance().process.authSettings;
  auth.SetUsername(username_->Text());
  auth.Save();
}

void DevLoginDialog::ToggleAutoDownloadBundles() {
  // Unlike SSL and debug, this switch changes the setting itself at once, and needs no start to
  // take effect.
  auto& preload = Client::Instance().settings.backgroundPreloadBundles;
  preload.Set(!preload.Get());
  ShowSwitches();
}

void DevLoginDialog::ShowSwitches() {
  const bool preloads = Client::Instance().settings.backgroundPreloadBundles.Get();
  useSslField_->SetText(useSsl_ ? "SSL" : "No SSL");
  useDebugField_->SetText(useDebug_ ? "DEBUG" : "NO DEBUG");
  autoDownloadBundles_->SetText(preloads ? "Bundles: Preload" : "Bundles: On-demand");
  whenSsl_->SetActive(useSsl_);
  whenDebug_->SetActive(useDebug_);
  whenPreload_->SetActive(preloads);
}

// ---- Starting ----

void DevLoginDialog::StartClicked() {
  const std::string environment = *envList_->Value();
  if (environment != kProduction) return DoStartClicked(environment);
  // The answer may come when the dialog is already gone; the handle is then empty and nothing
  // starts.
  const auto start = [self = Handle(this)] {
    if (self) self->DoStartClicked(kProduction);
  };
  const auto askAgain = [start] {
    BasicDialog::Show("Are you really sure you want to log into production?",
                      {{"no"}, {"yes", start}});
  };
  // The first question lists "yes" first and the second lists it last, so pressing the first
  // answer twice ends in a no.
  BasicDialog::Show("Are you sure you want to log into production?", {{"yes", askAgain}, {"no"}});
}

void DevLoginDialog::DoStartClicked(const std::string& environment) {
  Client& client = Client::Instance();
  // Set before the offline branch, whose Save() then carries it over the restart.
  client.settings.debugAllowed.Set(useDebug_);
  if (environment == kOffline) return DoAutoModeClicked(kOffline);

  client.app.SetEnvironment(environment);
  // Held until the function returns, so the curtain covers both the end of the dialog and the call
  // that starts the game.
  const Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  // Compared with the stored name and not with givenUsername_, since the account used must be the
  // one the field shows.
  if (client.process.authSettings.Username() != username_->Text()) ChangeUsername();
  int32_t tutorialGroup = 0;
  if (IsAdvanced()) {
    ApplyNetworkFields(environment);
    // A text that is no whole number counts as 0, which leaves the group to the server.
    tutorialGroup = ParseWhole<int32_t>(tutorialGroupInput_->Text()).value_or(0);
    StoreLanguage();
    const std::string country = *countryList_->Value();
    client.settings.country.Set(country == kDefaultCountry ? "" : country);
  } else {
    // A start from the basic page takes the servers as first known, without any typed host, port
    // or SSL choice.
    client.app.environments = OriginalEnvironments();
  }
  // starts_ goes with the dialog, so the callback is copied out first. After Destroy() only locals
  // may be used.
  const auto start = starts_.online;
  Object().Destroy();
  start(tutorialGroup);
}

void DevLoginDialog::ApplyNetworkFields(const std::string& name) {
  auto* environment = FindEnvironment(name);
  if (!environment) return;
  // An empty field keeps the host the environment has.
  if (const std::string& host = hostnameField_->Text(); !host.empty()) {
    environment->host = host;
    if (name == kCustom) Client::Instance().machine.preferences.SetString(kCustomHostKey, host);
  }
  // Parsing as uint16_t refuses anything above 65535, and the test below refuses 0; the former
  // port then stays.
  const auto port = ParseWhole<uint16_t>(portField_->Text());
  if (port && *port > 0) environment->port = *port;
  environment->useSSL = useSsl_;
}

void DevLoginDialog::StoreLanguage() {
  const std::string& language = *langList_->Value();
  // In "de:Deutsch" the colon is at 2, so "de" is stored. Without a colon find() gives npos, and
  // substr() takes the whole text.
  Client::Instance().settings.SetLanguage(language.substr(0, language.find(':')));
}

void DevLoginDialog::AutoModeClicked() {
  DoAutoModeClicked(*envList_->Value());
}

// From now on start-up goes its own way again.
void DevLoginDialog::DoAutoModeClicked(const std::string& environment) {
  DeviceSettings& settings = Client::Instance().settings;
  settings.devLogin.Set(false);
  // OfflineStartClicked() doesn't touch the list, so the server is set here by name. That also
  // stores a typed username, and it has to happen before Save() and the restart.
  UpdateEnvironment(environment);
  settings.Save();
  Service<Application>().restart();
}

void DevLoginDialog::StartPrototype(const config::PrototypeConfig& prototype) {
  Client& client = Client::Instance();
  const Transition::Lock curtain = Transition::Show(TransitionType::Vorn);
  // Each prototype starts from the kept tunables, so that the changes of one played earlier don't
  // mix with its own.
  client.tunables = KeptTunables(client.machine.packagedResources, client.machine.preferences);
  client.tunables.ProcessProtoConfig(prototype);
  client.settings.debugAllowed.Set(useDebug_);
  KeepTypedUsername();
  StoreLanguage();
  // Copied out before the dialog and its starts_ go. The prototype itself belongs to the config
  // and stays valid.
  const auto start = starts_.prototype;
  Object().Destroy();
  // The callback must have made the new session by the time it returns, because the listener below
  // is attached to it.
  start(prototype);
  // Whoever plays online after it must fight by the server's rules.
  Session::Instance().Listen(Session::Instance().stopped, [&client] {
    // Only the client is captured, as the dialog no longer exists when the session stops.
    client.tunables = KeptTunables(client.machine.packagedResources, client.machine.preferences);
  });
}

REGISTER_COMPONENT(DevLoginDialog);

}  // namespace vorn
