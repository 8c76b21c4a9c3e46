/*
 * Signs the player in to Google Play and Facebook, at start-up and on request in the game, and
 * gives their ids to the login. The stored status says whether a service may be used, and the
 * service itself whether he is signed in; GetId needs both. Start-up asks without a prompt and
 * stops waiting at a deadline. In the game OnLoginAnswer stores the answer, and a success leads to
 * a restart or, in dev login mode, to a question first.
 */
#include "screens/player/sign_in/vorn_social.h"

#include <memory>

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/time/device_clock.h"
#include "platform/application.h"
#include "platform/sign_in/game_services.h"
#include "platform/social/social_sdk.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

using enum SocialService;
using enum SocialStatus;

SocialStatus StatusOf(SocialService service) {
  return Client::Instance().settings.GetSocialStatus(service);
}

void StoreStatus(SocialService service, SocialStatus status) {
  Client::Instance().settings.SetSocialStatus(service, status);
  Client::Instance().settings.Save();
}

// Whatever the device's settings say.
std::optional<std::string> SignedInId(SocialService service) {
  if (service == GooglePlay && GameServices::Find()) return GameServices::Find()->PlayerId();
  if (service == Facebook && SocialSdk::FindReady()) return SocialSdk::FindReady()->UserId();
  return std::nullopt;
}

// A service that is absent declines at once.
void AskToSignIn(SocialService service, GameServices::Prompt prompt,
                 std::function<void(bool)> done) {
  if (service == GooglePlay && GameServices::Find()) {
    GameServices::Find()->Authenticate(prompt, std::move(done));
  } else if (service == Facebook && SocialSdk::FindReady()) {
    // The SDK's callback brings no result, so success is read from whether there is a user id
    // afterwards.
    SocialSdk::FindReady()->LogIn([done] { done(SignedInId(Facebook).has_value()); });
  } else {
    done(false);
  }
}

// ---- At start-up ----

// A device that the server knows gets into its account without any sign-in, so it waits less.
DateTime SignInDeadline() {
  const auto& globals = Data().Globals();
  const bool known = !Client::Instance().process.authSettings.Pelno().empty();
  return DeviceClock::Now() +
         std::chrono::seconds(known ? globals.gameCenterLoginTimeoutWithPelnoSeconds
                                    : globals.gameCenterLoginTimeoutWithoutPelnoSeconds);
}

// Looks once a frame for the answer and ends at the deadline at the latest. Running out of time is
// only logged, so start-up goes on without the service.
FrameRoutine AwaitService(std::function<bool()> hasAnswered, const char* otherwise) {
  const DateTime deadline = SignInDeadline();
  while (!hasAnswered() && DeviceClock::Now() < deadline) co_await NextFrame();
  if (!hasAnswered()) Logger::WarnCh(LogChannels::Social, otherwise);
}

FrameRoutine SignInQuietly(SocialService service, const char* whenTimedOut) {
  // Both lambdas share this flag, which starts as false because make_shared value-initializes it.
  const auto answered = std::make_shared<bool>();  // the answer may outlive the wait
  AskToSignIn(service, GameServices::Prompt::Never, [service, answered](bool succeeded) {
    // A failure is stored too, so the next start-up skips this service until the player logs in
    // again from the game.
    StoreStatus(service, succeeded ? LoginEnabled : LoginDisabled);
    *answered = true;
  });
  return AwaitService([answered] { return *answered; }, whenTimedOut);
}

FrameRoutine AwaitSocialSdk() {
  return AwaitService([] { return SocialSdk::FindReady() != nullptr; }, "Facebook init timed out");
}

// ---- In the game ----

// Without a running session a login is yet to come. In a battle the answer of a slow service waits.
void LogInAgain() {
  Session* session = Session::Find();
  if (!session || session->IsStopped()) return;
  if (!session->Online().ports.atBattle()) return Service<Application>().restartWithTransition();
  session->Queues().QueueNonBattle([] { Service<Application>().restartWithTransition(); });
}

void AskAboutDevLogin(const std::function<void()>& onDone) {
  const auto disable = [onDone] {
    Client::Instance().settings.devLogin.Set(false);
    // Stored here because OnLoginAnswer left for this question before its own StoreStatus.
    StoreStatus(GooglePlay, LoginEnabled);
    if (onDone) onDone();
    LogInAgain();
  };
  BasicDialog::Show(
      "Authenticated, but we're in dev login mode. So you can either disable dev login and restart "
      "the app to carry on like a normal user would, or just ignore the fact that we're logged in "
      "for now and carry on.",
      {{"Disable DevLogin", disable}, {"Just Forget It", onDone}});
  Logger::WarnCh(LogChannels::Social, "A sign-in was attempted as a DevLogin, which bypasses it");
}

void AwardAchievement(const config::QuestTemplate& quest) {
  const std::string id = Resolve(quest.googlePlayId, "");
  // A quest without an id is skipped. A signed-in id also proves that Find isn't null.
  if (!id.empty() && SignedInId(GooglePlay)) GameServices::Find()->Unlock(id);
}

