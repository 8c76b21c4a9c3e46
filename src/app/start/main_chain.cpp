// The component of the first scene. At the program's start and after each restart it leads through
// permissions and consent to one end: the dialog of an incident, the developers' login, mocked
// play, a refusal of the device, the question for an e-mail address, or the login.

#include "app/app.h"
#include "app/connect_session.h"
#include "app/start/start_playing.h"
#include "config/language/baked_text.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "devtools/tools/dev_login_dialog.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "platform/application.h"
#include "platform/attribution/attribution.h"
#include "platform/device/native_requests.h"
#include "platform/device/obb_set_up.h"
#include "screens/player/account/email_access_dialog.h"
#include "screens/player/start/gdpr_permissions.h"
#include "screens/player/start/start_dialogs.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

class Main : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("backdrop", backdrop_);
  }

 private:
  static constexpr float kObbRetrySeconds = 15;

  void OnFirstFrame() override { Start(Run()); }
  void OnLateFrame() override;

  FrameRoutine Run();
  FrameRoutine CheckForPermissions();
  FrameRoutine ShowIncident(ErrorIncident incident);
  void ShowDeveloperLogin(bool justAcceptedGDPR);
  void PreGameChecks(const GdprPermissions& gdprPermissions);

  Handle<const ObjectTemplate> backdrop_;  // behind its dialogs, until the next scene
  Handle<SceneObject> shownBackdrop_;
  bool hasTitle_ = true;
  Transition::Lock transitionLock_;
};
REGISTER_COMPONENT(Main);

FrameRoutine Main::Run() {
  Client& client = Client::Instance();
  App& app = Service<App>();
  if (Session* session = Session::Find()) session->Destroy();
  if (backdrop_) shownBackdrop_ = &RootUI::Instance().Add(*backdrop_);
  const BakedText bakedText(client.config.langHandle.BakedConfig(), client.settings.Language());

  ObbSetUp obbSetUp(*app.activity, client.process, bakedText);
  co_await obbSetUp.GetOBB();
  if (!obbSetUp.Error().empty()) {
    co_await Seconds(kObbRetrySeconds);
    App::LoadScene(App::kMainScene);
    co_return;
  }
  co_await CheckForPermissions();

  transitionLock_ = Transition::Show(TransitionType::Vorn);
  co_await NextFrame();
  co_await Transition::WaitUntilFadedIn();
  GdprPermissions gdprPermissions(client.settings);
  if (app.isWatched && !gdprPermissions.HasAcceptedGDPR()) {
    transitionLock_.Release();
    co_await gdprPermissions.Ask(bakedText);
    Service<Attribution>().AcceptedGDPR();
  }

  app.EnsureInit();
  RootUI::SetTouchControlsEnabled(true);
  Service<VornDevice>().PreloadInit();
  if (std::optional<ErrorIncident> incident = client.process.errors.Pop()) {
    co_await ShowIncident(*incident);
    co_return;
  }
  Service<ResourceLoader>().Clean();
  Service<ResourceLoader>().UnloadAllAssetBundles();
  PreGameChecks(gdprPermissions);
  app.triedLogInBefore = true;
}

// The backdrop shows only when a dialog needs it: a whole screen is dear to draw.
void Main::OnLateFrame() {
  const bool hidden = transitionLock_.Curtain() || Transition::State() == TransitionState::FadedIn;
  if (!shownBackdrop_) return;
  shownBackdrop_->SetActive(!hidden);
  // While the curtain rises it still has the title itself.
  SceneObject* title = shownBackdrop_->FindChild("title");
  if (title) title->SetActive(hasTitle_ && Transition::State() == TransitionState::FadedOut);
}

// The explanation comes before each request, as often as the player refuses.
FrameRoutine Main::CheckForPermissions() {
  using namespace AndroidPermissionsChecker;
  Activity& activity = *Service<App>().activity;
  for (bool permitted = HasPermissions(activity); !permitted;) {
    co_await ExplainPermissions();
    co_await RequestPermissions(activity, GetPermissions(), permitted);
  }
}

FrameRoutine Main::ShowIncident(ErrorIncident incident) {
  transitionLock_.Release();
  while (Transition::Transitioning()) co_await NextFrame();
  if (incident.loginRefused) BeginConnectedSession();  // which takes a recovery code there
  ShowIncidentDialog(incident);
}

void Main::ShowDeveloperLogin(bool justAcceptedGDPR) {
  transitionLock_.Release();
  hasTitle_ = false;  // the dialog is too high for it
  DevLoginDialog::Show({.online =
                            [justAcceptedGDPR](int32_t overrideTutorialGroup) {
                              StartPlayingOnline(BeginConnectedSession(),
                                                 {.overrideTutorialGroup = overrideTutorialGroup,
                                                  .justAcceptedGDPR = justAcceptedGDPR});
                            },
                        .prototype =
                            [](const config::PrototypeConfig& prototype) {
                              StartPlayingMocked(BeginConnectedSession(), &prototype);
                            }});
}

void Main::PreGameChecks(const GdprPermissions& gdprPermissions) {
  if (Client::Instance().settings.devLogin.Get()) {
    ShowDeveloperLogin(gdprPermissions.JustAcceptedGDPR());
  } else if (Client::Instance().settings.mockedComms.Get()) {
    StartPlayingMocked(BeginConnectedSession());
  } else if (VornDevice::IsUnsupported(Config::SharedBaked())) {  // a cached one may be outdated
    ShowUnsupportedDeviceDialog();
  } else if (Tunables().Features_AskEmailAccess && !EmailAccessDialog::EnteredBefore()) {
    BeginConnectedSession();  // for its analytics
    EmailAccessDialog::Show(Service<Application>().restart);
  } else {
    StartPlayingOnline(BeginConnectedSession(),
                       {.isFirstAppLoad = !Service<App>().triedLogInBefore,
                        .justAcceptedGDPR = gdprPermissions.JustAcceptedGDPR()},
                       std::move(transitionLock_));
  }
  transitionLock_.Release();
}

}  // namespace vorn