void OpenAchievements() {
  if (SignedInId(GooglePlay)) GameServices::Find()->ShowAchievementsUI();
}

}  // namespace

void VornSocial::Connect(Session& session) {
  // The ids are looked up whenever the login asks for them, so it gets the state of that moment.
  session.Online().ports.socialIdentity = [] {
    return SocialIdentity{.googlePlayId = GetId(GooglePlay), .facebookId = GetId(Facebook)};
  };
  session.Listen(session.Online().Context().events.achievementEarned, AwardAchievement);
  // Reading the flag clears it, so the achievements open in one session and not again in the next.
  if (std::exchange(showsAchievementsAfterRestart_, false)) {
    session.Queues().QueueCanvas(OpenAchievements);
  }
}

std::string VornSocial::GetId(SocialService service) {
  // Facebook has to be enabled outright, while Google Play also passes as Unknown and is blocked
  // only by LoginDisabled or by dev login mode.
  const bool usable = service == Facebook ? StatusOf(service) == LoginEnabled
                                          : StatusOf(service) != LoginDisabled &&
                                                !Client::Instance().settings.devLogin.Get();
  return usable ? SignedInId(service).value_or("") : "";
}

FrameRoutine VornSocial::StartupTask(std::function<void(const std::string&)> onText) {
  Logger::InfoCh(LogChannels::Social, "StartupTask GooglePlayStatus=", StatusOf(GooglePlay));
  if (GameServices::Find() && StatusOf(GooglePlay) != LoginDisabled && !SignedInId(GooglePlay)) {
    onText(Lang::Tran("loading-googleplay", "Connecting to Google Play"));
    co_await SignInQuietly(GooglePlay, "Google Play login timed out");
  }
  // Facebook takes two waits, first for the SDK to be ready and then for the sign-in. Each sets
  // its own deadline, so a limit of 5 seconds can add up to 10.
  if (SocialSdk::Find() && StatusOf(Facebook) == LoginEnabled) {
    co_await AwaitSocialSdk();
    if (SocialSdk::FindReady() && !SignedInId(Facebook)) {
      onText(Lang::Tran("loading-facebook", "Connecting to Facebook"));
      co_await SignInQuietly(Facebook, "Facebook login timed out");
    }
  }
  Logger::InfoCh(LogChannels::Social, "StartupTask end");
}

void VornSocial::InGameLogin(SocialService service, std::function<void()> onDone) {
  // The second test matters for Google Play, whose id also counts while its status is Unknown.
  // Such a login goes on to OnLoginAnswer, which stores LoginEnabled.
  if (!GetId(service).empty() && StatusOf(service) == LoginEnabled) {
    if (onDone) onDone();
    return;
  }
  // He is signed in at the service already, so there is nothing to ask, and only the answer's work
  // remains.
  if (SignedInId(service)) return OnLoginAnswer(service, true, onDone);
  // Shown before asking, since an absent service answers within the call and OnLoginAnswer then
  // takes the curtain.
  curtain_.Show(TransitionType::Default);
  AskToSignIn(service, GameServices::Prompt::IfNeeded, [this, service, onDone](bool succeeded) {
    OnLoginAnswer(service, succeeded, onDone);
  });
}

void VornSocial::OnLoginAnswer(SocialService service, bool succeeded,
                               const std::function<void()>& onDone) {
  const Transition::Lock curtain = curtain_.Take();  // a restart takes it over
  Logger::InfoCh(LogChannels::Social, "VornSocial.InGameLogin ->", succeeded);
  if (succeeded && service == GooglePlay && Client::Instance().settings.devLogin.Get()) {
    return AskAboutDevLogin(onDone);
  }
  // A refusal leaves Google Play at Unknown, so the next start-up still tries it quietly, whereas
  // Facebook is switched off. The status is stored before onDone runs, because a callback may read
  // it through GetId.
  StoreStatus(service, succeeded ? LoginEnabled : service == Facebook ? LoginDisabled : Unknown);
  // Runs before the restart, so that ShowAchievementsUI can still set its flag for the session
  // that follows.
  if (onDone) onDone();
  if (succeeded) LogInAgain();
}

void VornSocial::InGameLogout(SocialService service) {
  // For Facebook this is all that happens: GetId returns nothing from here on, and the application
  // doesn't restart.
  StoreStatus(service, LoginDisabled);
  if (service != GooglePlay || !SignedInId(service)) return;
  GameServices::Find()->SignOut();
  LogInAgain();
}

void VornSocial::ShowAchievementsUI() {
  if (!GetId(GooglePlay).empty()) return OpenAchievements();
  // After a login that counts, the restart would close the achievements at once, so they are put
  // off until Connect. In dev login mode GetId stays empty and they open now; after a refusal
  // OpenAchievements finds no id and does nothing.
  InGameLogin(GooglePlay, [this] {
    showsAchievementsAfterRestart_ = !GetId(GooglePlay).empty();
    if (!showsAchievementsAfterRestart_) OpenAchievements();  // a developer goes on as he is
  });
}

}  // namespace vorn
